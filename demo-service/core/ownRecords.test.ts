/*
 * Checks record ownership through the client's own API modules: one user reads addresses and a
 * coupon, another tries to reach them, then the first looks again. The same service goes through
 * all three steps, so the second read sees whatever the refused calls did.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { http } from '@/core/http'
import { ecCouponApi, ecVisitorApi } from '@/core/api/ec/visitors'

it("hides a visitor's own records from other users and refuses to change them", async () => {
  const service = await callAs('tourist01')
  const before = await ecVisitorApi.addresses()
  const [coupon] = await ecCouponApi.mine()

  await callAs('merchant01', service)
  expect(await ecVisitorApi.addresses()).toEqual([])
  const address = `/api/v1/ec/address/${before[0]!.addressId}`
  for (const call of [
    () => http.del(address),
    () => http.put(address, before[0]!),
    () => http.put(`${address}/default`),
    () => http.post(`/api/v1/ec/coupon/${coupon!.id}/preview`, { items: [] }),
    () => http.post('/api/v1/realname/visitor/remove', { id: 1001 }),
  ]) {
    await expect(call()).rejects.toThrow()
  }

  await callAs('tourist01', service)
  // Equality with the first read shows that no refused call changed an address before it threw.
  expect(await ecVisitorApi.addresses()).toEqual(before)
})
