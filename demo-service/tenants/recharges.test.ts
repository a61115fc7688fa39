/*
 * Checks how recharging a tenant affects its bills, its voucher numbers and its lock. Each case
 * signs in as admin, works on the same tenant through tenantApi and reads the result back from the
 * statements or the tenant list. The amounts are in cents.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { tenantApi } from '@/core/api/tenants'
import { moveDay } from '@/core/lib/calendar'
import { formatDate } from '@/core/lib/dates'

const TENANT = 4
const current = async () => (await tenantApi.tenants()).find(({ tenantId }) => tenantId === TENANT)!

it('books a payment once for its voucher number, and refuses the number for another payment', async () => {
  await callAs('admin')
  const pay = (amountCent: number, voucher: string) =>
    tenantApi.recharge(TENANT, { amountCent, payChannel: 'offline', voucher })
  const booked = async () =>
    (await tenantApi.settleStatement({ tenantId: TENANT }))?.items?.filter(
      ({ amountCent }) => amountCent === 3_680_000,
    )
  // A payment of 0 doesn't use up V1, so the next one can still be booked under it. The third call
  // repeats that payment in small letters and books nothing.
  await pay(0, 'V1')
  await pay(3_680_000, 'V1')
  await pay(3_680_000, 'v1')
  expect(await booked()).toHaveLength(1)
  await expect(pay(1, 'V1')).rejects.toThrow('该凭证号已登记过另一笔充值')
})

it('settles a statement when partial payments add up to its amount', async () => {
  await callAs('admin')
  // The price of 0 has no effect, because the bill uses the catalogue price.
  const hotel = { code: 'hotel', unitPriceCent: 0, duration: 1 }
  await tenantApi.subscribe({ tenantId: TENANT, settleType: 'YEAR', modules: [hotel] })
  const bills = async () => (await tenantApi.settleStatement({ tenantId: TENANT }))!
  const open = async () => (await bills()).items!.filter(({ status }) => status !== 1)
  const owedCent = (await open()).reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)
  expect(owedCent).toBeGreaterThan(0)
  const { totalCent } = await bills()
  const pay = (amountCent: number) => tenantApi.recharge(TENANT, { amountCent, payChannel: 'offline' })
  // One cent short: the payment is split off as a paid bill, and 1 cent stays open. The total
  // doesn't change.
  await pay(owedCent - 1)
  expect(await open()).toMatchObject([{ amountCent: 1, amountYuan: '0.01' }])
  await pay(1)
  expect(await open()).toEqual([])
  expect((await bills()).totalCent).toBe(totalCent)
})

it('unlocks a tenant only when its term is extended to a future day', async () => {
  await callAs('admin')
  const { expireDate = '' } = await current()
  await tenantApi.lockTenant(TENANT, '欠费')
  const stateAfter = async (newExpireDate: string) => {
    await tenantApi.recharge(TENANT, { amountCent: 0, payChannel: 'offline', newExpireDate })
    return (await current()).status
  }
  expect(await stateAfter(expireDate)).toBe(1)
  expect(await stateAfter('2020-01-01')).toBe(1)
  // Yesterday is later than the 2020 date set just before, so only the rule against past days
  // keeps the tenant locked.
  expect(await stateAfter(moveDay(formatDate(), -1))).toBe(1)
  expect(await stateAfter(moveDay(expireDate, 365))).toBe(0)
})
