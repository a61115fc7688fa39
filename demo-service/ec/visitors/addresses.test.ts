/*
 * Checks through the client API that the default mark moves to a newly added default address, and
 * goes back to the remaining one when that address is deleted.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecVisitorApi } from '@/core/api/ec/visitors'

it('always has one default address, also after a new default is added and deleted', async () => {
  await callAs('tourist01')
  const defaults = async () =>
    (await ecVisitorApi.addresses())
      .filter(({ isDefault }) => isDefault)
      .map(({ receiverName }) => receiverName)
  const [first] = await ecVisitorApi.addresses()
  expect(await defaults()).toEqual(['叶初晴'])

  await ecVisitorApi.createAddress({ ...first!, receiverName: '叶小舟', isDefault: 1 })
  expect(await defaults()).toEqual(['叶小舟'])
  // The new address is last in the list, so at(-1) finds it.
  await ecVisitorApi.removeAddress((await ecVisitorApi.addresses()).at(-1)!.addressId)
  expect(await defaults()).toEqual(['叶初晴'])
})
