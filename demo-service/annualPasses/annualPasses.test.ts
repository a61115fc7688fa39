/*
 * Runs annual passes through their whole life against the demo service: ordering, payment,
 * issuing, entry, family members, refunds, freezing and expiry. Each test starts with a new
 * service on the same faked morning, signed in as `tourist01`. Issuing and refunds progress with
 * the clock, so tests move the time and then read the pass again. The helpers share the current
 * service and sign-in, and those that act as someone else must sign the visitor in again before
 * the next visitor call.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { callAs } from '#testing'
import { authApi } from '@/core/api/accounts'
import { annualPassApi as api } from '@/core/api/annualPasses'
import { checkApi } from '@/core/api/checks'
import { http } from '@/core/http'
import type { AnnualPassOrder, PassFamilyWrite } from '@/core/records/annualPasses'
import type { VerifyRequest } from '@/core/records/checks'
import type { createDemoService } from '../index'
import { compareRevenue } from '../ec/tickets/revenue'
import { createOrder, payOrder } from '../orders/ticketSales'
import { daysFrom, totalSales } from '../reports/salesSums'
import { annualPasses } from './passBook'

const MORNING = new Date('2027-03-09T09:00:00')
const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
const MEMBER = 9
const HOLDER = '330203199405120025'
const CHILD = '110105201901010040'
const TWELVE_ENTRIES = 1002

let service: ReturnType<typeof createDemoService>
/**
 * Isn't reset between tests. Each order needs its own number, because a repeated number returns
 * the earlier pass instead of creating one.
 */
let orders = 0

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: MORNING })
  service = await callAs('tourist01')
  // Vitest runs the returned function after each test, so the real clock is back even if the test
  // fails.
  return () => {
    vi.useRealTimers()
  }
})

/**
 * Moves only the date and runs no timers. A change that was due by then shows at the next call.
 */
const advanceTime = (milliseconds: number) => {
  vi.setSystemTime(Date.now() + milliseconds)
}
async function nextDay() {
  advanceTime(DAY)
  await callAs('tourist01', service) // The session has expired by then.
}
/**
 * Orders the first product on sale for the signed-in visitor unless `fields` say otherwise. They
 * come last, so they override any default.
 */
const order = async (fields: Partial<AnnualPassOrder> = {}) =>
  api.create({
    userId: MEMBER,
    productId: (await api.product({ onlyOnSale: true }))[0]!.id,
    orderNo: `APO${++orders}`,
    holderName: '叶初晴',
    certNo: HOLDER,
    certType: 'idcard',
    ...fields,
  })
/**
 * Calls the payment address with the wanted outcome. With `late`, the pass is still being issued
 * after 7 seconds and active a minute later.
 */
const pay = ({ payUrl }: { payUrl?: string }, result = 'paid') => http.post(`${payUrl}?result=${result}`)
const myPass = async (passNo: string) => (await api.my(MEMBER)).find((pass) => pass.passNo === passNo)!
const familyMember = (passNo: string, fields: Partial<PassFamilyWrite> = {}): PassFamilyWrite => ({
  passNo,
  name: '叶小满',
  certNo: CHILD,
  phone: '',
  relation: 'CHILD',
  ...fields,
})

/** Buys a pass and waits until it is issued. */
async function buy(fields: Partial<AnnualPassOrder> = {}): Promise<string> {
  const ordered = await order(fields)
  await pay(ordered)
  // Moves the clock as well, so code after a purchase runs a minute later.
  advanceTime(MINUTE)
  return ordered.passNo
}

/**
 * Passes are checked by gate staff, so this changes the sign-in for one call and then returns to
 * the visitor. Passing `service` keeps the same data.
 */
async function check(request: Partial<VerifyRequest>, as = 'gate01') {
  await callAs(as, service)
  const result = await checkApi.verify({ method: 'idcard', ...request })
  await callAs('tourist01', service)
  return result
}

it('admits a family by pass number and ID card, and shows the entries the next day', async () => {
  const ordered = await order()
  expect(await myPass(ordered.passNo)).toMatchObject({ status: 'PENDING_PAY', payUrl: ordered.payUrl })
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: false, msg: '年卡待支付，不能入园' })
  await pay(ordered, 'late')
  advanceTime(7000)
  expect((await myPass(ordered.passNo)).status).toBe('ISSUING')
  advanceTime(MINUTE)
  const { passNo } = ordered
  // The pass is valid for 365 days including the first: 364 days after 2027-03-09 is 2028-03-07,
  // because February 2028 has 29 days.
  expect(await myPass(passNo)).toMatchObject({
    status: 'ACTIVE',
    validStart: '2027-03-09',
    validEnd: '2028-03-07',
    remainTimes: '不限次',
  })

  await api.addFamily(familyMember(passNo))
  expect(await check({ idNo: CHILD })).toMatchObject({ valid: true, holderName: '叶**' })
  // The pass number alone admits the holder. The next check is for the same person at the same
  // time, so of three admissions only the child's and the holder's first one count.
  expect(await check({ method: 'qrcode', qrcode: passNo })).toMatchObject({ valid: true, holderName: '叶**' })
  expect(await check({ method: 'card', cardNo: passNo, idNo: HOLDER })).toMatchObject({ valid: true })
  expect((await myPass(passNo)).usedTimes).toBe(2) // A second scan within seconds doesn't count.
  expect((await api.detail(passNo))!.entries).toEqual([])

  await nextDay()
  expect((await api.detail(passNo))!.entries).toMatchObject([
    { entryDate: '2027-03-09', spotName: '澄湾岩汐主景区', gateName: '东大门' },
    { entryDate: '2027-03-09' },
  ])
  // The holder is member 1, so the first person added is member 2.
  await api.removeFamily({ passNo, memberId: 2 })
  expect(await check({ idNo: CHILD })).toMatchObject({ valid: false })
})

it('admits only as many entries as a limited pass has', async () => {
  const passNo = await buy({ productId: TWELVE_ENTRIES })
  for (let entry = 1; entry <= 12; entry++) {
    // The remaining entries go from 11 after the first entry to 0 after the twelfth. The last one
    // uses the pass up, so the partly used status is expected only before it.
    expect(await check({ idNo: HOLDER })).toMatchObject({ valid: true, remain: 12 - entry })
    if (entry < 12) expect((await myPass(passNo)).status).toBe('PARTIAL_USED')
    // Without this pause, the next check would count as a repeated scan and use no entry.
    advanceTime(MINUTE)
  }
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: false, msg: '年卡已用完，不能入园' })
  await buy() // A used-up pass doesn't prevent a new purchase.
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: true })
})

it('admits by annual pass when the holder also has a used-up ticket', async () => {
  const scope = service.world.tenant(1)
  const certs = [{ name: '叶初晴', idNo: HOLDER, certType: 'idcard' }]
  const ticket = createOrder(scope, { ticketTypeId: 1, qty: 1, certs, channel: 'self_kiosk' }, null)
  payOrder(scope, ticket.orderNo, 'wx')
  const passNo = await buy()
  // The entry is checked before the pass is read, so the second value already includes that entry.
  const entries = async () => [(await check({ idNo: HOLDER })).valid, (await myPass(passNo)).usedTimes]
  // The day ticket goes first: the holder is admitted, and the pass has no entry yet. An hour
  // later the ticket is used up, and the pass takes over with its first entry.
  expect(await entries()).toEqual([true, 0])
  advanceTime(DAY / 24)
  expect(await entries()).toEqual([true, 1])
})

it('creates one pass for a repeated order number, and refuses a second pass for the same person', async () => {
  const first = await order({ orderNo: 'APO-7' })
  expect(await order({ orderNo: 'APO-7' })).toEqual(first)
  // The first pass isn't even paid, but already blocks a new order number for the same ID card.
  await expect(order()).rejects.toThrow('该证件已有年卡')
  expect(await api.my(MEMBER)).toHaveLength(1)
})

it('accepts only one payment when two users have ordered a pass for the same person', async () => {
  const mineNo = (await order()).passNo
  await callAs('merchant01', service)
  // Visitors can only order for their own account, so the order needs the id of the user who is
  // signed in now.
  const userId = (await authApi.me()).userId
  const theirs = await order({ userId })
  await callAs('tourist01', service)
  const { payUrl } = await myPass(mineNo)
  await pay({ payUrl })
  // The second payment goes through after the first pass has taken the person's place, so this
  // order ends as refunded with a reason.
  await pay(theirs)
  expect((await myPass(mineNo)).status).toBe('ISSUING')
  await callAs('merchant01', service)
  expect(await api.my(userId)).toMatchObject([{ status: 'REFUNDED', issueMsg: '持卡人已有年卡，本单已取消' }])
})

it('sells a new pass to a person whose refunded pass was frozen', async () => {
  const { passNo } = await order()
  // The pass is unpaid, so it is refunded at once. Freezing it afterwards must not make it count
  // as a current pass again.
  await api.refund({ passNo, reason: '用户申请' })
  await callAs('manager', service)
  await api.freeze({ passNo, freeze: true, reason: '后台操作' })
  await callAs('tourist01', service)
  expect((await myPass(await buy())).status).toBe('ACTIVE')
})

it('offers a new payment after the first has expired, and cancels an unpaid pass without a refund', async () => {
  const ordered = await order()
  // The payment has expired after 16 minutes. Paying at the old address has no effect, and the
  // pass shows a new address instead.
  advanceTime(16 * MINUTE)
  await pay(ordered)
  const unpaid = await myPass(ordered.passNo)
  expect(unpaid).toMatchObject({
    status: 'PENDING_PAY',
    payUrl: expect.not.stringContaining(ordered.payUrl!),
  })

  expect(await api.refund({ passNo: ordered.passNo, reason: '用户申请' })).toMatchObject({
    status: 'REFUNDED',
  })
  // A late payment must not revive the cancelled pass.
  await pay(unpaid)
  expect(await myPass(ordered.passNo)).toMatchObject({ status: 'REFUNDED' })
})

it('refunds a pass only once, and takes the refund out of the revenue of the day', async () => {
  const scope = service.world.tenant(1)
  // Compares the revenue of the current day only. The sale adds 298 yuan to the ticket amount and
  // nothing to `ecAmount`.
  const takings = () => compareRevenue(scope, scope.day(), scope.day())
  const before = takings()
  const passNo = await buy()
  expect(takings()).toMatchObject({
    ticketAmount: Number(before.ticketAmount) + 298,
    ecAmount: before.ecAmount,
  })
  const refund = () => api.refund({ passNo, reason: '用户申请' })
  expect(await refund()).toMatchObject({ status: 'REFUNDING' })
  // Repeating the request returns the refund in progress. A second refund would take the revenue
  // below its value before the sale.
  expect(await refund()).toMatchObject({ status: 'REFUNDING' })
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: false })
  advanceTime(MINUTE)
  expect(await myPass(passNo)).toMatchObject({ status: 'REFUNDED' })
  expect(takings()).toEqual(before)
})

it('refuses a pass product with a price of 0', async () => {
  await callAs('manager', service)
  // Takes an existing product without its id, so that the price is the only value changed.
  const { id: _id, ...product } = (await api.product({ onlyOnSale: true }))[0]!
  await expect(api.saveProduct({ ...product, priceCent: 0 })).rejects.toThrow('大于 0')
})

it('refunds the price minus a day ticket for each entry, and counts the entries as visitors', async () => {
  const scope = service.world.tenant(1)
  const today = () => totalSales(scope, daysFrom(scope.day()))
  const before = today()
  const passNo = await buy({ productId: TWELVE_ENTRIES })
  const other = await buy({ certNo: CHILD })
  const enter = async (idNo: string, times: number) => {
    for (let time = 0; time < times; time++) {
      expect(await check({ idNo })).toMatchObject({ valid: true })
      advanceTime(MINUTE)
    }
  }
  await enter(HOLDER, 2)
  await enter(CHILD, 3)
  // Other entries of the day are already in `before`, so the difference is 2 + 3 = 5.
  expect(today().checkQty - before.checkQty).toBe(5)

  // 458 − 2 × 120 = 218 yuan. For the other pass, 3 × 120 is more than its price of 298 yuan.
  await api.refund({ passNo, reason: '用户申请' })
  advanceTime(MINUTE)
  expect(today().refundCent - before.refundCent).toBe(21_800)
  expect(await myPass(passNo)).toMatchObject({ issueMsg: '退款 ¥218.00' })
  await expect(api.refund({ passNo: other, reason: '用户申请' })).rejects.toThrow('没有可退金额')
  // A refused refund must leave the pass usable.
  expect(await myPass(other)).toMatchObject({ status: 'ACTIVE' })
})

it('leaves a pass that can’t be issued to the staff, without refunding it', async () => {
  const ordered = await order()
  const { passNo } = ordered
  // Set on the stored pass before the payment, so that every automatic attempt to issue it fails.
  annualPasses(service.world.tenant(1)).get(passNo).issueFault = '票务系统繁忙'
  await pay(ordered)
  advanceTime(5 * MINUTE)
  // Five minutes bring five attempts. The sixth hands the pass to the staff, and the rest of the
  // day adds no more.
  expect(await myPass(passNo)).toMatchObject({ status: 'ISSUING', issueRetry: 5, issueMsg: '票务系统繁忙' })
  await nextDay()
  expect(await myPass(passNo)).toMatchObject({ status: 'MANUAL', issueRetry: 6 })
  await expect(api.refund({ passNo, reason: '用户申请' })).rejects.toThrow('年卡转人工，不能申请退款')

  await callAs('manager', service)
  await api.manual({ passNo, action: 'RETRY', handler: '后台管理员', result: '人工处理' })
  // The retry by hand starts the count again, so a pass issued at once shows 1.
  expect(await api.poll({ passNo })).toMatchObject({ status: 'ACTIVE', issueRetry: 1 })
  await expect(
    api.manual({ passNo, action: 'REFUND', handler: '后台管理员', result: '人工处理' }),
  ).rejects.toThrow('无需人工处理')
})

it('issues a pass that was paid while it was frozen as soon as it is unfrozen', async () => {
  const ordered = await order()
  const freeze = (freeze: boolean) => api.freeze({ passNo: ordered.passNo, freeze, reason: '后台操作' })
  await callAs('manager', service)
  await freeze(true)
  // Freezing again must not replace the remembered status with the frozen one, or the pass could
  // not go on to be issued when it is unfrozen.
  await freeze(true)
  await pay(ordered)
  expect(await freeze(false)).toMatchObject({ status: 'ISSUING', prevStatusText: '已冻结' })
})

it('refuses to refund a pass past its last day, and expires it only once', async () => {
  await callAs('manager', service)
  // The stored status stays active after the last day until `expire` runs. Dates in this form
  // compare correctly as text.
  const [ended] = annualPasses(service.world.tenant(1)).where(
    ({ status, validEnd }) => status === 'ACTIVE' && validEnd! < '2027-03-09',
  )
  await expect(api.refund({ passNo: ended!.passNo, reason: '用户申请' })).rejects.toThrow('年卡已过期')
  expect(await api.expire()).toEqual({ expired: 2 })
  expect(await api.expire()).toEqual({ expired: 0 })
})

// Each row gives the end of the test's name, the forbidden call and a part of the expected
// message. The wrong ID number differs from `HOLDER` only in its last digit, the check digit.
it.each<[string, (passNo: string) => Promise<unknown>, string]>([
  ["to see another user's pass", (passNo) => api.detail(passNo), '年卡不存在'],
  ["to join another user's pass", (passNo) => api.addFamily(familyMember(passNo)), '年卡不存在'],
  ["to refund another user's pass", (passNo) => api.refund({ passNo, reason: '' }), '年卡不存在'],
  ["to list another user's passes", () => api.my(101), '本人'],
  ['to order for another account', () => order({ userId: 101 }), '本人'],
  ['to order with a wrong ID number', () => order({ certNo: '330203199405120026' }), '身份证号不正确'],
  ['to freeze a pass', (passNo) => api.freeze({ passNo, freeze: true, reason: '' }), '权限'],
])('does not allow a visitor %s', async (_what, call, sentence) => {
  // Must be a seeded pass that doesn't belong to `tourist01`. Rows that don't need a pass ignore
  // its number.
  const { passNo } = annualPasses(service.world.tenant(1)).all()[5]!
  await expect(call(passNo)).rejects.toThrow(sentence)
})

it('refuses family members who are already on the pass or exceed its limit', async () => {
  const passNo = await buy()
  await expect(api.addFamily(familyMember(passNo, { certNo: HOLDER }))).rejects.toThrow('已在这张年卡上')
  await api.addFamily(familyMember(passNo))
  await api.addFamily(familyMember(passNo, { certNo: '330203199308060016' }))
  // The holder counts towards the limit, so two members fill a pass for three people.
  await expect(api.addFamily(familyMember(passNo, { certNo: '330203196602120020' }))).rejects.toThrow(
    '最多 3 人',
  )
  await expect(api.removeFamily({ passNo, memberId: 1 })).rejects.toThrow('主卡持有人不能移除')
})

it('admits no more people a day than the pass allows, even when members are replaced', async () => {
  const passNo = await buy()
  const add = (certNo: string) => api.addFamily(familyMember(passNo, { certNo }))
  const remove = (memberId: number) => api.removeFamily({ passNo, memberId })
  await add(CHILD)
  await add('330203199308060016')
  expect(await check({ idNo: CHILD })).toMatchObject({ valid: true })
  await remove(2)
  // The removed child has entered today and still takes up a place: holder, child and the second
  // member make three.
  await expect(add('330203196602120020')).rejects.toThrow('名额明天才空出')
  // The child's place is already counted, so returning is allowed. Member ids aren't reused, so
  // the child is now member 4.
  await add(CHILD)
  await remove(4)
  await remove(3) // A member who hasn't entered today frees the place at once.
  await add('330203196602120020')
  await nextDay()
  // The child's entry no longer counts on the new day, so the pass has room for a third person
  // again.
  await add('330203199308060016')
})
