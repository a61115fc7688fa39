/*
 * Tests ticket sales and what follows them, from simulated visitors to payment, entry, refund,
 * exchange and member cards. Most tests go through the client's API modules, as a counter, kiosk
 * or gate would, and reach into the service's own data just to prepare a case or to see what views
 * hide. `callAs` signs a user in and returns the service; passing that service on changes the user
 * but keeps orders, shifts and stock. The clock stands still unless a test moves it, so each
 * expiry, slot and repeated scan is set off on purpose.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { createDemoService } from '#demo/index'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { slotQuota, setQuota } from '#demo/stock/quotas'
import { stopModules, tenantOf } from '#demo/tenants/tenantBook'
import { cardApi } from '@/core/api/cards'
import { checkApi } from '@/core/api/checks'
import { deviceApi } from '@/core/api/devices'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'
import { shiftApi } from '@/core/api/shifts'
import { stockApi } from '@/core/api/stock'
import { ticketTypeApi } from '@/core/api/tickets'
import type { OrderCert, TicketOrderCreateRequest } from '@/core/records/orders'
import { orderBook } from './orderBook'
import { users } from '../accounts/users'
import { ticketTypes } from '../tickets/ticketTypes'

/**
 * Has to fall on `TODAY` and within the first slot, since sales without a slot are expected to get
 * `A-08:00-12:00`.
 */
const MORNING = new Date('2027-03-09T09:00:00')
const TODAY = '2027-03-09'

/**
 * The ID number has to be valid, because its last digit is a check digit. The weighted sum of the
 * first 17 digits is 172, which leaves 7 when divided by 11, and 7 stands for the digit 5.
 */
const anna: OrderCert = {
  name: '李安娜',
  idNo: '110105199003070025',
  phone: '13800000001',
  certType: 'idcard',
}
/**
 * Ids of seeded ticket types. The amounts in the tests rest on their prices: 12,000 cents for
 * `ADULT`, 6000 for `SENIOR` and 39,900 for `FAMILY_CARD`.
 */
const ADULT = 1
const SENIOR = 3
const TWO_DAYS = 5
const FAMILY_CARD = 7

/**
 * By default two `SENIOR` tickets without holders, 12,000 cents together. This type can be sold
 * without names, so a test has to give just the fields it is about.
 */
const order = (fields: Partial<TicketOrderCreateRequest> = {}): TicketOrderCreateRequest => ({
  ticketTypeId: SENIOR,
  qty: 2,
  certs: [],
  channel: 'window',
  bookDate: TODAY,
  ...fields,
})

/**
 * Tickets of an unpaid order count as `reserved`, and the payment moves them to `sold`.
 */
const quota = () =>
  stockApi.quota({ scenicId: 1, ticketTypeId: SENIOR, date: TODAY }) as Promise<{
    sold: number
    reserved: number
  }>
const shift = () =>
  shiftApi.current() as Promise<{ cashCent: number; saleQty: number; refundAmountYuan: string }>
const check = (qrcode: string) =>
  checkApi.verify({ method: 'qrcode', qrcode }) as Promise<{ lightColor: string }>

beforeEach(() => {
  // Fakes `Date` alone, so timers and promises in the API calls keep running. Vitest calls the
  // returned function after each test, which gives the next one the real clock back.
  vi.useFakeTimers({ toFake: ['Date'], now: MORNING })
  return () => {
    vi.useRealTimers()
  }
})

it('simulates only sales that are possible for a visitor at that time', () => {
  const { world } = createDemoService({ password: passwordOf, hoursAhead: 24 })
  const scope = world.tenant(DEMO_TENANT_ID)
  // This is the book's own array, which grows as simulated sales fall due. `soldUntil` relies on
  // that: it notes the length, moves the clock and returns what was added.
  const { orders } = orderBook(scope)
  const adult = ticketTypes(scope).get(ADULT)
  const afternoon = () => slotQuota(scope, adult, TODAY, 'B-12:00-15:00')
  const { sold } = afternoon()
  // Leaves room for just five more tickets in the afternoon slot, so that the simulated demand can
  // run into the limit.
  setQuota(scope, ADULT, TODAY, 'B-12:00-15:00', sold + 5)
  ticketTypes(scope).change(SENIOR, { status: 0 })
  const soldUntil = (time: string) => {
    const before = orders.length
    vi.setSystemTime(new Date(`${TODAY}T${time}`))
    world.runDue()
    return orders.slice(before)
  }

  const fresh = soldUntil('15:00')
  expect(fresh.length).toBeGreaterThan(10)
  // `simulatedChannel` moves counter sales to the kiosk, and status 0 took `SENIOR` off sale, so
  // neither may appear among the new orders.
  expect(fresh.filter((one) => one.channel === 'window' || one.ticketTypeId === SENIOR)).toEqual([])
  expect(afternoon().sold).toBeGreaterThan(sold)
  // The slot did sell more, yet the simulation may not push it below zero.
  expect(afternoon().left).toBeGreaterThanOrEqual(0)
  // With all modules of the tenant stopped, the next hour and a half has to pass without any sale.
  stopModules(scope, tenantOf(scope, DEMO_TENANT_ID)!, { scope: 'ALL', modules: [], reason: '' })
  expect(soldUntil('16:30')).toEqual([])
})

it('simulates no new sales of agencies and distributors during the day', () => {
  vi.setSystemTime(new Date('2027-02-02T08:00'))
  const { world } = createDemoService({ password: passwordOf, hoursAhead: 24 })
  const { orders } = orderBook(world.tenant(DEMO_TENANT_ID))
  const before = orders.length
  // Group orders are created at midnight, and simulated sales of distributors are turned into
  // `self`. So the hours from 8:00 to 20:00 can't add an order with the channel `dist`.
  vi.setSystemTime(new Date('2027-02-02T20:00'))
  world.runDue()
  expect(orders.slice(before).filter(({ channel }) => channel === 'dist')).toEqual([])
})

describe('selling', () => {
  it('requires an open shift', async () => {
    await callAs('seller01')
    await expect(orderApi.create(order())).rejects.toMatchObject({ msg: '当前未开班，请先开班再售票' })
  })

  it('creates and charges an order only once when the requests are repeated', async () => {
    await callAs('seller01')
    await shiftApi.open({ cashCent: 10_000 })
    const before = await quota()
    const first = await orderApi.create(order(), 'key-1')
    // The same key returns the first order, so `reserved` rises by 2 and not by 4.
    const again = await orderApi.create(order(), 'key-1')
    expect(again.orderNo).toBe(first.orderNo)
    expect((await quota()).reserved).toBe(before.reserved + 2)

    const payment = { orderNo: first.orderNo, payMethod: 'cash', receivedCent: 20_000 }
    await orderApi.pay(payment)
    // The payment carries no key, so the service has to notice by itself that the order is already
    // paid.
    await orderApi.pay(payment)
    // The drawer holds the opening 10,000 plus two tickets at 6000. The 20,000 that were handed
    // over don't count, because 8000 of them are change.
    expect(await shift()).toMatchObject({ cashCent: 10_000 + 12_000, saleQty: 2 })
    expect(await quota()).toMatchObject({ sold: before.sold + 2, reserved: before.reserved })
  })

  it('sells no tickets for slots of today that have ended, and leaves them out of the stock', async () => {
    const service = await callAs('seller01')
    await shiftApi.open()
    const goOnAt = async (time: string) => {
      vi.setSystemTime(new Date(`${TODAY}T${time}`))
      // Signs in again at the new time but on the same service, so the open shift and the tickets
      // sold so far carry over.
      await callAs('seller01', service)
    }
    const left = async () =>
      (await ticketTypeApi.onSale({ scenicId: 1, date: TODAY })).find((one) => one.ticketTypeId === SENIOR)!
        .stockLeft!
    const slotOf = async (fields = {}) => {
      const { orderNo } = await orderApi.create(order(fields))
      return (await orderApi.pay({ orderNo, payMethod: 'wx' })).slot
    }
    const inTheMorning = await left()
    expect(await slotOf()).toBe('A-08:00-12:00')

    await goOnAt('12:00')
    // The sale above took only two tickets. The rest of the drop is the morning slot, which has
    // ended and no longer counts as stock.
    expect(await left()).toBeLessThan(inTheMorning - 300)
    expect(await slotOf()).toBe('B-12:00-15:00')
    // For another day the clock doesn't matter, so the first slot is chosen again.
    expect(await slotOf({ bookDate: '2027-03-10' })).toBe('A-08:00-12:00')
    await expect(orderApi.create(order({ slot: 'A-08:00-12:00' }))).rejects.toThrow('已结束')

    await goOnAt('18:30')
    // All slots are over by now, and a sale without a slot gets the last one instead of being
    // refused.
    expect(await slotOf()).toBe('C-15:00-18:00')
  })

  it('refuses a member card payment without a card number, and lets the customer buy at a kiosk instead', async () => {
    const service = await callAs('seller01')
    await shiftApi.open()
    // The same person holds all three tickets, which is as many as one ID number may buy.
    const three = order({ ticketTypeId: ADULT, qty: 3, certs: [anna, anna, anna] })
    const { orderNo } = await orderApi.create(three)
    await expect(orderApi.pay({ orderNo, payMethod: 'card' })).rejects.toThrow('未扣款')

    await callAs('kiosk01', service)
    // The seller's unpaid order takes nothing from the limit, otherwise the customer couldn't turn
    // to the kiosk.
    expect(await orderApi.idHold(anna.idNo)).toMatchObject({ remain: 3 })
    const again = await orderApi.create({ ...three, channel: 'self_kiosk' })
    await orderApi.pay({ orderNo: again.orderNo, payMethod: 'wx' })
    await callAs('seller01', service)
    // The kiosk sale has used up the limit of three. Paying the first order as well would bring
    // the same person to six, so it has been cancelled.
    await expect(orderApi.pay({ orderNo, payMethod: 'wx' })).rejects.toThrow('已自动取消')
    await expect(orderApi.create(three)).rejects.toThrow('已达上限')
  })

  it('refuses less cash than the tickets cost', async () => {
    await callAs('seller01')
    await shiftApi.open()
    const { orderNo } = await orderApi.create(order())
    const pay = (receivedCent: number) => orderApi.pay({ orderNo, payMethod: 'cash', receivedCent })
    // One cent too little is refused and leaves the order unpaid but open, so the exact amount is
    // accepted right after it.
    await expect(pay(11_999)).rejects.toThrow('实收现金不足')
    expect(await pay(12_000)).toMatchObject({ amountCent: 12_000 })
  })

  it('accepts empty holders for tickets that need none', async () => {
    await callAs('seller01')
    await shiftApi.open()
    // A form may send blank holders. They have to count as no holders at all, or their empty ID
    // numbers would be refused as incorrect.
    const emptyHolder = { name: '', idNo: '', certType: 'idcard' }
    expect(await orderApi.create(order({ certs: [emptyHolder, emptyHolder] }))).toMatchObject({
      totalAmountCent: 12_000,
    })
  })

  it('lets a kiosk sell only in its own channel, without names, and find orders only by ID or phone number', async () => {
    const service = await callAs('kiosk01')
    const holder = { ...anna, name: '' }
    const sale = order({ ticketTypeId: ADULT, qty: 1, certs: [holder], channel: 'self_kiosk' })
    const { orderNo } = await orderApi.create(sale)
    await orderApi.pay({ orderNo, payMethod: 'wx' })
    expect(await orderApi.query({ idNo: anna.idNo, limit: 50 })).toMatchObject([{ orderNo, payStatus: 1 }])
    const { name } = await deviceApi.readIdCard({ idNo: anna.idNo })
    // The kiosk sent no name, so the service has to fill in the one that the card reader gives for
    // this ID number. The test reads the stored order, because the API would mask the name.
    expect(orderBook(service.world.tenant(1)).find(orderNo)!.buyerName).toBe(name)
    await expect(orderApi.create({ ...sale, channel: 'window' })).rejects.toThrow('自助机渠道')
    await expect(orderApi.create({ ...sale, ticketTypeId: FAMILY_CARD })).rejects.toThrow('不在该渠道销售')
    await expect(orderApi.query({ name: '李', limit: 50 })).rejects.toThrow('请用证件号')
  })

  it('exchanges a ticket at the window that was bought at a kiosk with only an ID number', async () => {
    const service = await callAs('kiosk01')
    const certs = [{ ...anna, name: '' }]
    // The holder has no name here, and the exchange below has to manage with what the first sale
    // stored.
    const { orderNo } = await orderApi.create(
      order({ ticketTypeId: ADULT, qty: 1, certs, channel: 'self_kiosk' }),
    )
    await orderApi.pay({ orderNo, payMethod: 'wx' })
    await callAs('seller01', service)
    await shiftApi.open()
    const exchange = { orderNo, newTicketTypeId: SENIOR, payMethod: 'cash' as const }
    // The old ticket cost 12,000 cents and the new one costs 6000, so the guest gets 60.00 back.
    expect(await orderApi.exchange(exchange)).toMatchObject({
      diffDirection: 'REFUND_TO_GUEST',
      diffYuan: '60.00',
    })
  })

  it('cancels an order that is not paid in time and releases its tickets', async () => {
    await callAs('seller01')
    await shiftApi.open()
    const before = await quota()
    const { orderNo } = await orderApi.create(order())
    // Sixteen minutes are longer than an order may stay unpaid. No request cancels it; a search
    // after that time already has to show it as cancelled.
    vi.setSystemTime(MORNING.getTime() + 16 * 60_000)
    expect(await orderApi.query({ orderNo, limit: 1 })).toMatchObject([{ statusDesc: '已取消' }])
    expect((await quota()).reserved).toBe(before.reserved)
    await expect(orderApi.pay({ orderNo, payMethod: 'wx' })).rejects.toMatchObject({
      msg: '订单超时未支付，已自动取消，请重新下单',
    })
  })

  // Each row gives the end of the test's name, the fields that differ from the default order, and
  // a part of the expected refusal. `SENIOR` rows show that rules for ID numbers also hold where
  // holders are optional.
  it.each<[string, Partial<TicketOrderCreateRequest>, RegExp]>([
    ['without holders for a real-name type', { ticketTypeId: ADULT }, /需要实名/],
    [
      'beyond the limit for one ID number',
      { ticketTypeId: ADULT, qty: 4, certs: [anna, anna, anna, anna] },
      /最多可购 3 张/,
    ],
    [
      'with a mistyped ID number',
      { ticketTypeId: ADULT, qty: 1, certs: [{ ...anna, idNo: '110105199003070021' }] },
      /不正确/,
    ],
    [
      'beyond the limit for one ID number, where holders are optional',
      { qty: 4, certs: [anna, anna, anna, anna] },
      /最多可购 3 张/,
    ],
    ['for yesterday', { bookDate: '2027-03-08' }, /已过/],
    ['for a day that does not exist', { bookDate: '2027-03-32' }, /日期不正确/],
    [
      'beyond the stock that is left',
      { qty: 200, slot: 'A-08:00-12:00', bookDate: '2027-03-20' },
      /余票不足/,
    ],
    ['of a type that is off sale', { ticketTypeId: 9 }, /不在该渠道销售/],
  ])('refuses tickets %s', async (_name, fields, sentence) => {
    await callAs('seller01')
    await shiftApi.open()
    // Prepares the stock case. These two orders reserve 350 places in the slot, after which
    // another 200 no longer fit. Other rows need no earlier orders.
    if (fields.qty === 200) await orderApi.create(order({ ...fields, qty: 200 }))
    if (fields.qty === 200) await orderApi.create(order({ ...fields, qty: 150 }))
    await expect(orderApi.create(order(fields))).rejects.toThrow(sentence)
  })
})

it('refuses to open a second shift for the same seller', async () => {
  await callAs('seller01')
  await shiftApi.open()
  await expect(shiftApi.open()).rejects.toMatchObject({ code: 3208 })
})

describe('after the sale', () => {
  // Signs in a seller, opens a shift without cash and sells for cash. The default order leaves
  // 12,000 cents in the drawer, since the rest of the 50,000 is change. The shift stays open and
  // the seller signed in, which later steps build on.
  async function sold(fields: Partial<TicketOrderCreateRequest> = {}) {
    const service = await callAs('seller01')
    await shiftApi.open()
    const { orderNo } = await orderApi.create(order(fields))
    const { qrcode } = await orderApi.pay({ orderNo, payMethod: 'cash', receivedCent: 50_000 })
    return { service, orderNo, qrcode }
  }

  it('counts only the visitors of the last entry when an order’s code is scanned again', async () => {
    const { orderNo, qrcode } = await sold()
    // The first ticket's number is `TK` and the order number without a suffix, so this scan admits
    // one of the two visitors.
    expect(await check(`TK${orderNo}`)).toMatchObject({ lightColor: 'green', qty: 1 })
    // The order's code then admits the one who is left. A second later the same scan is repeated
    // and has to give the same answer, not count both visitors.
    for (const ms of [1000, 2000]) {
      vi.setSystemTime(MORNING.getTime() + ms)
      expect(await check(qrcode)).toMatchObject({ lightColor: 'green', qty: 1, remain: 0 })
    }
  })

  it('admits the visitors of an order only once', async () => {
    const { qrcode } = await sold()
    expect(await check(qrcode)).toMatchObject({ lightColor: 'green', qty: 2, remain: 0 })
    // A second scan after one second is taken as a repetition of the first and stays green. Ten
    // seconds later it is a new attempt with used tickets and turns yellow.
    vi.setSystemTime(MORNING.getTime() + 1000)
    expect(await check(qrcode)).toMatchObject({ lightColor: 'green' })
    vi.setSystemTime(MORNING.getTime() + 10_000)
    expect(await check(qrcode)).toMatchObject({ lightColor: 'yellow' })
    // One changed character makes the code unreadable, which gives red and not the yellow of a
    // used ticket.
    expect(await check(qrcode.replace(/.$/, '!'))).toMatchObject({ lightColor: 'red' })
  })

  it('admits visitors only at the entrances of the ticket type, also by ID card', async () => {
    const { service } = await sold({ ticketTypeId: ADULT, qty: 1, certs: [anna] })
    // The gates change after the sale and still apply, so entry goes by the type as it is now. The
    // validity in days behaves differently, as the ID card tests below show.
    ticketTypes(service.world.tenant(1)).change(ADULT, { gateIds: '[2]' })
    const devices = (await deviceApi.list())!
    const readAt = (location: string) => {
      const { deviceId } = devices.find((device) => device.location === location)!
      // A scanner may send an ID number in the field for codes, and the service has to recognise
      // it.
      return checkApi.verify({ method: 'qrcode', qrcode: anna.idNo, deviceId })
    }
    expect(await readAt('东大门 1 号通道')).toMatchObject({
      lightColor: 'red',
      msg: '该票不能从此处入园，请前往码头入口',
    })
    expect(await readAt('码头入口')).toMatchObject({ lightColor: 'green', qty: 1 })
  })

  // Each row lists the tickets that are bought today and how many days later the visitor comes.
  // With 4 days, a ticket bought on the 9th is used on the 13th, its fifth day.
  it.each<[string, Array<Partial<TicketOrderCreateRequest>>, daysLater: number]>([
    [
      'on the fifth day of a 7-day ticket, although its type has become a 1-day ticket since',
      [{ ticketTypeId: SENIOR }],
      4,
    ],
    [
      'on the second day of a ticket, although another ticket has ended',
      [{ ticketTypeId: ADULT }, { ticketTypeId: TWO_DAYS }],
      1,
    ],
    [
      'with a ticket, although there is also a member card',
      [{ ticketTypeId: ADULT }, { ticketTypeId: FAMILY_CARD }],
      0,
    ],
  ])('admits a visitor by ID card %s', async (_, bought, daysLater) => {
    const service = await callAs('seller01')
    const types = ticketTypes(service.world.tenant(1))
    types.change(SENIOR, { validityType: 'DAYS', validityDays: 7 })
    await shiftApi.open()
    for (const fields of bought) {
      const { orderNo } = await orderApi.create(order({ ...fields, qty: 1, certs: [anna] }))
      await orderApi.pay({ orderNo, payMethod: 'wx' })
    }
    // Changes the types after the sale. Entry on a later day then works only if the sold tickets
    // kept the validity they were bought with.
    for (const id of [SENIOR, TWO_DAYS]) types.change(id, { validityType: 'SINGLE' })
    vi.setSystemTime(MORNING.getTime() + daysLater * 86_400_000)
    await callAs('gate01', service)
    const read = () => checkApi.verify({ method: 'idcard', idNo: anna.idNo })
    expect(await read()).toMatchObject({ lightColor: 'green' })
    // After a minute it is no longer a repeated scan. The ticket has had its entry for this day,
    // so the answer is yellow even if it is valid for more days.
    vi.setSystemTime(Date.now() + 60_000)
    expect(await read()).toMatchObject({ lightColor: 'yellow' })
  })

  it('uses one ticket for each scan of an ID card, and only tickets for that gate', async () => {
    const service = await callAs('seller01')
    // Ties `SENIOR` to the pier, so that the gate has two usable tickets and the third is left for
    // the pier.
    ticketTypes(service.world.tenant(1)).change(SENIOR, { gateIds: '[2]' })
    await shiftApi.open()
    for (const ticketTypeId of [ADULT, TWO_DAYS, SENIOR]) {
      const { orderNo } = await orderApi.create(order({ ticketTypeId, qty: 1, certs: [anna] }))
      await orderApi.pay({ orderNo, payMethod: 'wx' })
    }
    await callAs('gate01', service)
    const devices = (await deviceApi.list())!
    const readAt = async (location: string, msLater: number) => {
      // Counts from the current fake time, so the delays of successive reads add up.
      vi.setSystemTime(Date.now() + msLater)
      const { deviceId } = devices.find((device) => device.location === location)!
      const reply = await checkApi.verify({ method: 'idcard', idNo: anna.idNo, deviceId })
      return `${reply!.lightColor} ${reply!.ticketTypeDesc}`
    }
    const gate = '东大门 1 号通道'
    const pier = '码头入口'
    const first = await readAt(gate, 0)
    expect(first).toMatch('green')
    // Half a second later the card is still the same scan, so the reply names the same ticket and
    // uses no other.
    expect(await readAt(gate, 500)).toBe(first)
    const second = await readAt(gate, 60_000)
    // Which of the two tickets goes first isn't fixed, so the replies are sorted before they are
    // compared.
    expect([first, second].sort()).toEqual(['green 成人票', 'green 景区 + 栈道两日联票'])
    expect(await readAt(pier, 60_000)).toBe('green 老人 / 学生优待票')
  })

  it('refuses entry before the payment and before the booked day, and never refunds a used ticket', async () => {
    const { orderNo, qrcode } = await sold()
    // Scanning the order's code uses both tickets, which leaves nothing that may be refunded.
    await check(qrcode)
    await expect(refundApi.apply({ orderNo, type: 'FULL' })).rejects.toThrow('已核销的票不可退')

    const later = await orderApi.create(order({ bookDate: '2027-03-10' }))
    // The code exists from the creation of the order, so the gate has to check the payment itself.
    expect(await check(later.qrcode)).toMatchObject({ lightColor: 'red', msg: '订单未支付，请先完成支付' })
    await orderApi.pay({ orderNo: later.orderNo, payMethod: 'wx' })
    expect(await check(later.qrcode)).toMatchObject({
      lightColor: 'red',
      msg: expect.stringContaining('未到游玩日期'),
    })
  })

  it('issues a member card for a card product, which admits only after its activation', async () => {
    // Needed for the signed-in seller and the open shift. The order itself plays no part.
    await sold()
    const { orderNo } = await orderApi.create(order({ ticketTypeId: FAMILY_CARD, qty: 1, certs: [anna] }))
    const { items } = await orderApi.pay({ orderNo, payMethod: 'wx' })
    // For a card product, the ticket number in the reply to the payment is the number of the card.
    const cardNo = items[0]!.ticketNo
    const checkCard = () => checkApi.verify({ method: 'card', cardNo })
    expect(await checkCard()).toMatchObject({ lightColor: 'red', msg: expect.stringContaining('未激活') })
    await cardApi.activate({ cardNo, activateMode: 'GATE' })
    expect(await checkCard()).toMatchObject({ lightColor: 'green' })
  })

  it('counts an entry with a member card only on the card, although its holder also has a ticket', async () => {
    const { orderNo } = await sold({ ticketTypeId: ADULT, qty: 1, certs: [anna] })
    const card = await orderApi.create(order({ ticketTypeId: FAMILY_CARD, qty: 1, certs: [anna] }))
    const { items } = await orderApi.pay({ orderNo: card.orderNo, payMethod: 'wx' })
    const cardNo = items[0]!.ticketNo
    await cardApi.activate({ cardNo, activateMode: 'GATE' })
    // Sends the card and the holder's ID number together. The card decides, so the ticket of the
    // same person stays unused.
    const entry = await checkApi.verify({ method: 'card', cardNo, idNo: anna.idNo })
    expect(entry).toMatchObject({ lightColor: 'green', ticketTypeDesc: '家庭卡' })
    expect((await orderApi.detail(orderNo)).checkCount).toBe(0)
  })

  it('requires a holder for a member card, even if its type is set to need none', async () => {
    const service = await callAs('seller01')
    await shiftApi.open()
    // The card belongs to a person, so the service asks for a holder whatever this setting says.
    ticketTypes(service.world.tenant(1)).change(FAMILY_CARD, { needRealname: 0 })
    await expect(orderApi.create(order({ ticketTypeId: FAMILY_CARD, qty: 1 }))).rejects.toThrow('需要实名')
  })

  it('refunds a member card with its order, but not after its activation', async () => {
    await sold()
    const buy = async () => {
      const { orderNo } = await orderApi.create(order({ ticketTypeId: FAMILY_CARD, qty: 1, certs: [anna] }))
      const { items } = await orderApi.pay({ orderNo, payMethod: 'wx' })
      return { orderNo, cardNo: items[0]!.ticketNo }
    }
    const returned = await buy()
    await refundApi.apply({ orderNo: returned.orderNo, type: 'FULL' })
    // The refund of the order has to reach the card too, or it could still be activated after the
    // money was returned.
    await expect(cardApi.activate({ cardNo: returned.cardNo, activateMode: 'GATE' })).rejects.toThrow()

    const kept = await buy()
    await cardApi.activate({ cardNo: kept.cardNo, activateMode: 'GATE' })
    // Activation counts as use, so the order has nothing left to refund although no gate was
    // passed.
    await expect(refundApi.apply({ orderNo: kept.orderNo, type: 'FULL' })).rejects.toThrow('没有可退金额')
  })

  it('records the refund of a single member card in the order that sold it', async () => {
    const service = await callAs('seller01')
    await shiftApi.open()
    const holders = [anna, { ...anna, name: '陈建国', idNo: '110105198504120014' }]
    const { orderNo } = await orderApi.create(order({ ticketTypeId: FAMILY_CARD, certs: holders }))
    const [kept, returned] = (await orderApi.pay({ orderNo, payMethod: 'wx' })).items!
    await callAs('manager', service)
    await cardApi.refund({ cardNo: returned!.ticketNo, reason: '买多了' })

    // One of two cards went back, so the order is partly refunded with 39,900 cents and the other
    // ticket keeps its state.
    expect(await orderApi.detail(orderNo)).toMatchObject({
      statusDesc: '部分退',
      refundAmountCent: 39_900,
      items: [{ statusDesc: '未使用' }, { ticketNo: returned!.ticketNo, statusDesc: '已退款' }],
    })
    expect((await refundApi.list({ orderNo, pageNo: 1, pageSize: 10 })).rows).toMatchObject([
      { amountCent: 39_900, reason: '买多了' },
    ])
    await cardApi.activate({ cardNo: kept!.ticketNo, activateMode: 'GATE' })
    // One card is refunded and the other is now active, so neither adds to what the order could
    // give back.
    await expect(refundApi.apply({ orderNo, type: 'FULL' })).rejects.toThrow('没有可退金额')
  })

  it('deducts a refund from the cash of the shift, and refuses a second refund', async () => {
    const { orderNo, qrcode } = await sold()
    await refundApi.apply({ orderNo, type: 'FULL', reason: '' })
    // The shift opened with nothing, took 12,000 cents and paid out 12,000, so the drawer is back
    // at 0.
    expect(await shift()).toMatchObject({ cashCent: 0, refundAmountYuan: '120.00' })
    expect(await check(qrcode)).toMatchObject({ lightColor: 'red' })
    await expect(refundApi.apply({ orderNo, type: 'FULL' })).rejects.toThrow('该订单没有可退金额')
  })

  it('refunds a custom amount only with the password of a user who may authorise it', async () => {
    const { service, orderNo } = await sold()
    const request = { orderNo, type: 'CUSTOM' as const, amountCent: 6000 }
    // Sends the user's correct password, so a refusal is about the user and not about a typing
    // error.
    const refuses = async (username: string) => {
      const authPassword = passwordOf(username)
      await expect(refundApi.apply({ ...request, authPassword })).rejects.toThrow('授权口令不正确')
    }
    await refuses('seller01')
    const [leader] = users(service.world.platform).where(({ username }) => username === 'leader01')
    // A disabled account may not authorise anything, even with the right password. The status is
    // restored afterwards, because the refunds below need this user.
    leader!.status = 0
    await refuses('leader01')
    leader!.status = 1
    await expect(
      refundApi.apply({ ...request, amountCent: 99_999, authPassword: 'leader01-word' }),
    ).rejects.toThrow('超过可退金额')
    await refundApi.apply({ ...request, authPassword: 'leader01-word' })
    expect(await orderApi.detail(orderNo)).toMatchObject({ statusDesc: '部分退', refundAmountCent: 6000 })
  })

  it('voids a ticket when several partial refunds add up to its price', async () => {
    const { orderNo, qrcode } = await sold()
    const bit = { orderNo, type: 'CUSTOM' as const, amountCent: 3900, authPassword: 'leader01-word' }
    // Three refunds of 3900 make 11,700 cents. That covers one ticket at 6000 but not two at
    // 12,000, so one visitor can still enter.
    for (let i = 0; i < 3; i++) await refundApi.apply(bit)
    expect(await check(qrcode)).toMatchObject({ lightColor: 'green', qty: 1 })
  })

  it('refuses a cash refund without an open shift', async () => {
    const { orderNo } = await sold()
    // Hands over the 12,000 cents of the sale. After that there is no drawer from which the refund
    // could be paid.
    await shiftApi.close({ handoverCent: 12_000 })
    await expect(refundApi.apply({ orderNo, type: 'FULL' })).rejects.toThrow('请先开班再退现金')
  })

  it('exchanges tickets for another type and links the two orders', async () => {
    const { orderNo } = await sold()
    const result = await orderApi.exchange({
      orderNo,
      newTicketTypeId: 6,
      newBookDate: '2027-03-10',
      payMethod: 'cash',
    })
    // Two tickets at 6000 become two at 4500, so 3000 cents go back to the guest. That leaves 9000
    // of the 12,000 in the drawer.
    expect(result).toMatchObject({ oldOrderNo: orderNo, diffDirection: 'REFUND_TO_GUEST', diffYuan: '30.00' })
    expect(await orderApi.detail(orderNo)).toMatchObject({ exchanged: true, statusDesc: '已退款' })
    expect(await shift()).toMatchObject({ cashCent: 9000 })
  })

  const NIGHT = 6
  // Each row gives the new type, the payment method for the difference and the cash expected in a
  // shift that began with 0. The second row is the unusual one: the difference of 1500 is paid out
  // in cash although the method is `wx`, which takes the drawer below zero.
  it.each([
    ['no cash for an even exchange', SENIOR, 'cash', 0],
    ['the refunded cash', NIGHT, 'wx', -1500],
    ['the collected cash', ADULT, 'cash', 6000],
    ['no cash for a difference paid by phone', ADULT, 'wx', 0],
  ] as const)(
    'exchanges a ticket that was paid by phone, and books %s',
    async (_, type, payMethod, cashCent) => {
      await callAs('seller01')
      await shiftApi.open()
      const { orderNo } = await orderApi.create(order({ qty: 1, certs: [anna] }))
      await orderApi.pay({ orderNo, payMethod: 'alipay' })
      // The 10,000 cents cover the largest difference, 6000. They show that the drawer books the
      // difference and not the cash handed over.
      await orderApi.exchange({ orderNo, newTicketTypeId: type, payMethod, receivedCent: 10_000 })
      expect(await shift()).toMatchObject({ cashCent })
    },
  )

  it('keeps the old tickets valid when an exchange fails', async () => {
    const { service, orderNo, qrcode } = await sold()
    const orders = async () => (await orderApi.page({ pageNo: 1, pageSize: 1 })).total
    await expect(orderApi.exchange({ orderNo, newTicketTypeId: 9, payMethod: 'cash' })).rejects.toThrow()
    await callAs('manager', service)
    const before = await orders()
    await callAs('seller01', service)
    // Two tickets go from 6000 to 12,000 each, so 12,000 cents are due and 100 can't be enough.
    const tooLittle = { orderNo, newTicketTypeId: ADULT, payMethod: 'cash' as const, receivedCent: 100 }
    await expect(orderApi.exchange(tooLittle)).rejects.toThrow('实收现金不足')
    expect(await check(qrcode)).toMatchObject({ lightColor: 'green' })
    await callAs('manager', service)
    // The failed exchange may not leave its new order behind, just as the green light above shows
    // that the old tickets were not given back.
    expect(await orders()).toBe(before)
  })

  it('never stores the seller as the buyer, and keeps the buyer when tickets are exchanged', async () => {
    const { orderNo } = await sold()
    // A sale without holders has no buyer, and the field has to stay empty instead of taking the
    // name of the signed-in user.
    expect((await orderApi.detail(orderNo)).buyerName).toBe('')
    const annasOrder = await orderApi.create(order({ qty: 1, certs: [anna] }))
    await orderApi.pay({ orderNo: annasOrder.orderNo, payMethod: 'wx' })
    const { newOrderNo } = await orderApi.exchange({
      orderNo: annasOrder.orderNo,
      newTicketTypeId: ADULT,
      payMethod: 'wx',
    })
    // The exchange request names no person, so the buyer can only come from the old order. The
    // reply shows the name and the phone number masked.
    expect(await orderApi.detail(newOrderNo!)).toMatchObject({ buyerName: '李**', buyerPhone: '138****0001' })
  })
})
