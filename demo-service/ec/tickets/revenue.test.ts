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
const EVENING_TYPE = 6
const FIRST = '2027-03-09'
const SECOND = '2027-03-10'

let service: ReturnType<typeof createDemoService>
const as = async (username: string) => void (service = await callAs(username, service))
const paid = (payNo?: string) => http.post(`/api/v1/ec/pay/side/${payNo}?result=paid`)

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${FIRST}T09:00`) })
  service = await callAs('tourist01')
  return () => void vi.useRealTimers()
})

const cents = (yuan: unknown) => Math.round(100 * Number(yuan))

/** What each screen says about a day: of tickets, and of everything together. */
async function figuresOf(day: string) {
  const period = { from: day, to: day }
  await as('manager')
  const { summary } = (await ecTicketApi.revenueCompare(period)) as RevenueCompare
  const [report] = (await reportApi.report('day', period))!.rows ?? []
  const home = await reportApi.dashboard(day)
  const wall = (await reportApi.cockpit(period))!.modules!.find(({ module }) => module === 'ticket')!
  await as('admin')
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

/** How much each screen's figures of a day rise while something happens. */
async function riseOf(day: string, happen: () => Promise<unknown>) {
  const before = await figuresOf(day)
  await happen()
  const after = await figuresOf(day)
  return Object.fromEntries(
    Object.entries(after).map(([screen, cent]) => [screen, cent - before[screen as keyof typeof before]]),
  )
}

const everywhere = (ticketCent: number, goodsCent = 0) => ({
  ...{ dashboard: ticketCent, report: ticketCent, home: ticketCent, wall: ticketCent },
  ...{ total: ticketCent + goodsCent, overview: ticketCent + goodsCent },
})

/** A ticket of 60 yuan and goods of 88, with 10 yuan off the ticket. */
async function buyBoth(): Promise<string> {
  await as('tourist01')
  couponTemplates(service.world.tenant(1)).change(1, { categoryCode: 'TICKET' })
  const [coupon] = await ecCouponApi.mine(0)
  const cartItems = [DRIED_FISH, SENIOR_TICKET].map((productId) => ({ productId, quantity: 1 }))
  const request = { productType: 'TICKET', cartItems, couponId: coupon!.id, bookDate: SECOND } as const
  const { orderNo } = await ecOrderApi.create(request)
  await paid((await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })).payNo)
  return orderNo
}

/** A sum that the card covers only in part. */
async function payWithCard(): Promise<void> {
  await as('tourist01')
  const payment = { userId: 9, amountCent: 25_000, usePoint: true, bizNo: 'AP1' }
  await paid((await memberAccountApi.pay(payment)).payNo)
}

async function buyPass(): Promise<string> {
  await as('tourist01')
  const productId = (await annualPassApi.product({ onlyOnSale: true }))[0]!.id
  const holder = { holderName: '叶初晴', certNo: '330203199405120025', certType: 'idcard' } as const
  const { passNo, payNo } = await annualPassApi.create({ userId: 9, productId, orderNo: 'APO1', ...holder })
  await paid(payNo)
  return passNo
}

async function refundGoods(orderNo: string): Promise<void> {
  await as('tourist01')
  await ecOrderApi.refund(orderNo, { reason: '' })
  await as('manager')
  const requests = pageRows(await ecOrderApi.refunds({ page: 1, size: 200 }))
  await ecOrderApi.auditRefund(requests.find((one) => one.orderNo === orderNo)!.refundNo, { agree: true })
}

it('comes to the same cent on every screen, on the day on which the money moved', async () => {
  let orderNo = ''
  let passNo = ''
  expect(await riseOf(FIRST, payWithCard)).toEqual(everywhere(0, 25_000))
  expect(await riseOf(FIRST, async () => (orderNo = await buyBoth()))).toEqual(everywhere(5000, 8800))
  expect(await riseOf(FIRST, async () => (passNo = await buyPass()))).toEqual(everywhere(29_800))

  const exchange = async () => {
    await as('tourist01')
    const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
    await as('seller01')
    await shiftApi.open()
    await orderApi.exchange({ orderNo: ticketOrderNo!, newTicketTypeId: EVENING_TYPE, payMethod: 'cash' })
  }
  expect(await riseOf(FIRST, exchange)).toEqual(everywhere(4500 - 5000))

  const closed = await figuresOf(FIRST)
  vi.setSystemTime(new Date(`${SECOND}T09:00`))
  const refundTicket = async () => {
    await as('tourist01')
    const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
    await as('seller01')
    await refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })
  }
  expect(await riseOf(SECOND, refundTicket)).toEqual(everywhere(-4500))
  expect(await riseOf(SECOND, () => refundGoods(orderNo))).toEqual(everywhere(0, -8800))
  const refundPass = async () => {
    await as('tourist01')
    await annualPassApi.refund({ passNo, reason: '' })
    vi.setSystemTime(Date.now() + 60_000)
  }
  expect(await riseOf(SECOND, refundPass)).toEqual(everywhere(-29_800))
  expect(await figuresOf(FIRST)).toEqual(closed)
})

it('takes approved money off the day on which it went, although nobody asks before the next', async () => {
  await as('tourist01')
  const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
  const { orderNo } = await ecOrderApi.create({ productType: 'PHYSICAL', cartItems })
  await paid((await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })).payNo)
  const approve = async () => {
    await refundGoods(orderNo)
    vi.setSystemTime(new Date(`${SECOND}T09:00`))
  }
  expect(await riseOf(FIRST, approve)).toEqual(everywhere(0, -8800))
})
