import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { cloudCenterApi } from '@/core/api/cloud'
import type { ContractWrite } from '@/core/records/contracts'

it('takes the file of a deleted contract from its address, once no other contract has it', async () => {
  await callAs('admin')
  const file = new File(['合同总价：9.95元'], '合同.txt', { type: 'text/plain' })
  const { objectKey, url } = (await cloudCenterApi.contractUpload(file))!.file!
  for (const contractNo of ['HT-1', 'HT-2'])
    await cloudCenterApi.contractCreate({ contractNo, objectKey } as ContractWrite)
  const isThere = async () => (await fetch(url!)).ok
  const left: boolean[] = [await isThere()]
  for (const contractNo of ['HT-1', 'HT-2']) {
    const [contract] = await cloudCenterApi.contractList(contractNo)
    await cloudCenterApi.contractRemove(contract!.id)
    left.push(await isThere())
  }
  expect(left).toEqual([true, true, false])
})
