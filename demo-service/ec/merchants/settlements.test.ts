/*
 * Tests the earnings, settlement sheets and withdrawals of shops through the client API, against a
 * demo service that is set up anew for each test. The clock is faked and stands still until a test
 * moves it, which decides when sheets are settled and withdrawals are paid. The tests switch
 * between tourist, merchant and office on the same service, and the signed-in user decides whose
 * money is read. Most compare figures before and after an action, so they don't depend on the
 * amounts in the demo data.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { callAs } from '#testing'
import { ecMerchantApi as api, ecMerchantOpsApi } from '@/core/api/ec/merchants'
import { ecLogisticsApi, ecOrderApi } from '@/core/api/ec/orders'
import { refundApi } from '@/core/api/refunds'
import { centsOf } from '@/core/lib/money'
import { pageRows } from '@/core/lib/paging'
import type { SettlementSummary, WithdrawRequest } from '@/core/records/ec/settlements'
import type { DemoService } from '../../index'
import { products } from '../products/productBook'
import { merchants } from './merchantBook'

const DRIED_SHRIMPS = 3
const SENIOR_TICKET = 103
/**
 * In cents, like all amounts that money() returns; the API itself takes and returns yuan.
 */
const PRICE = 5800
/** The price less 8 % commission, which is 4.64 yuan. */
const EARNED = 5336

let service: DemoService
/**
 * The default of 10 seconds is longer than the 8 seconds that a new sheet takes to settle and a
 * withdrawal takes to be paid.
 */
const advanceTime = (seconds = 10) => vi.setSystemTime(Date.now() + seconds * 1000)
const signInAs = (username: string) => callAs(username, service)

/**
 * Reads the summary of whoever is signed in: a merchant gets its own shop, the office the park's.
 * `taken` adds up paid and running withdrawals, so it doesn't change when one is paid out.
 */
async function money() {
  const summary = (await api.settlementSummary())!
  const cents = (field: keyof SettlementSummary) => centsOf(summary[field])
  return {
    free: cents('balance'),
    pending: cents('pendingSettleAmount'),
    frozen: cents('frozenAmountYuan'),
    taken: cents('withdrawnAmountYuan') + cents('withdrawingAmount'),
    sold: cents('orderAmountYuan'),
    fee: cents('feeAmountYuan'),
  }
}

/**
 * Sells one pack for PRICE and returns with the merchant signed in, so the caller can ship it or
 * read the shop's money at once.
 */
async function sell(): Promise<string> {
  await signInAs('tourist01')
  const { orderNo } = await ecOrderApi.create({
    cartItems: [{ productId: DRIED_SHRIMPS, quantity: 1 }],
    productType: 'PHYSICAL',
  })
  await ecOrderApi.payByMember({ orderNo, allowCombo: true })
  await signInAs('merchant01')
  return orderNo
}

const ship = (orderNo: string) =>
  ecLogisticsApi.ship({ orderNo, company: '海星速运', trackingNo: 'HX20270309' })
const withdraw = (fields: Partial<WithdrawRequest>) =>
  api.withdraw({ amount: 100, accountNo: '6228480310012345678', ...fields })

beforeEach(async () => {
  // Fakes nothing but `Date`, so real timers still run and awaited calls can finish.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-09T09:00:00') })
  service = await callAs('merchant01')
  // Vitest runs the returned function after each test, which gives the real clock back.
  return () => {
    vi.useRealTimers()
  }
})

describe("a merchant's balance", () => {
  it('grows when goods are shipped, less the commission, and shrinks with each withdrawal', async () => {
    const start = await money()
    // Each sale's money after commission is either free, pending or frozen, until it is withdrawn.
    expect(start.free + start.pending + start.frozen).toBe(start.sold - start.fee - start.taken)

    const orderNo = await sell()
    // The order adds 5800 cents of sales and 464 of commission, and both stay the same through
    // shipping and settling.
    const sold = { ...start, sold: start.sold + PRICE, fee: start.fee + PRICE - EARNED }
    expect(await money()).toEqual({ ...sold, pending: start.pending + EARNED })
    await ship(orderNo)
    // Shipping makes the sale due and puts it on a sheet. The night after 9 March is still to
    // come, so the sheet gets the time of shipping, 09:00:00, and is settled at 09:00:08. Until
    // then the money is pending.
    expect(await money()).toEqual({ ...sold, pending: start.pending + EARNED })
    advanceTime()
    expect(await money()).toEqual({ ...sold, free: start.free + EARNED })

    const [newest] = (await api.settlements({ page: 1, size: 1 }))!.list
    expect(newest).toMatchObject({ status: 1, amount: EARNED / 100, periodEnd: '2027-03-09' })

    await withdraw({ amount: (start.free + EARNED) / 100 })
    // A withdrawal lowers the free balance as soon as it is requested, not when it is paid out.
    expect(await money()).toMatchObject({ free: 0, taken: start.taken + start.free + EARNED })
    expect((await api.withdraws({ status: 0 }))!.list).toHaveLength(1)
    advanceTime()
    expect(await money()).toMatchObject({ free: 0, taken: start.taken + start.free + EARNED })
    expect((await api.withdraws({ status: 0 }))!.list).toEqual([])
  })

  it('freezes the money of an order during a refund request, and loses it after the refund', async () => {
    const start = await money()
    const orderNo = await sell()
    await ship(orderNo)
    advanceTime()
    await signInAs('tourist01')
    await ecOrderApi.refund(orderNo, { reason: '' })
    await signInAs('merchant01')
    // The sale was already settled, so its 5336 cents had been free. The request moves them to the
    // frozen part, and the free balance is back where it began.
    expect(await money()).toMatchObject({ free: start.free, frozen: start.frozen + EARNED })

    await signInAs('manager')
    const [refund] = pageRows(await ecOrderApi.refunds({ page: 1, size: 1 }))
    await ecOrderApi.auditRefund(refund!.refundNo, { agree: true })
    advanceTime()
    await signInAs('merchant01')
    // A refunded order drops out completely, with its sales and its commission too, although its
    // sheet remains.
    expect(await money()).toEqual(start)
  })

  it('uses the commission rate from the time of shipping', async () => {
    const { free } = await money()
    await ship(await sell())
    await signInAs('manager')
    const account = { bankName: '澄湾农商银行', bankAccount: '6228480310012345678', accountHolder: '唐阿婆' }
    await api.settleConfig(1, { settleType: 'T1', settleRate: 50, ...account })
    advanceTime()
    await signInAs('merchant01')
    // The sheet keeps 8 %, so 5336 cents arrive. At the new rate of 50 % it would be 2900.
    expect((await money()).free).toBe(free + EARNED)
  })

  it.each<[string, Partial<WithdrawRequest>]>([
    ['大于 0', { amount: 0 }],
    ['大于 0', { amount: -5 }],
    ['两位小数', { amount: 1.005 }],
    ['可提现余额不足', { amount: 99_999 }],
    ['请输入收款账号', { accountNo: ' ' }],
  ])('refuses with 「%s」 to pay out %o', async (sentence, fields) => {
    const start = await money()
    await expect(withdraw(fields)).rejects.toThrow(sentence)
    // A refused request must not leave a withdrawal behind, which would lower the balance.
    expect(await money()).toEqual(start)
  })

  it("doesn't change when the office withdraws money of the park's own shop", async () => {
    const start = await money()
    await signInAs('manager')
    const { free } = await money()
    // Needs no account number, because the office withdraws for the park's own shop.
    await api.withdraw({ amount: 20 })
    expect((await money()).free).toBe(free - 2000)
    await signInAs('merchant01')
    expect(await money()).toEqual(start)
  })

  it('can’t be seen or withdrawn by a merchant without the permission', async () => {
    // Leaves out the 'settle' panel, which shopFor asks for when a merchant reads or withdraws
    // money.
    merchants(service.world.tenant(1)).get(1).grant.panels = ['product']
    await expect(api.settlementSummary()).rejects.toMatchObject({ code: 30001 })
    await expect(withdraw({})).rejects.toMatchObject({ code: 30001 })
  })
})

it("subtracts refunds at the ticket window from the park's sales", async () => {
  await signInAs('manager')
  const { sold } = await money()
  await signInAs('tourist01')
  const cartItems = [{ productId: SENIOR_TICKET, quantity: 2 }]
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'TICKET' })
  await ecOrderApi.payByMember({ orderNo, allowCombo: true })
  const { payAmount, ticketOrderNo } = await ecOrderApi.detail(orderNo)
  await signInAs('manager')
  expect((await money()).sold).toBe(sold + centsOf(payAmount))
  // Refunds 10 yuan of the order and not whole tickets, so the sales must fall by exactly 1000
  // cents.
  const part = { type: 'CUSTOM', amountCent: 1000, authPassword: 'leader01-word' } as const
  await refundApi.apply({ orderNo: ticketOrderNo!, ...part })
  expect((await money()).sold).toBe(sold + centsOf(payAmount) - 1000)
})

it('counts a shop’s sold products, tickets too, until they are refunded', async () => {
  const figures = async () => {
    await signInAs('merchant01')
    const goods = pageRows(await ecMerchantOpsApi.products({ page: 1, size: 50 }))
    const sold = goods.reduce((sum, { salesCount = 0 }) => sum + salesCount, 0)
    return { sold, sales: centsOf((await api.meStat())!.salesAmount) }
  }
  // The shop's figures must match what the merchant's own order list adds up to, counting paid
  // orders.
  const orders = pageRows(await ecOrderApi.list({ page: 1, size: 200 })).filter((one) => one.payStatus === 1)
  expect(await figures()).toEqual({
    sold: orders.reduce((sum, { quantity = 0 }) => sum + quantity, 0),
    sales: orders.reduce((sum, { payAmount }) => sum + centsOf(payAmount), 0),
  })

  products(service.world.tenant(1)).change(SENIOR_TICKET, { merchantId: 1 })
  // Read after the ticket has changed hands, so the difference below comes from the new order
  // alone.
  const start = await figures()
  await signInAs('tourist01')
  const cartItems = [{ productId: SENIOR_TICKET, quantity: 2 }]
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'TICKET' })
  await ecOrderApi.payByMember({ orderNo, allowCombo: true })
  const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
  // Two tickets at 60 yuan make 12,000 cents.
  expect(await figures()).toEqual({ sold: start.sold + 2, sales: start.sales + 12_000 })
  await signInAs('manager')
  await refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })
  expect(await figures()).toEqual(start)
})

// A used ticket is due on the day of its check, 2 April. An unused one is due when its last day is
// over, at 00:00 on 3 April, so its sheet ends a day later.
it.each([
  ['was used', true, '2027-04-02'],
  ['expired', false, '2027-04-03'],
])('settles a ticket when it %s, not when it was paid', async (_, isUsed, day) => {
  await signInAs('tourist01')
  const cartItems = [{ productId: SENIOR_TICKET, quantity: 1 }]
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'TICKET', bookDate: '2027-04-02' })
  await ecOrderApi.payByMember({ orderNo, allowCombo: true })
  vi.setSystemTime(new Date('2027-04-02T10:00:00'))
  await signInAs('manager')
  if (isUsed) await ecOrderApi.verify(orderNo)
  else vi.setSystemTime(new Date('2027-04-03T10:00:00'))
  await signInAs('manager')
  const { list } = (await api.settlements({ page: 1, size: 50 }))!
  // Looks for the day among all sheets, since the demo data can have others.
  expect(list.map(({ periodEnd }) => periodEnd)).toContain(day)
})

it("shows a shop's sales of today, and how many orders it has to ship", async () => {
  const before = (await api.meStat())!
  const orderNo = await sell()
  expect(await api.meStat()).toMatchObject({
    merchantName: '阿婆海味铺',
    salesAmount: before.salesAmount! + 58,
    todaySalesAmount: before.todaySalesAmount! + 58,
    todayOrderCount: before.todayOrderCount! + 1,
    pendingShipCount: before.pendingShipCount! + 1,
  })
  await ship(orderNo)
  // Once shipped, the order no longer waits for shipping, and the count is back to its old value.
  expect(await api.meStat()).toMatchObject({ pendingShipCount: before.pendingShipCount })
})
