/*
 * Checks what subscribing and recharging do to a tenant's bills, and what a tenant's own user may
 * see. Apart from the table for termEnd, the cases sign in, act through tenantApi and read the
 * result back. They rely on the statements being listed with the newest first.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { tenantApi } from '@/core/api/tenants'
import type { SettleType } from '@/core/records/tenants'
import { termEnd } from './subscriptions'

const TENANT = 4 // This tenant has only the ticket module.
/**
 * The price of 1 cent differs from the catalogue, so the amounts expected below can't come from
 * the request.
 */
const subscribe = (settleType: SettleType, ...codes: string[]) =>
  tenantApi.subscribe({
    tenantId: TENANT,
    settleType,
    modules: codes.map((code) => ({ code, unitPriceCent: 1, duration: 1 })),
  })
const billed = async () => (await tenantApi.settleStatement({ tenantId: TENANT }))?.items ?? []

it('bills only new modules, at catalogue prices, and a month at a twelfth of a year', async () => {
  await callAs('admin')
  const before = await billed()
  await subscribe('YEAR', 'ticket', 'hanfu', 'theater')
  // The ticket module is already there and adds nothing to the bill.
  expect((await billed())[0]).toMatchObject({ amountCent: 480_000 + 980_000, amountYuan: '14600.00' })

  await subscribe('MONTH', 'hanfu', 'app')
  // Only app is new now: 680_000 / 12 is 56_666.67, rounded to 56_667.
  expect((await billed())[0]).toMatchObject({ amountCent: 56_667, status: 0 })
  await expect(subscribe('YEAR', 'app')).rejects.toThrow('已开通')
  // Two bills for three calls, because the refused one adds none.
  expect(await billed()).toHaveLength(before.length + 2)
})

// The second row starts on a day that February doesn't have, and the last one ends in a leap year.
it.each([
  ['2027-01-01', 1, '2027-01-31'],
  ['2027-01-31', 1, '2027-02-28'],
  ['2027-03-15', 1, '2027-04-14'],
  ['2027-03-01', 12, '2028-02-29'],
])('from %s a term of %i months lasts until %s', (start, months, end) => {
  expect(termEnd(start, months)).toBe(end)
})

it('opens the shop with the commerce module until the end of the tenant’s term', async () => {
  await callAs('admin')
  const tenant = async () => (await tenantApi.tenants()).find(({ tenantId }) => tenantId === TENANT)!
  expect((await tenant()).ecEnabled).toBe(false)
  await subscribe('YEAR', 'ecommerce')
  const { expireDate, ...opened } = await tenant()
  expect(opened).toMatchObject({ ecPackageName: '基础版', ecExpireTime: `${expireDate} 00:00:00` })
})

it('bills the commerce package of a new tenant', async () => {
  await callAs('admin')
  const park = {
    name: '澜汀湿地公园',
    tenantCode: 'ZJLTSD001',
    scenicType: 'nature',
    industry: 'park',
  } as const
  await tenantApi.createTenant({ ...park, packageType: 'pro', expireDate: '2028-12-31', contacts: [] })
  // The list is in the order of adding, so the new tenant is the last.
  const { tenantId } = (await tenantApi.tenants()).at(-1)!
  // There is exactly one bill, since tenants created today are left out of the seeded ones.
  expect((await tenantApi.settleStatement({ tenantId }))?.items).toMatchObject([
    { amountYuan: '29800.00', periodEnd: '2028-12-31', status: 0 },
  ])
})

it('settles open bills with a payment, the oldest first, and adds a bill for the rest', async () => {
  await callAs('admin')
  const pay = (amountCent: number) => tenantApi.recharge(TENANT, { amountCent, payChannel: 'wx' })
  const before = (await billed()).length
  await subscribe('YEAR', 'hanfu') // 4800
  await subscribe('YEAR', 'theater') // 9800
  await subscribe('YEAR', 'consume') // 4200
  // Cuts off the bills from before, which are at the end, and puts the oldest new one first. This
  // needs at least one earlier bill, because slice(0, -0) is empty.
  const newest = async () =>
    (await billed())
      .slice(0, -before)
      .reverse()
      .map(({ amountYuan, payChannel, status }) => [amountYuan, payChannel, status])

  // 9000 yuan pays 4800, skips 9800, which is more than the 4200 left, and then pays 4200 exactly.
  await pay(900_000)
  expect(await newest()).toEqual([
    ['4800.00', 'wx', 1],
    ['9800.00', undefined, 0],
    ['4200.00', 'wx', 1],
  ])
  // 9800 is covered, and the remaining 200 becomes a paid bill of its own.
  await pay(1_000_000)
  expect((await newest()).slice(1)).toEqual([
    ['9800.00', 'wx', 1],
    ['4200.00', 'wx', 1],
    ['200.00', 'wx', 1],
  ])
})

it('shows a tenant only its own module catalogue, and no statements', async () => {
  await callAs('manager')
  const cockpit = (await tenantApi.moduleCatalog(TENANT)).find(({ moduleCode }) => moduleCode === 'cockpit')
  // The request names tenant 4, which lacks this module, so the answer must be about the manager's
  // own tenant.
  expect(cockpit?.subscribed).toBe(true)
  await expect(tenantApi.settleStatement()).rejects.toThrow()
})
