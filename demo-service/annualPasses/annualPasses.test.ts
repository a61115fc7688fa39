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
let orders = 0

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: MORNING })
  service = await callAs('tourist01')
  return () => void vi.useRealTimers()
})

const after = (milliseconds: number) => void vi.setSystemTime(Date.now() + milliseconds)
async function nextDay() {
  after(DAY)
  await callAs('tourist01', service) // A session doesn't last that long.
}
const order = async (fields: Partial<AnnualPassOrder> = {}) =>
  api.create({
    ...{
      userId: MEMBER,
      productId: (await api.product({ onlyOnSale: true }))[0]!.id,
      orderNo: `APO${++orders}`,
    },
    ...{ holderName: '叶初晴', certNo: HOLDER, certType: 'idcard' },
    ...fields,
  })
const payThere = ({ payUrl }: { payUrl?: string }, result = 'paid') => http.post(`${payUrl}?result=${result}`)
const mine = async (passNo: string) => (await api.my(MEMBER)).find((pass) => pass.passNo === passNo)!
const relative = (passNo: string, fields: Partial<PassFamilyWrite> = {}): PassFamilyWrite => ({
  ...{ passNo, name: '叶小满', certNo: CHILD, phone: '', relation: 'CHILD' },
  ...fields,
})

/** A pass that is paid and issued. */
async function buy(fields: Partial<AnnualPassOrder> = {}): Promise<string> {
  const ordered = await order(fields)
  await payThere(ordered)
  after(MINUTE)
  return ordered.passNo
}

async function check(request: Partial<VerifyRequest>, as = 'gate01') {
  await callAs(as, service)
  const result = await checkApi.verify({ method: 'idcard', ...request })
  await callAs('tourist01', service)
  return result
}

it('lets a family in by number and ID card, and shows the entries the next day', async () => {
  const ordered = await order()
  expect(await mine(ordered.passNo)).toMatchObject({ status: 'PENDING_PAY', payUrl: ordered.payUrl })
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: false, msg: '年卡待支付，不能入园' })
  await payThere(ordered, 'late')
  after(7000)
  expect((await mine(ordered.passNo)).status).toBe('ISSUING')
  after(MINUTE)
  const { passNo } = ordered
  expect(await mine(passNo)).toMatchObject({
    ...{ status: 'ACTIVE', validStart: '2027-03-09', validEnd: '2028-03-07', remainTimes: '不限次' },
  })

  await api.addFamily(relative(passNo))
  expect(await check({ idNo: CHILD })).toMatchObject({ valid: true, holderName: '叶**' })
  expect(await check({ method: 'qrcode', qrcode: passNo })).toMatchObject({ valid: true, holderName: '叶**' })
  expect(await check({ method: 'card', cardNo: passNo, idNo: HOLDER })).toMatchObject({ valid: true })
  expect((await mine(passNo)).usedTimes).toBe(2) // Read twice in a moment, a person enters once.
  expect((await api.detail(passNo))!.entries).toEqual([])

  await nextDay()
  expect((await api.detail(passNo))!.entries).toMatchObject([
    { entryDate: '2027-03-09', spotName: '澄湾岩汐主景区', gateName: '东大门' },
    { entryDate: '2027-03-09' },
  ])
  await api.removeFamily({ passNo, memberId: 2 })
  expect(await check({ idNo: CHILD })).toMatchObject({ valid: false })
})

it('admits as often as was paid for', async () => {
  const passNo = await buy({ productId: TWELVE_ENTRIES })
  for (let entry = 1; entry <= 12; entry++) {
    expect(await check({ idNo: HOLDER })).toMatchObject({ valid: true, remain: 12 - entry })
    if (entry < 12) expect((await mine(passNo)).status).toBe('PARTIAL_USED')
    after(MINUTE)
  }
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: false, msg: '年卡已用完，不能入园' })
  await buy() // A pass that has ended is in nobody's way.
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: true })
})

it('is not kept from working by a ticket that is used up', async () => {
  const scope = service.world.tenant(1)
  const certs = [{ name: '叶初晴', idNo: HOLDER, certType: 'idcard' }]
  const ticket = createOrder(scope, { ticketTypeId: 1, qty: 1, certs, channel: 'self_kiosk' }, null)
  payOrder(scope, ticket.orderNo, 'wx')
  const passNo = await buy()
  const entries = async () => [(await check({ idNo: HOLDER })).valid, (await mine(passNo)).usedTimes]
  expect(await entries()).toEqual([true, 0])
  after(DAY / 24)
  expect(await entries()).toEqual([true, 1])
})

it('takes an order once under its number, and no second pass for a person', async () => {
  const first = await order({ orderNo: 'APO-7' })
  expect(await order({ orderNo: 'APO-7' })).toEqual(first)
  await expect(order()).rejects.toThrow('该证件已有年卡')
  expect(await api.my(MEMBER)).toHaveLength(1)
})

it('takes the money for one pass only when two people have ordered one for the same person', async () => {
  const mineNo = (await order()).passNo
  await callAs('merchant01', service)
  const userId = (await authApi.me()).userId
  const theirs = await order({ userId })
  await callAs('tourist01', service)
  const { payUrl } = await mine(mineNo)
  await payThere({ payUrl })
  await payThere(theirs)
  expect((await mine(mineNo)).status).toBe('ISSUING')
  await callAs('merchant01', service)
  expect(await api.my(userId)).toMatchObject([{ status: 'REFUNDED', issueMsg: '持卡人已有年卡，本单已取消' }])
})

it('lets a person buy a new pass although the refunded one was frozen', async () => {
  const { passNo } = await order()
  await api.refund({ passNo, reason: '用户申请' })
  await callAs('manager', service)
  await api.freeze({ passNo, freeze: true, reason: '后台操作' })
  await callAs('tourist01', service)
  expect((await mine(await buy())).status).toBe('ACTIVE')
})

it('can be paid again after the payment lapsed, and gives back nothing that was not paid', async () => {
  const ordered = await order()
  after(16 * MINUTE)
  await payThere(ordered)
  const unpaid = await mine(ordered.passNo)
  expect(unpaid).toMatchObject({
    status: 'PENDING_PAY',
    payUrl: expect.not.stringContaining(ordered.payUrl!),
  })

  expect(await api.refund({ passNo: ordered.passNo, reason: '用户申请' })).toMatchObject({
    status: 'REFUNDED',
  })
  await payThere(unpaid)
  expect(await mine(ordered.passNo)).toMatchObject({ status: 'REFUNDED' })
})

it('refunds what was paid, once, and counts what was kept in the figures of the day', async () => {
  const scope = service.world.tenant(1)
  const takings = () => compareRevenue(scope, scope.day(), scope.day())
  const before = takings()
  const passNo = await buy()
  expect(takings()).toMatchObject({
    ticketAmount: Number(before.ticketAmount) + 298,
    ecAmount: before.ecAmount,
  })
  const refund = () => api.refund({ passNo, reason: '用户申请' })
  expect(await refund()).toMatchObject({ status: 'REFUNDING' })
  expect(await refund()).toMatchObject({ status: 'REFUNDING' })
  expect(await check({ idNo: HOLDER })).toMatchObject({ valid: false })
  after(MINUTE)
  expect(await mine(passNo)).toMatchObject({ status: 'REFUNDED' })
  expect(takings()).toEqual(before)
})

it('is not sold for nothing', async () => {
  await callAs('manager', service)
  const { id: _id, ...product } = (await api.product({ onlyOnSale: true }))[0]!
  await expect(api.saveProduct({ ...product, priceCent: 0 })).rejects.toThrow('大于 0')
})

it('gives back its price less a day ticket for each entry, which count as visitors at the gate', async () => {
  const scope = service.world.tenant(1)
  const today = () => totalSales(scope, daysFrom(scope.day()))
  const before = today()
  const [passNo, other] = [await buy({ productId: TWELVE_ENTRIES }), await buy({ certNo: CHILD })]
  const enter = async (idNo: string, times: number) => {
    for (let time = 0; time < times; time++) {
      expect(await check({ idNo })).toMatchObject({ valid: true })
      after(MINUTE)
    }
  }
  await enter(HOLDER, 2)
  await enter(CHILD, 3)
  expect(today().checkQty - before.checkQty).toBe(5)

  // Of 458 yuan two entries at 120 are gone; three are worth more than 298.
  await api.refund({ passNo, reason: '用户申请' })
  after(MINUTE)
  expect(today().refundCent - before.refundCent).toBe(21_800)
  expect(await mine(passNo)).toMatchObject({ issueMsg: '退款 ¥218.00' })
  await expect(api.refund({ passNo: other, reason: '用户申请' })).rejects.toThrow('没有可退金额')
  expect(await mine(other)).toMatchObject({ status: 'ACTIVE' })
})

it('hands a pass that can not be issued to the office, and never refunds it by itself', async () => {
  const ordered = await order()
  const { passNo } = ordered
  annualPasses(service.world.tenant(1)).get(passNo).issueFault = '票务系统繁忙'
  await payThere(ordered)
  after(5 * MINUTE)
  expect(await mine(passNo)).toMatchObject({ status: 'ISSUING', issueRetry: 5, issueMsg: '票务系统繁忙' })
  await nextDay()
  expect(await mine(passNo)).toMatchObject({ status: 'MANUAL', issueRetry: 6 })
  await expect(api.refund({ passNo, reason: '用户申请' })).rejects.toThrow('年卡转人工，不能申请退款')

  await callAs('manager', service)
  await api.manual({ passNo, action: 'RETRY', handler: '后台管理员', result: '人工处理' })
  expect(await api.poll({ passNo })).toMatchObject({ status: 'ACTIVE', issueRetry: 1 })
  await expect(
    api.manual({ passNo, action: 'REFUND', handler: '后台管理员', result: '人工处理' }),
  ).rejects.toThrow('无需人工处理')
})

it('goes on where it was once it is free again, also when it was paid meanwhile', async () => {
  const ordered = await order()
  const freeze = (freeze: boolean) => api.freeze({ passNo: ordered.passNo, freeze, reason: '后台操作' })
  await callAs('manager', service)
  await freeze(true)
  await freeze(true)
  await payThere(ordered)
  expect(await freeze(false)).toMatchObject({ status: 'ISSUING', prevStatusText: '已冻结' })
})

it('expires what is over, once, and gives nothing back for it before', async () => {
  await callAs('manager', service)
  const [ended] = annualPasses(service.world.tenant(1)).where(
    ({ status, validEnd }) => status === 'ACTIVE' && validEnd! < '2027-03-09',
  )
  await expect(api.refund({ passNo: ended!.passNo, reason: '用户申请' })).rejects.toThrow('年卡已过期')
  expect(await api.expire()).toEqual({ expired: 2 })
  expect(await api.expire()).toEqual({ expired: 0 })
})

it.each<[string, (passNo: string) => Promise<unknown>, string]>([
  ['another one to see it', (passNo) => api.detail(passNo), '年卡不存在'],
  ['another one to join it', (passNo) => api.addFamily(relative(passNo)), '年卡不存在'],
  ['another one to refund it', (passNo) => api.refund({ passNo, reason: '' }), '年卡不存在'],
  ["somebody else's list", () => api.my(101), '本人'],
  ['an order for another account', () => order({ userId: 101 }), '本人'],
  ['a wrong ID number', () => order({ certNo: '330203199405120026' }), '身份证号不正确'],
  ["the office's calls", (passNo) => api.freeze({ passNo, freeze: true, reason: '' }), '权限'],
])('does not allow a visitor %s', async (_what, call, sentence) => {
  const { passNo } = annualPasses(service.world.tenant(1)).all()[5]!
  await expect(call(passNo)).rejects.toThrow(sentence)
})

it('takes nobody twice into a family, nor more than it has room for', async () => {
  const passNo = await buy()
  await expect(api.addFamily(relative(passNo, { certNo: HOLDER }))).rejects.toThrow('已在这张年卡上')
  await api.addFamily(relative(passNo))
  await api.addFamily(relative(passNo, { certNo: '330203199308060016' }))
  await expect(api.addFamily(relative(passNo, { certNo: '330203196602120020' }))).rejects.toThrow('最多 3 人')
  await expect(api.removeFamily({ passNo, memberId: 1 })).rejects.toThrow('主卡持有人不能移除')
})

it('lets no more people in on a day than it has room for, however often they are exchanged', async () => {
  const passNo = await buy()
  const add = (certNo: string) => api.addFamily(relative(passNo, { certNo }))
  const remove = (memberId: number) => api.removeFamily({ passNo, memberId })
  await add(CHILD)
  await add('330203199308060016')
  expect(await check({ idNo: CHILD })).toMatchObject({ valid: true })
  await remove(2)
  await expect(add('330203196602120020')).rejects.toThrow('名额明天才空出')
  await add(CHILD)
  await remove(4)
  await remove(3) // Who hasn't entered makes room at once.
  await add('330203196602120020')
  await nextDay()
  await add('330203199308060016')
})
