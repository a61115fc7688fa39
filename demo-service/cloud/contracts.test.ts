/*
 * Checks through the API client that a file shared by two contracts outlives the first deletion
 * and goes with the second.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { cloudCenterApi } from '@/core/api/cloud'
import type { ContractWrite } from '@/core/records/contracts'

it('deletes the file of a deleted contract only when no other contract uses it', async () => {
  await callAs('admin')
  const file = new File(['合同总价：9.95元'], '合同.txt', { type: 'text/plain' })
  const { objectKey, url } = (await cloudCenterApi.contractUpload(file))!.file!
  for (const contractNo of ['HT-1', 'HT-2'])
    await cloudCenterApi.contractCreate({ contractNo, objectKey } as ContractWrite)
  const isThere = async () => (await fetch(url!)).ok
  // The first entry is taken before any deletion, so the three results stand for two, one and no
  // contracts using the file.
  const existed: boolean[] = [await isThere()]
  for (const contractNo of ['HT-1', 'HT-2']) {
    const [contract] = await cloudCenterApi.contractList(contractNo)
    await cloudCenterApi.contractRemove(contract!.id)
    existed.push(await isThere())
  }
  expect(existed).toEqual([true, true, false])
})
