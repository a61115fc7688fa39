/*
 * Runs the package and tenant endpoints through the client's own API functions, against a demo
 * service. The first test moves a clock of its own to let a simulated payment happen; the second
 * checks when a plan's code may be set or changed.
 */
import { expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { createDemoService } from '#demo/index'
import { ecPackageApi, ecTenantApi } from '@/core/api/ec/platform'
import { pageRows } from '@/core/lib/paging'

/**
 * The first test needs a tenant whose yearly package is still running.
 */
const TENANT = 3
/**
 * The 10 days differ from the 30 of the plan, which shows that the term grows by the order's
 * duration.
 */
const ORDER = {
  tenantId: TENANT,
  planCode: 'season',
  durationDays: 10,
  amount: 19.99,
  payChannel: 'wx',
} as const

it('marks a renewal as paid after a while, and extends the shop’s term without ending its yearly package', async () => {
  // The service reads the time through this variable, so raising it later is enough to make the
  // payment due.
  let now = new Date('2027-03-05T09:00:00').getTime()
  await callAs('admin', createDemoService({ password: passwordOf, now: () => now }))
  const newest = async () => pageRows(await ecPackageApi.renewals({ page: 1, size: 1 }))[0]
  const ends = async () => (await ecTenantApi.detail(TENANT))?.expireTime?.slice(0, 10) ?? ''
  const before = await ecPackageApi.billingSummary('2027-03')
  const end = await ends()

  await ecPackageApi.createRenewalOrder(ORDER)
  expect(await newest()).toMatchObject({ payStatus: 0, amount: 19.99, planName: '旺季月包' })
  expect(await ends()).toBe(end)

  // One minute is well past the 20 seconds after which the order is paid.
  now += 60_000
  expect(Date.parse(await ends()) - Date.parse(end)).toBe(10 * 86_400_000)
  expect(await newest()).toMatchObject({ payStatus: 1 })
  // The monthly plan is shorter than the yearly one still running, so only the end date moves.
  expect((await ecTenantApi.detail(TENANT))?.packageType).toBe('pro')
  const after = await ecPackageApi.billingSummary('2027-03')
  // Amounts are fractions of a yuan, so the sum is compared with a tolerance.
  expect(after!.paidAmount).toBeCloseTo(before!.paidAmount! + 19.99)
  expect(after!.pendingAmount).toBe(before!.pendingAmount)
})

it('refuses a plan code that is taken, and a new code for a plan that tenants use', async () => {
  await callAs('admin')
  const [basic] = await ecPackageApi.plans()
  const write = { planName: '基础版', planCode: 'basic', price: 9800, durationDays: 365, quota: null }
  await expect(ecPackageApi.createPlan(write)).rejects.toThrow('套餐代码已存在')
  await expect(ecPackageApi.updatePlan(basic!.planId!, { ...write, planCode: 'small' })).rejects.toThrow(
    '不能修改',
  )
  const trial = { ...write, planName: '体验版', planCode: 'trial', price: 1 }
  await ecPackageApi.createPlan(trial)
  const { planId } = (await ecPackageApi.plans()).at(-1)!
  // No tenant has the trial plan; the unpaid order alone must block the new code.
  await ecPackageApi.createRenewalOrder({ ...ORDER, planCode: 'trial' })
  await expect(ecPackageApi.updatePlan(planId!, { ...trial, planCode: 'test' })).rejects.toThrow('不能修改')

  // With the code unchanged, a plan in use can still be edited.
  await ecPackageApi.updatePlan(basic!.planId!, { ...write, price: 10_000 })
  const [changed] = await ecPackageApi.plans()
  expect([changed!.price, changed!.quota]).toEqual([10_000, undefined])
})
