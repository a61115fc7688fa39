/*
 * Runs the demo service through the app's own API clients and checks shop orders from creation to
 * payment, admission, exchange and refund. The first group covers stock, coupons and member money;
 * the second covers tickets, which a shop order links to a ticket order with a number of its own.
 * Tests switch roles with `callAs` and hand the service on, so that gate, window, office and buyer
 * work on the same data. Only the clock is moved by hand: deadlines, late confirmations and expiry
 * are reached by setting the date and then asking the service again.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { callAs } from '#testing'
import { http } from '@/core/http'
import { ecMyOrderApi, ecOrderApi, ecTicketApi } from '@/core/api/ec/orders'
import { ecProductApi } from '@/core/api/ec/products'
import { ecCouponApi, ecVisitorApi } from '@/core/api/ec/visitors'
import { shiftApi } from '@/core/api/shifts'
import { checkApi } from '@/core/api/checks'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'
import { reportApi } from '@/core/api/reports'
import { pageRows } from '@/core/lib/paging'
import type { VerifyRequest } from '@/core/records/checks'
import type { EcOrderCreateRequest } from '@/core/records/ec/orders'
import type { createDemoService } from '../../index'
import { accountOf } from '../../memberAccounts/memberBook'
import { couponTemplates } from '../coupons/couponBook'
import { ticketTypes } from '../../tickets/ticketTypes'

/**
 * The start of almost every test, and the day of the bookings. Several expectations depend on the
 * hour, because some tickets are no longer sold in the evening.
 */
const MORNING = new Date('2027-03-09T09:00:00')
const DRIED_FISH = 1
const ADULT_TICKET = 101
const SENIOR_TICKET = 103
const TWO_DAY_TICKET = 105
const EVENING_TICKET = 106
/**
 * The blank in the number is intended: the gate test looks this traveller up without it, so both
 * spellings have to lead to the same person.
 */
const anna = { name: '李安娜', certType: 'idcard', certNo: '110105 199003070025' }
/**
 * Born on 2019-01-01 according to the digits of the number, so eight years old on the test day and
 * in need of a guardian below the limit of 14.
 */
const child = { name: '李小满', certType: 'idcard', certNo: '110105201901010040' }

/**
 * One pack of dried fish is the default. Given fields replace the defaults as a whole, so a test
 * that passes `cartItems` gets none of the fish.
 */
const order = (fields: Partial<EcOrderCreateRequest> = {}): EcOrderCreateRequest => ({
  cartItems: [{ productId: DRIED_FISH, quantity: 1 }],
  productType: 'PHYSICAL',
  ...fields,
})
const create = (fields?: Partial<EcOrderCreateRequest>, key?: string) => ecOrderApi.create(order(fields), key)
const detail = (orderNo: string) => ecOrderApi.detail(orderNo)
const stock = async () => (await ecProductApi.skus(DRIED_FISH))[0]!.stock
/**
 * Asks for the split without paying. For an unpaid order the answer counts money already deducted
 * for that order as available, so it can exceed the stored balance.
 */
const plan = (orderNo: string, usePoint = false) => ecOrderApi.memberPayPreview(orderNo, usePoint)
/**
 * Reads the stored balance directly, so money that is held for an unpaid order is missing here.
 * That makes it the stricter check of what was really taken or returned.
 */
const memberCents = ({ world }: ReturnType<typeof createDemoService>) => {
  const { giftCent, principalCent } = accountOf(world.tenant(1), 9)!
  return giftCent + principalCent
}
/**
 * Plays the part of the payment provider. In these tests 'paid' confirms at once, 'late' a few
 * seconds later, and 'left' not at all.
 */
const finishPayment = ({ payNo }: { payNo?: string }, result: string) =>
  http.post(`/api/v1/ec/pay/side/${payNo}?result=${result}`)

beforeEach(() => {
  // Only `Date` is faked. Timers and promises keep running, so awaited requests finish without
  // anyone advancing a clock.
  vi.useFakeTimers({ toFake: ['Date'], now: MORNING })
  // Vitest runs a function returned from `beforeEach` after the test, which gives the real clock
  // back even when the test failed.
  return () => {
    vi.useRealTimers()
  }
})

// The service starts on one day and is used again on the next, so its data has to cope with a
// change of date between two sign-ins.
it('creates no shop order under the number of a ticket that was sold the day before', async () => {
  vi.setSystemTime(new Date('2027-01-05T10:00:00'))
  const service = await callAs('gate01')
  vi.setSystemTime(new Date('2027-01-06T10:00:00'))
  await callAs('gate01', service)
  expect(await checkApi.verify({ method: 'qrcode', qrcode: 'X1234567' })).toMatchObject({ valid: false })
})

describe('a shop order', () => {
  // The second request with key 'sale-1' must answer with the first order and take nothing more:
  // the stock falls by one, not by two.
  it('is created once for each request key, and reserves its stock until it expires', async () => {
    await callAs('tourist01')
    const before = await stock()
    const first = await create({}, 'sale-1')
    expect((await create({}, 'sale-1')).orderNo).toBe(first.orderNo)
    expect(await stock()).toBe(before - 1)

    // The time for payment ends between 14 and 16 minutes after the order; the tests use these two
    // points on either side of the limit.
    vi.setSystemTime(MORNING.getTime() + 16 * 60_000)
    expect(await detail(first.orderNo)).toMatchObject({ status: 8 })
    expect(await stock()).toBe(before)
  })

  it('returns its stock and the member money when the rest is not paid in time', async () => {
    const service = await callAs('tourist01')
    // Buying the whole stock makes the reservation visible: as long as the first order holds it,
    // not even one more piece can be sold.
    const everything = { cartItems: [{ productId: DRIED_FISH, quantity: await stock() }] }
    await ecOrderApi.payByMember({ orderNo: (await create(everything)).orderNo, allowCombo: true })
    // Still within the time for payment, so the goods stay reserved and the 230 yuan of the member
    // stay deducted.
    vi.setSystemTime(MORNING.getTime() + 14 * 60_000)
    await expect(create(everything)).rejects.toThrow('仅剩 0 件')
    expect(memberCents(service)).toBe(0)

    vi.setSystemTime(MORNING.getTime() + 16 * 60_000)
    // This succeeds only if the expired order has given back every piece. The new order isn't
    // paid, so the member balance must be complete again afterwards.
    await create(everything)
    expect(memberCents(service)).toBe(23_000)
  })

  // Lines of the same SKU have to be added up before the comparison. With 10 pieces left, 9 and 2
  // would each pass alone, but together they ask for 11.
  it('checks the stock of a SKU over all lines of the cart', async () => {
    await callAs('tourist01')
    const left = await stock()
    const lines = (...quantities: number[]) => ({
      cartItems: quantities.map((quantity) => ({ productId: DRIED_FISH, quantity })),
    })
    await expect(create(lines(left - 1, 2))).rejects.toThrow(`仅剩 ${left} 件`)
    // The allowed cart takes exactly what is left, and its two lines come back as one with the
    // summed quantity.
    expect((await create(lines(left - 1, 1))).details).toMatchObject([{ quantity: left }])
    expect(await stock()).toBe(0)
  })

  // A client's own claim to have paid is refused. Only the result posted for the payment number
  // changes the order.
  it('is paid when the payment provider confirms it, also late, but never by the client', async () => {
    await callAs('tourist01')
    const { orderNo } = await create()
    await expect(ecOrderApi.payCallback({ orderNo, paid: true })).rejects.toThrow('支付结果只由支付方通知')

    const payment = await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })
    await finishPayment(payment, 'left')
    expect(await detail(orderNo)).toMatchObject({ payStatus: 0 })
    // The late confirmation isn't visible yet right after the request, so the order still reads as
    // unpaid here.
    await finishPayment(payment, 'late')
    expect(await detail(orderNo)).toMatchObject({ payStatus: 0 })
    // Seven seconds later the confirmation has taken effect, and reading the order is enough to
    // see it.
    vi.setSystemTime(MORNING.getTime() + 7000)
    expect(await detail(orderNo)).toMatchObject({ payStatus: 1, status: 2, payMethod: 'WECHAT' })
  })

  // Three packs at 88 yuan cost 264. The account gives 30 yuan of gift money and 200 of principal,
  // which leaves 34 for the third party.
  it('takes member money first, and returns it when the rest is never paid', async () => {
    await callAs('tourist01')
    const { orderNo } = await create({ cartItems: [{ productId: DRIED_FISH, quantity: 3 }] })
    expect(await plan(orderNo)).toMatchObject({ giftCent: 3000, principalCent: 20_000, thirdPartyCent: 3400 })

    // `allowCombo` permits the split. Without it, a balance below the price is refused instead of
    // being used up.
    const result = await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    expect(result).toMatchObject({ paid: false, needThirdPay: true, memberCent: 23_000 })
    // A second order shows the real state of the account: the first one holds all 230 yuan, so
    // nothing is available for it.
    const other = await create()
    expect((await plan(other.orderNo)).availableCent).toBe(0)
    // The next payment of the same order starts again with the full balance.
    expect(await plan(orderNo)).toMatchObject({ availableCent: 23_000, thirdPartyCent: 3400 })
    // After the rollback the money belongs to no order, so the other order can plan with the full
    // 230 yuan too.
    await ecOrderApi.rollbackMemberPay({ orderNo })
    expect((await plan(other.orderNo)).availableCent).toBe(23_000)

    // The rest is confirmed after all: without the member money, the order stays unpaid.
    await finishPayment(result, 'paid')
    expect(await detail(orderNo)).toMatchObject({ payStatus: 0 })
  })

  // The coupon takes 10 yuan off the 88. For another user the same id is answered as if there were
  // no such coupon.
  it("refuses another visitor's coupon, and deducts the buyer's own", async () => {
    await callAs('tourist01')
    const [coupon] = await ecCouponApi.mine(0)
    expect(await create({ couponId: coupon!.id })).toMatchObject({ totalAmount: 88, payAmount: 78 })
    await callAs('manager')
    await expect(create({ couponId: coupon!.id })).rejects.toThrow('优惠券不存在')
  })

  // Four packs cost 352 yuan, or 342 with the coupon. The account covers 230 of it and the rest
  // stays open, so both coupon and money are tied up when the time runs out.
  it('returns coupon and member money when the rest is not paid in time', async () => {
    await callAs('tourist01')
    const [coupon] = await ecCouponApi.mine(0)
    const cartItems = [{ productId: DRIED_FISH, quantity: 4 }]
    const { orderNo } = await create({ cartItems, couponId: coupon!.id })
    await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    // An order that uses a coupon takes it out of the buyer's list of usable ones at once, not
    // only when the order is paid.
    expect(await ecCouponApi.mine(0)).toEqual([])

    vi.setSystemTime(MORNING.getTime() + 16 * 60_000)
    expect(await detail(orderNo)).toMatchObject({ status: 8 })
    // The order is no longer unpaid, so the preview adds no deduction to the balance. The full 230
    // yuan must therefore really be back in the account.
    expect((await plan(orderNo)).availableCent).toBe(23_000)
    expect(await ecCouponApi.mine(0)).toHaveLength(1)
  })

  // Payment fixes the address. An unpaid order still follows the default, so after the change the
  // two orders show different cities.
  it('keeps its delivery address after the payment, even if the buyer chooses another default', async () => {
    await callAs('tourist01')
    const paid = await create()
    // The 88 yuan fit into the member balance, so this one call completes the payment without a
    // third party.
    await ecOrderApi.payByMember({ orderNo: paid.orderNo, allowCombo: true })
    const unpaid = await create()
    await ecVisitorApi.setDefaultAddress((await ecVisitorApi.addresses())[1]!.addressId)
    expect((await detail(paid.orderNo)).receiverAddress).toContain('宁波市')
    expect((await detail(unpaid.orderNo)).receiverAddress).toContain('台州市')
  })

  it('takes nothing from a member account that was reported lost', async () => {
    const { world } = await callAs('tourist01')
    // The record in the service's world is changed directly, and the following requests see it.
    accountOf(world.tenant(1), 9)!.status = 'LOST'
    const { orderNo } = await create()
    // The preview doesn't refuse. It describes the account as not usable, with nothing to spend.
    expect(await plan(orderNo)).toMatchObject({ memberOpened: false, availableCent: 0 })
    // `allowCombo` keeps the missing balance from being the reason, so the refusal has to name the
    // reported loss.
    await expect(ecOrderApi.payByMember({ orderNo, allowCombo: true })).rejects.toThrow('已挂失')
  })
})

describe('a ticket from the shop', () => {
  // Buys two real-name tickets for today and pays them at once. It hands back the service, so that
  // a test can go on in another role, and the paid order with both of its numbers.
  async function bookTicket(service?: ReturnType<typeof createDemoService>) {
    const currentService = await callAs('tourist01', service)
    const { orderNo } = await create({
      productType: 'TICKET',
      cartItems: [{ productId: ADULT_TICKET, quantity: 2 }],
      bookDate: '2027-03-09',
      visitors: [anna, { ...child, guardian: '李安娜' }],
    })
    const payment = await ecOrderApi.pay({ orderNo, payMethod: 'ALIPAY' })
    await finishPayment(payment, 'paid')
    return { service: currentService, paid: await detail(orderNo) }
  }
  const check = (request: VerifyRequest) => checkApi.verify(request)

  // Each traveller enters separately. The ID card admits Anna, and the code of the order then
  // admits one person, the child, rather than two.
  it('admits its travellers by ID card and by the number on the code page', async () => {
    const { service, paid } = await bookTicket()
    expect(paid).toMatchObject({ payStatus: 1, status: 1 })
    await callAs('gate01', service)
    expect(await check({ method: 'idcard', idNo: '110105199003070025' })).toMatchObject({
      lightColor: 'green',
      qty: 1,
    })
    expect(await check({ method: 'qrcode', qrcode: paid.orderNo })).toMatchObject({
      lightColor: 'green',
      qty: 1,
    })
    // The buyer signs in again because the order is read as its owner. With both travellers inside
    // it counts as used, and a refund is no longer possible.
    await callAs('tourist01', service)
    expect(await detail(paid.orderNo)).toMatchObject({ status: 5, verifyStatus: 1 })
    await expect(ecOrderApi.refund(paid.orderNo, { reason: '' })).rejects.toThrow('不能申请退款')
  })

  // The buyer knows only the number of the shop order, while window and office work with the
  // ticket order. Both searches must lead from the first to the second.
  it('is found at the window and in the office by the number on the code page', async () => {
    const { service, paid } = await bookTicket()
    const expectedOrder = { orderNo: paid.ticketOrderNo, ticketTypeName: '成人票' }
    await callAs('seller01', service)
    expect(await orderApi.query({ orderNo: paid.orderNo, limit: 50 })).toMatchObject([expectedOrder])
    await callAs('manager', service)
    const { rows } = await orderApi.page({ keyword: paid.orderNo, pageNo: 1, pageSize: 10 })
    expect(rows).toMatchObject([expectedOrder])
  })

  // Five tickets at 60 yuan cost 300. The member account gives 230 of it, and 70 remain for the
  // third party.
  it('shows the office how much the member account and the third party have paid', async () => {
    const service = await callAs('tourist01')
    const cartItems = [{ productId: SENIOR_TICKET, quantity: 5 }]
    const { orderNo } = await create({ productType: 'TICKET', cartItems })
    await finishPayment(await ecOrderApi.payByMember({ orderNo, allowCombo: true }), 'paid')
    const { ticketOrderNo = '' } = await detail(orderNo)
    await callAs('manager', service)
    expect((await orderApi.detail(ticketOrderNo)).payments).toMatchObject([
      { payMethodDesc: '微信', amountCent: 7000 },
      { payMethodDesc: '会员卡', amountCent: 23_000 },
    ])
    const day = { from: '2027-03-09', to: '2027-03-09', page: 1, size: 1 }
    // The report has one row for the sale, so both ways of payment are joined in one field.
    const sold = await reportApi.saleDetail({ ...day, keyword: ticketOrderNo })
    expect(sold?.rows).toMatchObject([{ payMethod: '微信、会员卡' }])
  })

  // The buyer never opens the order again after paying. The scan at the gate has to take the
  // confirmation into account by itself.
  it('admits a buyer whose payment was confirmed after the app was closed', async () => {
    const service = await callAs('tourist01')
    const cartItems = [{ productId: SENIOR_TICKET, quantity: 1 }]
    const { orderNo } = await create({ productType: 'TICKET', cartItems })
    await finishPayment(await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' }), 'late')
    vi.setSystemTime(MORNING.getTime() + 7000)
    await callAs('gate01', service)
    expect(await check({ method: 'qrcode', qrcode: orderNo })).toMatchObject({ lightColor: 'green' })
  })

  // Each row gives the case, the product, the visitors and a part of the expected message. The
  // repeated person has another name but the same document number, so the number decides who is
  // the same.
  it.each([
    ['a child without a guardian', ADULT_TICKET, [anna, child], '未满 14 周岁'],
    ['one person twice', ADULT_TICKET, [anna, { ...anna, name: '安娜' }], '同一证件不能重复'],
    ['a real-name type from its product page', ADULT_TICKET, [], '门票预约'],
  ])('refuses %s', async (_name, productId, visitors, sentence) => {
    await callAs('tourist01')
    const request = { productType: 'TICKET' as const, cartItems: [{ productId, quantity: 2 }], visitors }
    await expect(create(request)).rejects.toThrow(sentence)
  })

  // The senior ticket comes first in the cart and could be sold alone. When the real-name ticket
  // after it is refused, the stock of the first must be as before.
  it('is released when another ticket of the same cart is refused', async () => {
    await callAs('tourist01')
    const left = async () => (await ecProductApi.skus(SENIOR_TICKET))[0]!.stock
    const before = await left()
    const cartItems = [SENIOR_TICKET, ADULT_TICKET].map((productId) => ({ productId, quantity: 1 }))
    await expect(create({ productType: 'TICKET', cartItems })).rejects.toThrow('需要实名')
    expect(await left()).toBe(before)
  })

  it('is offered in the shop only while its ticket type is on sale', async () => {
    const service = await callAs('tourist01')
    const types = ticketTypes(service.world.tenant(1))
    // Type 3 is the one sold as `SENIOR_TICKET`. Its id is left out of the copy, so that the added
    // type gets one of its own.
    const { ticketTypeId, ...senior } = types.get(3)
    const created = types.add({ ...senior, name: '研学票' })
    // Returns the names of both places where tickets are offered, the ticket list and the product
    // list, so that each change is checked in the two of them.
    const names = async () => [
      (await ecTicketApi.saleList()).tickets!.map(({ name }) => name),
      (await ecProductApi.onSale({ categoryCode: 'TICKET' })).list!.map(({ productName }) => productName),
    ]
    for (const list of await names()) expect(list).toContain('研学票')
    // Two ways of ending a sale are tried: the new type is switched off, and the senior type is
    // removed altogether.
    types.change(created.ticketTypeId, { status: 0 })
    types.remove(ticketTypeId)
    for (const list of await names()) expect(list.join()).not.toMatch(/研学票|老人/)
  })

  // The senior ticket is for a set time of entry, so at 18:00 it is over for today, while the
  // evening ticket can still be bought.
  it('is not sold for today after the last entry, except for the evening', async () => {
    const service = await callAs('tourist01')
    const offered = (await ecProductApi.onSale({ categoryCode: 'TICKET' })).list!
    // Real-name tickets are missing: a cart can't send the visitors' names.
    expect(offered.map(({ productId }) => productId)).not.toContain(ADULT_TICKET)
    expect(offered.find(({ productId }) => productId === SENIOR_TICKET)!.subtitle).toContain('仅限当天')
    vi.setSystemTime(new Date('2027-03-09T18:00:00'))
    await callAs('tourist01', service)
    const buy = (productId: number, bookDate?: string) =>
      create({ productType: 'TICKET', cartItems: [{ productId, quantity: 1 }], bookDate })
    // A missing date must be treated like today's, or a request without one would get round the
    // limit.
    for (const date of [undefined, '2027-03-09']) {
      await expect(buy(SENIOR_TICKET, date)).rejects.toThrow('今天已停止入园')
    }
    await buy(EVENING_TICKET)
    // The limit concerns only today; the same ticket is sold for the next day.
    await buy(SENIOR_TICKET, '2027-03-10')
  })

  // At 20:30 two types can still be used today, so the list stays on that day even though the
  // others are closed.
  it('is offered for the first day on which entry is still possible', async () => {
    vi.setSystemTime(new Date('2027-03-09T20:30:00'))
    const service = await callAs('tourist01')
    const offered = async () => {
      const { date, tickets } = await ecTicketApi.saleList()
      return [date, tickets!.filter(({ sellable }) => sellable).map(({ name }) => name)]
    }
    expect(await offered()).toEqual(['2027-03-09', ['景区 + 栈道两日联票', '夜游潮音']])
    // Everything without time slots is switched off, which takes away the last two types for
    // today. The list then has to move on to tomorrow, where the slots are open again.
    for (const { ticketTypeId, stockMode } of ticketTypes(service.world.tenant(1)).all()) {
      if (stockMode !== 'SLOT') ticketTypes(service.world.tenant(1)).change(ticketTypeId, { status: 0 })
    }
    expect(await offered()).toEqual(['2027-03-10', expect.arrayContaining(['成人票'])])
  })

  // Both orders are paid ten minutes after they were made, within the time for payment. The
  // difference comes only from the day: the evening ticket has lost its day at midnight, the
  // two-day ticket hasn't.
  it.each([
    [
      'can’t be paid after midnight if it was for the day before',
      EVENING_TICKET,
      { status: 8, payStatus: 0 },
    ],
    [
      'can be paid after midnight if it is valid for another day',
      TWO_DAY_TICKET,
      { status: 1, payStatus: 1 },
    ],
  ])('%s', async (_case, productId, end) => {
    vi.setSystemTime(new Date('2027-03-09T23:55:00'))
    await callAs('tourist01')
    const { orderNo } = await create({ productType: 'TICKET', cartItems: [{ productId, quantity: 1 }] })
    const payment = await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' })
    vi.setSystemTime(new Date('2027-03-10T00:05:00'))
    await finishPayment(payment, 'paid')
    expect(await detail(orderNo)).toMatchObject(end)
  })

  // The exchange moves the ticket to the next day. The code page still shows the shop order's
  // number, which must now lead to the new ticket.
  it('admits with the same code after an exchange at the window, and shows the new ticket', async () => {
    const { service, paid } = await bookTicket()
    await callAs('seller01', service)
    await shiftApi.open()
    await orderApi.exchange({
      orderNo: paid.ticketOrderNo!,
      newTicketTypeId: 1,
      newBookDate: '2027-03-10',
      channel: 'window',
      payMethod: 'cash',
    })
    // The scan takes place on the new day, for which only the exchanged ticket is booked.
    vi.setSystemTime(new Date('2027-03-10T09:00:00'))
    await callAs('gate01', service)
    expect(await check({ method: 'qrcode', qrcode: paid.orderNo })).toMatchObject({ lightColor: 'green' })
    await callAs('tourist01', service)
    expect((await detail(paid.orderNo)).details).toMatchObject([{ productName: '成人票（窗口换票）' }])
  })

  // The whole 60 yuan came from the account and must return to it. A refunded order isn't unpaid,
  // so the preview shows the plain balance.
  it('returns the member money when it is refunded', async () => {
    await callAs('tourist01')
    const { orderNo } = await create({
      productType: 'TICKET',
      cartItems: [{ productId: SENIOR_TICKET, quantity: 1 }],
    })
    await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    await ecOrderApi.refund(orderNo, { reason: '行程有变' })
    expect(await detail(orderNo)).toMatchObject({ status: 7, payStatus: 2 })
    expect((await plan(orderNo)).availableCent).toBe(23_000)
  })

  it('is refunded at the window for the price that was paid, which the shop order shows too', async () => {
    const service = await callAs('tourist01')
    const [coupon] = await ecCouponApi.mine(0)
    // Two tickets at 60 yuan less the coupon's 10 make 110 yuan, or 55 for each.
    const cartItems = [{ productId: SENIOR_TICKET, quantity: 2 }]
    const { orderNo } = await create({ productType: 'TICKET', cartItems, couponId: coupon!.id })
    await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    const { ticketOrderNo } = await detail(orderNo)

    // 55 of 110 yuan is the price of one ticket, so one of the two becomes invalid.
    const authPassword = 'leader01-word'
    await callAs('manager', service)
    await refundApi.apply({ orderNo: ticketOrderNo!, type: 'CUSTOM', amountCent: 5500, authPassword })
    // The balance fell from 230 to 120 yuan at the payment, and the partial refund brings it to
    // 175.
    expect(memberCents(service)).toBe(17_500)
    const { items } = (await refundApi.preview(ticketOrderNo!))!
    expect(items!.map(({ statusDesc }) => statusDesc)).toEqual(['已退款', '可退'])
    expect((await detail(orderNo)).details[0]!.skuName).toContain('已退 1 张，¥55.00')
    // A full refund covers only what is left, so it returns 55 yuan and not the 110 of the order.
    const refund = await refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })
    expect(refund).toMatchObject({ amountYuan: '55.00' })
    await callAs('tourist01', service)
    expect(await detail(orderNo)).toMatchObject({ status: 7, payStatus: 2 })
    expect((await plan(orderNo)).availableCent).toBe(23_000)
  })

  // Three tickets less the coupon cost 170 yuan, which is no whole number of cents for each. The
  // shares must still add up to exactly 17,000.
  it('counts its whole price as used, also if a coupon left a sum that can’t be split evenly', async () => {
    const service = await callAs('tourist01')
    const [coupon] = await ecCouponApi.mine(0)
    const cartItems = [{ productId: SENIOR_TICKET, quantity: 3 }]
    const { orderNo } = await create({ productType: 'TICKET', cartItems, couponId: coupon!.id })
    await finishPayment(await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' }), 'paid')
    const { ticketOrderNo } = await detail(orderNo)
    await callAs('manager', service)
    const today = { from: '2027-03-09', to: '2027-03-09' }
    const checkedCent = async () => Number((await reportApi.report('day', today))?.rows?.[0]?.checkAmountCent)
    // The report may contain other admissions of the day, so only the difference made by this scan
    // is compared.
    const before = await checkedCent()
    await check({ method: 'qrcode', qrcode: orderNo })
    expect((await checkedCent()) - before).toBe(17_000)
    await expect(refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })).rejects.toThrow(
      '已核销的票不可退',
    )
    expect(await orderApi.detail(ticketOrderNo!)).toMatchObject({ statusDesc: '已核销' })
  })

  // The coupon now applies to food only, so its 10 yuan come off the dried fish. The order costs
  // 138 yuan, and the ticket in it keeps its price of 60.
  it('is refunded at full price when the coupon was for other goods of the order', async () => {
    const service = await callAs('tourist01')
    const [coupon] = await ecCouponApi.mine(0)
    couponTemplates(service.world.tenant(1)).change(1, { categoryCode: 'FOOD' })
    const cartItems = [DRIED_FISH, SENIOR_TICKET].map((productId) => ({ productId, quantity: 1 }))
    const { orderNo } = await create({ cartItems, couponId: coupon!.id })
    await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    const { ticketOrderNo } = await detail(orderNo)
    await callAs('manager', service)
    const refund = await refundApi.apply({ orderNo: ticketOrderNo!, type: 'FULL' })
    expect(refund).toMatchObject({ amountYuan: '60.00' })
  })

  // Once the window has exchanged a ticket, its refund belongs there as well; the buyer's request
  // in the shop is refused.
  it('is refunded once, and only at the window, after an exchange there', async () => {
    const service = await callAs('tourist01')
    const cartItems = [{ productId: SENIOR_TICKET, quantity: 2 }]
    const { orderNo } = await create({ productType: 'TICKET', cartItems })
    await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    const { ticketOrderNo } = await detail(orderNo)

    await callAs('seller01', service)
    await shiftApi.open()
    const evening = { newTicketTypeId: 6, payMethod: 'cash' } as const
    const { newOrderNo } = await orderApi.exchange({ orderNo: ticketOrderNo!, ...evening })
    await callAs('tourist01', service)
    await expect(ecOrderApi.refund(orderNo, { reason: '' })).rejects.toThrow('请到售票窗口退')

    await callAs('seller01', service)
    await refundApi.apply({ orderNo: newOrderNo!, type: 'FULL' })
    // 30 yuan at the exchange and 90 now, both in cash.
    expect(await shiftApi.current()).toMatchObject({ cashCent: -12_000 })
    // The account paid 120 of its 230 yuan and gets nothing back, since the whole sum has already
    // been handed out in cash.
    expect(memberCents(service)).toBe(11_000)
  })

  // One code stands for two types. Each scan admits one type with its full quantity, first one
  // senior and then two evening visitors.
  it('admits two ticket types of one order one after the other', async () => {
    const service = await callAs('tourist01')
    const { orderNo } = await create({
      productType: 'TICKET',
      cartItems: [
        { productId: SENIOR_TICKET, quantity: 1 },
        { productId: EVENING_TICKET, quantity: 2 },
      ],
    })
    await finishPayment(await ecOrderApi.pay({ orderNo, payMethod: 'WECHAT' }), 'paid')
    await callAs('gate01', service)
    const scan = () => check({ method: 'qrcode', qrcode: orderNo })
    expect(await scan()).toMatchObject({ lightColor: 'green', qty: 1 })
    // A second scan of the same code within seconds admits no further visitor.
    expect(await scan()).toMatchObject({ lightColor: 'green', qty: 1 })
    // Five seconds are enough for the next scan to count as a new one and reach the second type.
    vi.setSystemTime(Date.now() + 5000)
    expect(await scan()).toMatchObject({ lightColor: 'green', qty: 2 })
  })

  // The row in the list adds the quantity to the time of entry, while the line in the order shows
  // the time alone.
  it('shows its time of entry, and can’t be refunded after its day', async () => {
    const service = await callAs('tourist01')
    const cartItems = [{ productId: SENIOR_TICKET, quantity: 1 }]
    const { orderNo } = await create({ productType: 'TICKET', cartItems })
    await ecOrderApi.payByMember({ orderNo, allowCombo: true })
    const variant = '2027-03-09 08:00-12:00 入园'
    const row = async () =>
      pageRows(await ecMyOrderApi.list({ page: 1, size: 50 })).find((one) => one.orderNo === orderNo)
    expect(await row()).toMatchObject({ statusText: '待使用', subtitle: `${variant} × 1` })
    expect((await detail(orderNo)).details).toMatchObject([{ skuName: variant }])
    vi.setSystemTime(new Date('2027-03-10T09:00:00'))
    await callAs('tourist01', service)
    // The day is over, so the unused ticket can't be returned. Nobody has to mark it as expired;
    // the next reading shows that.
    await expect(ecOrderApi.refund(orderNo, { reason: '' })).rejects.toThrow('游玩日期已过')
    expect(await detail(orderNo)).toMatchObject({ status: 4 })
    expect(await row()).toMatchObject({ statusText: '已过期' })
  })
})
