/*
 * Checks that payments, exchanges and refunds move six revenue figures by the same amount, and on
 * the right day. The tests share `service`, which `beforeEach` replaces, with the clock held at
 * nine on the first day; `signInAs` switches the user but keeps the data. `revenueChange` reads
 * the figures through `figuresOf` before and after an action, and `onAllScreens` builds the
 * expected differences in cents. The steps of the long test depend on each other, since later ones
 * exchange or refund what earlier ones bought.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { callAs } from '#testing'
import { annualPassApi } from '@/core/api/annualPasses'
import { ecOrderApi, ecTicketApi } from '@/core/api/ec/orders'
import { ecPlatformApi } from '@/core/api/ec/platform'
import { ecCouponApi } from '@/core/api/ec/visitors'
import { memberAccountApi } from '@/core/api/memberAccounts'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'
import { reportApi } from '@/core/api/reports'
import { shiftApi } from '@/core/api/shifts'
import { http } from '@/core/http'
import { pageRows } from '@/core/lib/paging'
import type { RevenueCompare } from '@/core/records/ec/tickets'
import type { createDemoService } from '../../index'
import { couponTemplates } from '../coupons/couponBook'

const DRIED_FISH = 1
const SENIOR_TICKET = 103
/**
 * A ticket type, whereas the two ids above are products of the shop.
 */
const EVENING_TYPE = 6
const FIRST = '2027-03-09'
const SECOND = '2027-03-10'

let service: ReturnType<typeof createDemoService>
const signInAs = async (username: string) => {
  service = await callAs(username, service)
}
const confirmPayment = (payNo?: string) => http.post(`/api/v1/ec/pay/side/${payNo}?result=paid`)

beforeEach(async () => {
  // Only `Date` is replaced, so real timers still fire and awaited calls can finish. The time has
  // no zone and is therefore local.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${FIRST}T09:00`) })
  // Unlike `signInAs`, this passes no service, so a test doesn't go on with the one that the
  // previous test left behind.
  service = await callAs('tourist01')
  return () => {
    vi.useRealTimers()
  }
})

/**
 * Rounding is needed because amounts in yuan are floating-point numbers: 100 * 0.29 gives
 * 28.999999999999996, not 29.
 */
const cents = (yuan: unknown) => Math.round(100 * Number(yuan))

/** A day's revenue on each screen: four show tickets only, `total` and `overview` everything. */
async function figuresOf(day: string) {
  const period = { from: day, to: day }
  await signInAs('manager')
  const { summary } = (await ecTicketApi.revenueCompare(period)) as RevenueCompare
  // A day without sales may have no row, in which case the figure below falls back to 0.
  const [report] = (await reportApi.report('day', period))!.rows ?? []
  const home = await reportApi.dashboard(day)
  const wall = (await reportApi.cockpit(period))!.modules!.find(({ module }) => module === 'ticket')!
  // Leaves `admin` signed in, so an action given to `revenueChange` must first sign in as the user
  // it needs.
  await signInAs('admin')
  // The trend is asked for seven days, and a day outside it would count as 0. Both days used here
  // lie within it.
  const trend = (await ecPlatformApi.trend(7)).find(({ date }) => date === day)
  return {
    dashboard: cents(summary!.ticketAmountYuan),
    report: Number(report?.netCent ?? 0),
    home: Number(home!.today!.netCent),
    wall: Number(wall.summary!.netCent),
    total: cents(summary!.totalAmountYuan),
    overview: cents(trend?.salesAmount ?? 0),
  }
}

/** How much a day's revenue changes on each screen while `action` runs. */
async function revenueChange(day: string, action: () => Promise<unknown>) {
  // Both readings ask for the same `day`, even if the action moves the clock in between.
  const before = await figuresOf(day)
  await action()
  const after = await figuresOf(day)
  return Object.fromEntries(
    Object.entries(after).map(([screen, cent]) => [screen, cent - before[screen as keyof typeof before]]),
  )
}

/**
 * The first four screens leave goods out. `onAllScreens(5000, 8800)` expects 5000 on each of them,
 * and 13800 for `total` and `overview`.
 */
const onAllScreens = (ticketCent: number, goodsCent = 0) => ({
  dashboard: ticketCent,
  report: ticketCent,
  home: ticketCent,
  wall: ticketCent,
  total: ticketCent + goodsCent,
  overview: ticketCent + goodsCent,
})

/** Buys a ticket for 60 yuan and goods for 88, with a coupon of 10 yuan for the ticket. */
async function buyBoth(): Promise<string> {
  await signInAs('tourist01')
  // Limits the coupon to tickets, so the whole discount falls on the ticket: 60 - 10 = 50 yuan,
  // while the goods stay at 88. Otherwise the expected split of 5000 and 8800 cents would not be
  // certain.
  couponTemplates(service.world.tenant(1)).change(1, { categoryCode: 'TICKET' })
  const [coupon] = await ecCouponApi.mine(0)
  const cartItems = [DRIED_FISH, SENIOR_TICKET].map((productId) => ({ productId, quantity: 1 }))
  // The visit is booked for the second day, the day on which the test refunds the ticket.
  const request = { productType: 'TICKET', cartItems, couponId: coupon!.id, bookDate: SECOND } as const
  const { orderNo } = await ecOrderApi.create(request)
  await confirmPayment((await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })).payNo)
  return orderNo
}

/** The member card covers only a part of the sum. */
async function payWithCard(): Promise<void> {
  await signInAs('tourist01')
  const payment = { userId: 9, amountCent: 25_000, usePoint: true, bizNo: 'AP1' }
  // Confirms the part that the card leaves open. The test expects all 25,000 cents as revenue from
  // other products.
  await confirmPayment((await memberAccountApi.pay(payment)).payNo)
}

async function buyPass(): Promise<string> {
  await signInAs('tourist01')
  const productId = (await annualPassApi.product({ onlyOnSale: true }))[0]!.id
  const holder = { holderName: '叶初晴', certNo: '330203199405120025', certType: 'idcard' } as const
  const { passNo, payNo } = await annualPassApi.create({ userId: 9, productId, orderNo: 'APO1', ...holder })
  await confirmPayment(payNo)
  return passNo
}

/**
 * The visitor applies and the manager approves, and both steps are needed before the goods count
 * as refunded. The request is found by the shop's order number, because the approval needs the
 * refund's own number.
 */
async function refundGoods(orderNo: string): Promise<void> {
  await signInAs('tourist01')
  await ecOrderApi.refund(orderNo, { reason: '' })
  await signInAs('manager')
  const requests = pageRows(await ecOrderApi.refunds({ page: 1, size: 200 }))
  await ecOrderApi.auditRefund(requests.find((one) => one.orderNo === orderNo)!.refundNo, { agree: true })
}

it('shows the same revenue on every screen, on the day on which money was paid or refunded', async () => {
  let orderNo = ''
  let passNo = ''
  expect(await revenueChange(FIRST, payWithCard)).toEqual(onAllScreens(0, 25_000))
  expect(await revenueChange(FIRST, async () => (orderNo = await buyBoth()))).toEqual(
    onAllScreens(5000, 8800),
  )
  // An annual pass counts as ticket revenue, so its 298 yuan appear on all six screens.
  expect(await revenueChange(FIRST, async () => (passNo = await buyPass()))).toEqual(onAllScreens(29_800))

  const exchange = async () => {
    await signInAs('tourist01')
    // The window knows the ticket by the number of its ticket order, not by the shop's `orderNo`.
    // It is looked up as the visitor who bought it, before the seller signs in.
    const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
    await signInAs('seller01')
    // The shift is opened once, here; `refundTicket` signs in as the same seller later without
    // opening another.
    await shiftApi.open()
    await orderApi.exchange({ orderNo: ticketOrderNo!, newTicketTypeId: EVENING_TYPE, payMethod: 'cash' })
  }
  // The evening ticket costs 45 yuan and 50 were paid, so the day's revenue falls by 500 cents.
  expect(await revenueChange(FIRST, exchange)).toEqual(onAllScreens(4500 - 5000))

  // Taken before the clock moves on. The last check compares it with the first day's figures after
  // all refunds, to prove that a day that is over keeps its sums.
  const closed = await figuresOf(FIRST)
  vi.setSystemTime(new Date(`${SECOND}T09:00`))
  const refundTicket = async () => {
    await signInAs('tourist01')
    const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
    await signInAs('seller01')
    await refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })
  }
  // The refund returns the 45 yuan of the exchanged ticket, not the 50 paid at first.
  expect(await revenueChange(SECOND, refundTicket)).toEqual(onAllScreens(-4500))
  expect(await revenueChange(SECOND, () => refundGoods(orderNo))).toEqual(onAllScreens(0, -8800))
  const refundPass = async () => {
    await signInAs('tourist01')
    await annualPassApi.refund({ passNo, reason: '' })
    vi.setSystemTime(Date.now() + 60_000)
  }
  expect(await revenueChange(SECOND, refundPass)).toEqual(onAllScreens(-29_800))
  expect(await figuresOf(FIRST)).toEqual(closed)
})

it('subtracts a refund on the day of its approval, even if the figures are first read a day later', async () => {
  await signInAs('tourist01')
  const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
  const { orderNo } = await ecOrderApi.create({ productType: 'PHYSICAL', cartItems })
  await confirmPayment((await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })).payNo)
  const approve = async () => {
    await refundGoods(orderNo)
    // Moves the clock after the approval but before the second reading. If a refund were dated by
    // the moment the figures are read, it would land on the second day and the first would show no
    // change.
    vi.setSystemTime(new Date(`${SECOND}T09:00`))
  }
  expect(await revenueChange(FIRST, approve)).toEqual(onAllScreens(0, -8800))
})
