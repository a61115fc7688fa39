/*
 * Tests costume rentals through the client API, against a demo service whose clock the tests move
 * by hand. Every test opens its own shop, so no rentals carry over between them.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { createDemoService } from '#demo/index'
import { ecHanfuApi } from '@/core/api/ec/costumes'

const SU_XI = 1003 // Has three pieces.

async function openRentalShop() {
  const clock = { at: Date.parse('2027-03-09T09:00') }
  const service = createDemoService({ password: passwordOf, now: () => clock.at })
  await callAs('tourist01', service)
  const rent = (startDate: string, days: number, qty: number) =>
    ecHanfuApi.createOrder({ hanfuId: SU_XI, startDate, days, qty, contactName: '', phone: '13900010009' })
  // Moves the clock and then signs in; with 0 days it only switches the user.
  const daysLater = async (days: number, username = 'tourist01') => {
    clock.at += days * 86_400_000
    await callAs(username, service)
  }
  const left = async () => (await ecHanfuApi.list()).find(({ hanfuId }) => hanfuId === SU_XI)!.stock
  return { rent, left, daysLater }
}

it('frees the pieces of a rental after its last day', async () => {
  const { rent, left, daysLater } = await openRentalShop()
  const { tip } = await rent('2027-03-09', 2, 3)
  expect(tip).toContain('应付 ¥948.00') // (58 × 2 days + 200) × 3
  expect(await left()).toBe(0)
  await expect(rent('2027-03-10', 1, 1)).rejects.toThrow('在所选日期已租完')
  await rent('2027-03-11', 3, 2)
  // One fully booked day is enough to refuse the whole period, here 03-09 and 03-10.
  await expect(rent('2027-03-09', 30, 1)).rejects.toThrow('在所选日期已租完')
  await expect(rent('2027-03-13', 2, 2)).rejects.toThrow('仅剩 1 件')
  await daysLater(2)
  // It is 03-11: the first rental ended yesterday, the second has taken 2 of the 3 pieces.
  expect(await left()).toBe(1)
  // Goes on to 03-14, the day after the second rental ends.
  await daysLater(3)
  expect(await left()).toBe(3)
})

it('refuses a start date more than a year ahead', async () => {
  const { rent } = await openRentalShop()
  await expect(rent('2207-03-10', 1, 3)).rejects.toThrow('请选择一年以内的取衣日期')
})

it('refuses to delete a style with open rentals', async () => {
  const { rent, daysLater } = await openRentalShop()
  await rent('2027-03-10', 1, 1)
  await daysLater(0, 'manager')
  await expect(ecHanfuApi.remove(SU_XI)).rejects.toThrow('还有未完成的租赁')
  // On 03-12 the rental of 03-10 is over and no longer protects the style.
  await daysLater(2, 'manager')
  await ecHanfuApi.remove(SU_XI)
})
