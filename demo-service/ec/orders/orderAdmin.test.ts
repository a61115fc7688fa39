/*
 * Exercises the order centre of the shop through its API: buying, refund requests, parcels,
 * verification and the share of each seller. A typical test signs in as the visitor, buys with
 * `buy`, switches to the office or the merchant, acts on the order and then checks status, stock
 * and money. Switching passes the first sign-in's result back to `callAs`, so the accounts work on
 * the same world. Several balances are read directly from that world, since the account signed in
 * at that moment may not be the buyer. The date is faked, and delayed effects are reached by
 * moving it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { callAs } from '#testing'
import { http } from '@/core/http'
import { pageRows } from '@/core/lib/paging'
import { ecLogisticsApi, ecMyOrderApi, ecOrderApi } from '@/core/api/ec/orders'
import { ecProductApi } from '@/core/api/ec/products'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'
import { shiftApi } from '@/core/api/shifts'
import { ecCouponApi } from '@/core/api/ec/visitors'
import type { EcOrder, MyOrderRow } from '@/core/records/ec/orders'
import { accountOf } from '../../memberAccounts/memberBook'
import { ticketTypes, type TypeRecord } from '../../tickets/ticketTypes'
import { merchants } from '../merchants/merchantBook'
import { PARK_SHOP, settlementOf } from '../merchants/settlementBook'
import { products, skus } from '../products/productBook'

/**
 * Without a zone in the string this is 09:00 local time. The booking test relies on this day:
 * 2027-03-09 is today for it and 2027-03-10 tomorrow.
 */
const MORNING = new Date('2027-03-09T09:00:00')
/**
 * These are product ids. The fish (8,800 cents) and the salting workshop belong to the shop of
 * `merchant01`; the scarf doesn't, so the office ships it. Tests with several sellers depend on
 * that split.
 */
const DRIED_FISH = 1
const SILK_SCARF = 5
const SNACK = 4
const HANDICRAFT = 9
const BEACHCOMBING = 10
const SALTING = 13
const SENIOR_TICKET = 103
/**
 * Unlike the ids above, this is a ticket type, used as `newTicketTypeId` at the window and not as
 * a product in a cart.
 */
const EVENING_TYPE = 6

type Service = Awaited<ReturnType<typeof callAs>>

// Only `Date` is faked, so promises and real timers keep running and awaited calls can finish.
// Vitest runs the returned function after each test, which stops a moved clock from leaking into
// the next one.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: MORNING })
  return () => {
    vi.useRealTimers()
  }
})
/**
 * Steps add up because `Date.now()` already returns the faked time. Moving the clock runs nothing
 * by itself: effects that are due show up with the next request.
 */
const advanceTime = (ms: number) => vi.setSystemTime(Date.now() + ms)

/**
 * Reads the buyer's account from the world, so it works whoever is signed in. Both parts are
 * added, so a test needn't know how a payment or refund was split between them.
 */
const memberCents = ({ world }: Service) => {
  const { giftCent, principalCent } = accountOf(world.tenant(1), 9)!
  return giftCent + principalCent
}
const stock = async (productId: number) => (await ecProductApi.skus(productId))[0]!.stock
/**
 * Asks as the account that is signed in: the office gets whole orders, a merchant only its own
 * lines with the status of that part. The same order can therefore have different states in one
 * test.
 */
const orders = async (query: object = {}): Promise<EcOrder[]> =>
  pageRows(await ecOrderApi.list({ page: 1, size: 200, ...query }))
/**
 * Needs an account with the refund right. The list starts with the newest request, so an order
 * that was sent in again yields its latest one.
 */
const requestOf = async (orderNo: string) =>
  pageRows(await ecOrderApi.refunds({ page: 1, size: 200 })).find((one) => one.orderNo === orderNo)!

/** Buys as the demo visitor, who has a member account and a coupon. */
async function buy(productIds: number[], couponId?: number | string) {
  const cartItems = productIds.map((productId) => ({ productId, quantity: 1 }))
  // The same `productType` is sent for each cart, even with workshops or tickets in it. Status and
  // handling later follow from the single lines.
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'PHYSICAL', couponId })
  const { payNo } = await ecOrderApi.payByMember({ orderNo, allowCombo: true })
  // A `payNo` in the answer means that the purchase needs a second payment, which is reported as
  // paid here. Without one, the member account was enough.
  if (payNo) await http.post(`/api/v1/ec/pay/side/${payNo}?result=paid`)
  return orderNo
}

describe('a refund request', () => {
  it('returns stock, coupon and member money once, a few seconds after its approval', async () => {
    const service = await callAs('tourist01')
    const before = await stock(DRIED_FISH)
    const [coupon] = await ecCouponApi.mine(0)
    const orderNo = await buy([DRIED_FISH], coupon!.id)
    // The fish costs 8,800 cents and the coupon takes off 1,000, so 7,800 leave the account. The
    // refund must return this amount and not the list price.
    expect(memberCents(service)).toBe(23_000 - 7800)
    await ecOrderApi.refund(orderNo, { reason: '买错了' })

    await callAs('manager', service)
    const { refundNo } = await requestOf(orderNo)
    await ecOrderApi.auditRefund(refundNo, { agree: true })
    // Status 1 means approved but not yet paid back. The request can't be decided again in either
    // direction, and the balance stays at 15,200 cents until the delay is over.
    expect(await requestOf(orderNo)).toMatchObject({ status: 1, amountYuan: 78, auditType: 'MANUAL' })
    await expect(ecOrderApi.auditRefund(refundNo, { agree: true })).rejects.toThrow('已经处理过')
    await expect(ecOrderApi.auditRefund(refundNo, { agree: false, remark: '晚了' })).rejects.toThrow()
    expect(memberCents(service)).toBe(23_000 - 7800)

    // The refund completes without a call for this order.
    advanceTime(10_000)
    expect([await stock(DRIED_FISH), memberCents(service)]).toEqual([before, 23_000])
    expect(await requestOf(orderNo)).toMatchObject({ status: 3 })
    await callAs('tourist01', service)
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 7, payStatus: 2 })
    // Checked a second time after more requests, because a refund that completes on reading could
    // otherwise return stock or money twice.
    expect([await stock(DRIED_FISH), memberCents(service)]).toEqual([before, 23_000])
    expect(await ecCouponApi.mine(0)).toHaveLength(1)
  })

  it('restores the state of the order when it is rejected, shows the reason, and can be sent again', async () => {
    const service = await callAs('tourist01')
    const orderNo = await buy([DRIED_FISH])
    await ecOrderApi.refund(orderNo, { reason: '' })
    await callAs('manager', service)
    const { refundNo } = await requestOf(orderNo)
    // A remark of blanks counts as missing. It is read before anything is rejected, so the request
    // keeps waiting and the same `refundNo` can be used for the next attempt.
    await expect(ecOrderApi.auditRefund(refundNo, { agree: false, remark: ' ' })).rejects.toThrow(
      '请填写驳回原因',
    )
    await ecOrderApi.auditRefund(refundNo, { agree: false, remark: '已拆封' })

    await callAs('tourist01', service)
    const { items } = (await ecMyOrderApi.list({ page: 1, size: 10 })) as { items: object[] }
    // Status 2 isn't a saved copy: once the request is gone, the state is derived again from the
    // lines, and the fish is still to be sent.
    expect(items[0]).toMatchObject({ status: 2, message: '退款申请未通过：已拆封' })
    await ecOrderApi.refund(orderNo, { reason: '还是想退' })
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 6 })
  })
})

describe('goods bought together with a ticket', () => {
  // The fish needs shipping and is no item to use, so verification goes straight to the ticket and
  // the gate check. This works even while the refund request is waiting.
  const useTicket = (orderNo: string) => ecOrderApi.verify(orderNo)
  const refundAtWindow = async (orderNo: string) => {
    const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
    await refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })
  }
  // The window knows the ticket by its own order number, so this is looked up first. The exchange
  // lowers the park's income from 6,000 to 4,500 cents, while the member account gets nothing back
  // for it.
  const exchangeAtWindow = async (orderNo: string) => {
    const { ticketOrderNo } = await ecOrderApi.detail(orderNo)
    await shiftApi.open()
    await orderApi.exchange({ orderNo: ticketOrderNo!, newTicketTypeId: EVENING_TYPE, payMethod: 'cash' })
  }
  const waitADay = async () => advanceTime(24 * 3600_000)

  // The visitor has 230 yuan on the card; the ticket costs 60, the fish 88.
  it.each([
    ['was used', useTicket, { amountYuan: 88, left: 17_000, kept: 6000, status: 5 }],
    ['was refunded at the window', refundAtWindow, { amountYuan: 88, left: 23_000, kept: 0, status: 7 }],
    ['has expired', waitADay, { amountYuan: 88, left: 17_000, kept: 6000, status: 4 }],
    [
      'was exchanged at the window',
      exchangeAtWindow,
      { amountYuan: 88, left: 17_000, kept: 4500, status: 1 },
    ],
    ['is unused', async () => {}, { amountYuan: 148, left: 23_000, kept: 0, status: 7 }],
  ])('are refunded when the ticket %s', async (_name, changeTicket, { amountYuan, left, kept, status }) => {
    const service = await callAs('tourist01')
    const parkCent = () => settlementOf(service.world.tenant(1), PARK_SHOP).total('orderCent')
    const before = await stock(DRIED_FISH)
    const earned = parkCent()
    const orderNo = await buy([DRIED_FISH, SENIOR_TICKET])
    // The request is sent before the ticket changes. Its amount is worked out when it is read, so
    // 148 yuan fall to 88 as soon as the ticket is used, expired, exchanged or refunded elsewhere.
    await ecOrderApi.refund(orderNo, { reason: '收到时已变质' })
    await callAs('manager', service)
    await changeTicket(orderNo)
    await callAs('manager', service) // A day later the old sign-in has ended.
    const request = await requestOf(orderNo)
    expect(request).toMatchObject({ amountYuan, status: 0 })
    await ecOrderApi.auditRefund(request.refundNo, { agree: true })
    // No clock step is needed here: in these orders with a ticket, the request reaches status 3
    // with the approval itself.
    expect(await requestOf(orderNo)).toMatchObject({ amountYuan, status: 3 })
    // With a used ticket, 23,000 − 14,800 + 8,800 leaves 17,000 cents. After a refund at the
    // window the 6,000 for the ticket have come back too, which makes 23,000 again.
    expect([memberCents(service), await stock(DRIED_FISH)]).toEqual([left, before])
    // The empty object in `details` matches any line but still requires one, so the ticket must
    // stay listed beside the refunded goods.
    const goods = { productType: 'PHYSICAL', skuName: '单条 400g（已退款 ¥88.00）' }
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status, details: [goods, {}] })
    await callAs('tourist01', service)
    // The list also contains bookings of other services.
    const { items } = (await ecMyOrderApi.list({ page: 1, size: 50 })) as { items: MyOrderRow[] }
    const news = status === 7 ? null : '已退款 ¥88.00，其余门票未退'
    expect(items.find((item) => item.orderNo === orderNo)!.message ?? null).toBe(news)

    // The merchant has lost the sale; the park keeps the money for the ticket.
    expect(parkCent() - earned).toBe(kept)
    await callAs('merchant01', service)
    // The merchant's part consists of the fish alone. With all its lines refunded it is in state
    // 7, whatever became of the ticket.
    expect((await orders({ keyword: orderNo }))[0]).toMatchObject({ status: 7 })
  })
})

it('finds an order both under "to use" and "to ship" until its goods are sent', async () => {
  const service = await callAs('tourist01')
  const both = await buy([SILK_SCARF, BEACHCOMBING])
  await callAs('manager', service)
  const isListed = async (status: number) =>
    (await orders({ status })).some(({ orderNo }) => orderNo === both)
  // The unused tour puts the whole order in state 1, and the scarf, looked at alone, adds state 2.
  // Once the scarf is sent, only the first remains.
  expect([await isListed(1), await isListed(2)]).toEqual([true, true])
  await ecLogisticsApi.ship({ orderNo: both, companyCode: 'HAXING', trackingNo: 'HX-1001' })
  expect([await isListed(1), await isListed(2)]).toEqual([true, false])
})

describe('an order from several sellers', () => {
  it('counts as shipped once each seller has sent its parcel', async () => {
    const service = await callAs('tourist01')
    const both = await buy([DRIED_FISH, SILK_SCARF])
    const fish = await buy([DRIED_FISH])
    await callAs('manager', service)
    const parcel = { companyCode: 'LUDAO', trackingNo: 'LD2002' }
    await ecLogisticsApi.ship({ orderNo: both, ...parcel })
    // The office can send only what no merchant sells. The first order has a scarf for it, the
    // second nothing but the merchant's fish.
    await expect(ecLogisticsApi.ship({ orderNo: fish, ...parcel })).rejects.toThrow('由商家自行发货')
    expect(await ecOrderApi.detail(both)).toMatchObject({ status: 2 })
    await callAs('merchant01', service)
    expect((await orders({ keyword: both }))[0]).not.toHaveProperty('trackingNo')
    await ecLogisticsApi.ship({ orderNo: both, company: 'HAXING', trackingNo: 'HX-1001' })
    await callAs('tourist01', service)
    // The numbers follow the lines of the order and not the time of sending: LD2002 left first but
    // stands second, because the scarf comes after the fish.
    expect(await ecOrderApi.detail(both)).toMatchObject({ status: 3, trackingNo: 'HX-1001、LD2002' })
  })

  it('is verified item by item, and a used item is not refunded with the rest', async () => {
    const service = await callAs('tourist01')
    const orderNo = await buy([HANDICRAFT, BEACHCOMBING, SNACK])
    await callAs('manager', service)
    // Each call uses up one item, the first open one in the order of the cart. Two more remain, so
    // the order stays in state 1.
    expect((await ecOrderApi.verify(orderNo))!.voiceText).toContain('贝壳风铃手作')
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 1, verifyStatus: 0 })

    await callAs('tourist01', service)
    await ecOrderApi.refund(orderNo, { reason: '' })
    await callAs('manager', service)
    const { refundNo, amountYuan } = await requestOf(orderNo)
    // The workshop already used costs 58 yuan and is left out. It is the only line kept after the
    // refund, so the order ends as verified and 5,800 cents stay spent.
    expect(amountYuan).toBe(98 + 25)
    await ecOrderApi.auditRefund(refundNo, { agree: true })
    advanceTime(10_000)
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 5, verifyStatus: 1 })
    expect(memberCents(service)).toBe(23_000 - 5800)
  })

  it('credits each seller with its own sales, also if a merchant sells in the ticket category', async () => {
    const service = await callAs('tourist01')
    const park = service.world.tenant(1)
    // Changed before the purchase, so that the category says ticket while the seller is still the
    // merchant. The sale has to follow the seller: 8,800 cents for the merchant, 6,000 for the
    // park.
    products(park).change(DRIED_FISH, { categoryCode: 'TICKET' })
    const earned = () =>
      [PARK_SHOP, merchants(park).get(1)].map((shop) => settlementOf(park, shop).total('orderCent'))
    const before = earned()
    await buy([DRIED_FISH, SENIOR_TICKET])
    expect(earned().map((cent, index) => cent - before[index]!)).toEqual([6000, 8800])
  })
})

describe('verification', () => {
  const verify = (orderNo: string) => ecOrderApi.verify(orderNo)

  it('accepts an experience once, and refuses unpaid orders and goods to ship', async () => {
    const service = await callAs('tourist01')
    const tour = await buy([BEACHCOMBING])
    const parcel = await buy([DRIED_FISH])
    const cartItems = [{ productId: BEACHCOMBING, quantity: 1 }]
    const unpaid = await ecOrderApi.create({ cartItems, productType: 'VIRTUAL' })
    // The buyer lacks the right to verify, so the call itself fails. The refusals below are normal
    // answers with a light, which the staff can read.
    await expect(verify(tour)).rejects.toThrow()

    await callAs('manager', service)
    expect(await verify(tour)).toMatchObject({ valid: true, lightColor: 'green' })
    // The first call stored the time of use. Now no item is open and there is no ticket to check,
    // so the answer is yellow for a repeat, not red.
    expect(await verify(tour)).toMatchObject({ valid: false, lightColor: 'yellow' })
    expect(await ecOrderApi.detail(tour)).toMatchObject({ status: 5, verifyStatus: 1 })
    expect(await verify(unpaid.orderNo)).toMatchObject({ valid: false, lightColor: 'red' })
    expect(await verify(parcel)).toMatchObject({ valid: false, voiceText: '订单待发货，不能核销' })
  })

  it('verifies a ticket only after the other items of its order', async () => {
    const service = await callAs('tourist01')
    const orderNo = await buy([SENIOR_TICKET, SALTING])
    await callAs('manager', service)
    // The ticket is first in the cart, yet the workshop is used first. The hint about the ticket
    // appears because the order is still in state 1 with no other item left.
    expect((await verify(orderNo))!.voiceText).toContain('渔家晒鲞体验」核销成功，门票请留到')
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 1, verifyStatus: 0 })
    expect((await verify(orderNo))!.voiceText).toContain('优待票')
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 5, verifyStatus: 1 })
  })

  it('accepts a ticket only on its day, as the gate does', async () => {
    const service = await callAs('tourist01')
    const book = async (bookDate: string) => {
      const cartItems = [{ productId: SENIOR_TICKET, quantity: 1 }]
      const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'TICKET', bookDate })
      // No second payment follows, because two tickets cost 12,000 cents and the account holds
      // 23,000.
      await ecOrderApi.payByMember({ orderNo, allowCombo: true })
      return orderNo
    }
    const today = await book('2027-03-09')
    const tomorrow = await book('2027-03-10')
    await callAs('manager', service)
    expect(await verify(today)).toMatchObject({ valid: true })
    expect(await ecOrderApi.detail(today)).toMatchObject({ status: 5 })
    // The refusal comes from the gate check. It uses nothing up, so the order stays in state 1 for
    // the next day.
    expect(await verify(tomorrow)).toMatchObject({ valid: false, lightColor: 'red' })
    expect(await ecOrderApi.detail(tomorrow)).toMatchObject({ status: 1 })
  })
})

it('refuses the payment of goods without a delivery address, also if the order has a ticket', async () => {
  await callAs('leader01')
  const cartItems = [DRIED_FISH, SENIOR_TICKET].map((productId) => ({ productId, quantity: 1 }))
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'TICKET' })
  // Creating the order succeeds; the address is demanded at payment. The fish line decides this,
  // although the order was created as `TICKET`.
  await expect(ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })).rejects.toThrow('收货地址')
})

describe('a merchant', () => {
  const tracking = { company: 'HAXING', trackingNo: 'HX-1001' }

  it('sees and ships only its own part of an order', async () => {
    const service = await callAs('tourist01')
    const orderNo = await buy([DRIED_FISH, SILK_SCARF])

    await callAs('merchant01', service)
    const [mine] = await orders({ keyword: orderNo })
    expect(mine).toMatchObject({ productName: '黄鱼鲞礼盒', quantity: 1, amount: 88, status: 2 })
    expect(mine).toMatchObject({ receiverName: '叶初晴', receiverPhone: '13900010009' })
    expect(mine!.receiverAddress).toContain('百丈东路')
    // A malformed tracking number must leave no parcel behind; otherwise the valid call after it
    // would be refused as already shipped.
    await expect(ecLogisticsApi.ship({ orderNo, company: 'x', trackingNo: '../1' })).rejects.toThrow('运单号')
    await ecLogisticsApi.ship({ orderNo, ...tracking })
    await expect(ecLogisticsApi.ship({ orderNo, ...tracking })).rejects.toThrow('已发货')
    expect((await orders({ keyword: orderNo }))[0]).toMatchObject({ status: 3, trackingNo: 'HX-1001' })

    // The scarf of another shop isn't shipped yet; the office does it.
    await callAs('manager', service)
    // The same order is in state 3 for the merchant and 2 here, since one open line is enough to
    // keep the whole order waiting.
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 2 })
    await ecLogisticsApi.ship({ orderNo, companyCode: 'LUDAO', trackingNo: 'LD2002' })

    await callAs('tourist01', service)
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 3, trackingNo: 'HX-1001、LD2002' })
    expect((await ecLogisticsApi.track(orderNo)).companyName).toBe('海星速运、鹭岛快递')
    advanceTime(36 * 3600_000)
    // The sign-in doesn't last 36 hours, so the buyer signs in again. By then both parcels have
    // arrived, which turns state 3 into 4.
    await callAs('tourist01', service)
    expect((await ecLogisticsApi.track(orderNo)).traces[0]).toMatchObject({ status: '已签收' })
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 4 })
  })

  it('sees the buyer’s address only while paid goods wait to be shipped', async () => {
    const service = await callAs('tourist01')
    const cartItems = [{ productId: DRIED_FISH, quantity: 1 }]
    const unpaid = await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })
    const workshop = await buy([SALTING])
    const sent = await buy([DRIED_FISH])
    await callAs('merchant01', service)
    await ecLogisticsApi.ship({ orderNo: sent, ...tracking })
    // Three reasons to hide the address: not paid yet, nothing to ship, already sent. Each order
    // must still be listed, because taking fields from a missing first row would throw.
    for (const orderNo of [unpaid.orderNo, workshop, sent]) {
      const [{ receiverName, receiverPhone, receiverAddress }] = (await orders({ keyword: orderNo })) as [
        EcOrder,
      ]
      expect([receiverName, receiverPhone, receiverAddress].filter(Boolean)).toEqual([])
    }
  })

  it('ships goods while the tickets of the same order are still unused', async () => {
    const service = await callAs('tourist01')
    const orderNo = await buy([DRIED_FISH, SENIOR_TICKET])
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 1 })
    await callAs('merchant01', service)
    // For its own part a merchant has to ship before anything else, so it sees 2 where the buyer
    // sees 1 for the unused ticket.
    expect((await orders({ keyword: orderNo }))[0]).toMatchObject({ status: 2 })
    await ecLogisticsApi.ship({ orderNo, ...tracking })

    await callAs('manager', service)
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 1 })
    expect(await ecOrderApi.verify(orderNo)).toMatchObject({ valid: true })
    // With the ticket used, the parcel on its way decides the state. The order is shipped, not
    // verified, and the use shows only in `verifyStatus`.
    expect(await ecOrderApi.detail(orderNo)).toMatchObject({ status: 3, verifyStatus: 1 })
  })

  it('doesn’t see the ticket numbers of an order, because they open the gate', async () => {
    const service = await callAs('tourist01')
    const orderNo = await buy([DRIED_FISH, SENIOR_TICKET])
    // Proves that the order has a ticket number at all, so that its absence in the merchant's view
    // below means something.
    expect((await ecOrderApi.detail(orderNo)).ticketOrderNo).toBeTruthy()
    await callAs('merchant01', service)
    const [mine] = await orders({ keyword: orderNo })
    expect(mine).toMatchObject({ productType: 'PHYSICAL' })
    expect(mine!.ticketOrderNo).toBeUndefined()
  })

  it('can’t see or ship orders of other shops, and no orders at all without the permission', async () => {
    const service = await callAs('tourist01')
    const scarf = await buy([SILK_SCARF])
    await callAs('merchant01', service)
    expect(await orders({ keyword: scarf })).toEqual([])
    await expect(ecLogisticsApi.ship({ orderNo: scarf, ...tracking })).rejects.toThrow('订单不存在')
    await expect(ecOrderApi.adminList({ page: 1, size: 10 })).rejects.toThrow()

    // Changes the shop's grant in the world directly. The next request already follows it, without
    // a new sign-in.
    merchants(service.world.tenant(1)).get(1).grant.panels = ['product']
    await expect(orders()).rejects.toMatchObject({ code: 30001 })
  })
})

it('starts with orders in every state from "to use" to "refunded"', async () => {
  await callAs('manager')
  const states = new Set((await orders()).map(({ status }) => status))
  // The comparison is exact, so an order in a state outside 1 to 7 would fail too. Sorting as text
  // is enough for single digits.
  expect([...states].sort()).toEqual([1, 2, 3, 4, 5, 6, 7])
  const waiting = pageRows(await ecOrderApi.refunds({ page: 1, size: 20 })).filter((one) => !one.status)
  // Status 0 is a waiting request. After a failed refund, its remark is appended to the buyer's
  // reason, which is where this text comes from.
  expect(waiting.map(({ reason }) => reason).join()).toContain('上次退款失败')
})

it('creates past orders even if ticket types and products were removed before the first request', async () => {
  const { world } = await callAs('manager')
  const park = world.tenant(1)
  const types = ticketTypes(park)
  const remove = (wanted: (type: TypeRecord) => boolean) => {
    for (const { ticketTypeId } of types.where(wanted)) types.remove(ticketTypeId)
  }
  // Only the group types go at first, so ticket orders have to be created from the types that are
  // left.
  remove(({ category }) => category === 'group')
  const tickets = await orderApi.page({ pageNo: 1, pageSize: 1 })
  expect(tickets.total).toBeGreaterThan(0)

  remove(({ category }) => category !== 'card')
  for (const { skuId } of skus(park).where(({ productId }) => productId !== SILK_SCARF))
    skus(park).remove(skuId)
  const sold = new Set((await orders()).map(({ productName }) => productName))
  // The scarf is the only product that still has a SKU, so past shop orders can contain nothing
  // else, and there must be at least one.
  expect([...sold]).toEqual(['岩层纹丝巾'])
})
