/*
 * Tests member accounts through the client API: top-ups, payments, refusals and adjustments by
 * staff. Each test begins at a fixed time with tourist01 signed in, and some then sign in the
 * manager on the same service, so that both work on the same records. A payment is started by one
 * helper and settled by another that posts to its payUrl. Expected sums are in cents and build on
 * the member's seeded 20000 of principal, 3000 of gift money and 860 points.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { callAs } from '#testing'
import { memberAccountApi as api } from '@/core/api/memberAccounts'
import { http } from '@/core/http'
import type { MemberRecharge } from '@/core/records/memberAccounts'
import type { createDemoService } from '../index'

const MORNING = new Date('2027-03-09T09:00:00')
const MEMBER = 9
const OTHER = 101
const RECEPTION = 6
/** A merchant, an agency and the kiosk. */
const OUTSIDERS = [7, 8, 11]
const MANAGER = 2

/**
 * The defaults form a request that is accepted, so a test names only what it varies. Calling it
 * twice with the same bizNo repeats one top-up and doesn't start another.
 */
const recharge = (fields: Partial<MemberRecharge> = {}) =>
  api.recharge({ userId: MEMBER, cent: 10_000, giftCent: 0, channel: 'WECHAT', bizNo: 'RC7', ...fields })
const pay = (fields = {}) =>
  api.pay({ userId: MEMBER, amountCent: 25_000, usePoint: true, bizNo: 'AP7', ...fields })
/**
 * Plays the part of the payment provider by posting a result to the payment page.
 */
const confirmPayment = ({ payUrl }: { payUrl?: string }, result = 'paid') =>
  http.post(`${payUrl}?result=${result}`)
const available = async () => (await api.view(MEMBER)).balance!.availableCent
const entries = async (bizType: string) =>
  (await api.ledger({ userId: MEMBER, bizType, pageNo: 1, pageSize: 30 })).rows!

let service: ReturnType<typeof createDemoService>

beforeEach(async () => {
  // Only Date is faked. Real timers go on running, so awaited calls can still finish.
  vi.useFakeTimers({ toFake: ['Date'], now: MORNING })
  service = await callAs('tourist01')
  // Vitest runs the returned function after each test, which gives the real clock back.
  return () => {
    vi.useRealTimers()
  }
})

it('credits a top-up when its payment is confirmed, and only once for a business number', async () => {
  const first = await recharge()
  expect(first).toMatchObject({ balance: { principalCent: 20_000 }, payUrl: expect.any(String) })
  // While the payment is open, a repeated request leads to the same payment page.
  expect((await recharge()).payUrl).toBe(first.payUrl)
  // With 'late' the money isn't credited at once: 20000 + 3000 is still all there is.
  await confirmPayment(first, 'late')
  expect(await available()).toBe(23_000)

  // Seven seconds on, the payment has come through and 10000 is added. Confirming it again below
  // must not add more.
  vi.setSystemTime(MORNING.getTime() + 7000)
  expect(await available()).toBe(33_000)
  await confirmPayment(first)
  expect(await recharge()).not.toHaveProperty('payUrl')
  // A used number with another amount is an error, not a repeat.
  await expect(recharge({ cent: 20_000 })).rejects.toThrow('已用于另一笔业务')
  expect((await entries('RECHARGE')).filter(({ bizNo }) => bizNo === 'RC7')).toHaveLength(1)
})

it('returns a payment that arrives for a closed account, and tells the visitor', async () => {
  const payment = await recharge()
  await callAs('manager', service)
  // Closing falls between the start of the payment and its confirmation, so the money arrives when
  // it can no longer be credited.
  await api.status({ userId: MEMBER, status: 'CLOSED' })
  await confirmPayment(payment)
  await callAs('tourist01', service)
  // The failure is kept under the business number, and repeating the request brings it to the
  // visitor.
  await expect(recharge()).rejects.toThrow('会员账户已注销，¥100.00 已原路退回')
  expect((await api.view(MEMBER)).balance).toMatchObject({ principalCent: 20_000, availableCent: 0 })
})

it('credits no more than 10000 yuan a day, even when more top-ups have been started', async () => {
  const startTopUp = (bizNo: string) => recharge({ cent: 500_000, bizNo })
  // All three are started before any is paid, so none counts against the others yet. The limit has
  // to be checked again on confirmation: two make 1000000 cents, exactly the limit, and the third
  // would exceed it.
  const started = [await startTopUp('RC1'), await startTopUp('RC2'), await startTopUp('RC3')]
  for (const payment of started) await confirmPayment(payment)
  // The seeded 23000 plus two top-ups of 500000.
  expect(await available()).toBe(1_023_000)
  await expect(startTopUp('RC3')).rejects.toThrow('单日充值不能超过 10000 元，¥5000.00 已原路退回')
})

it('deducts gift money, principal and points, and returns them when the remaining amount is not paid', async () => {
  // Of 25000, gift money covers 3000 and principal 20000. The 860 points pay 860 cents of the
  // remaining 2000, which leaves 1140 for the third party.
  const split = { giftCent: 3000, principalCent: 20_000, pointUsed: 860, thirdPartyCent: 1140 }
  const payment = await pay()
  expect(payment).toMatchObject({ ...split, account: { point: { balance: 0 } } })
  expect(await pay()).toMatchObject({ ...split, payUrl: payment.payUrl })
  await api.rollback({ userId: MEMBER, bizNo: 'AP7' })
  // The second rollback must change nothing, and neither may the confirmation that comes after it;
  // otherwise the balance below would differ from 23000.
  await api.rollback({ userId: MEMBER, bizNo: 'AP7' })
  await confirmPayment(payment)
  expect(await available()).toBe(23_000)
  await expect(pay()).rejects.toThrow('会员扣款已退回')

  await pay({ bizNo: 'AP8' })
  // After 16 minutes the unpaid order has lapsed, and the deductions are back without a rollback
  // call.
  vi.setSystemTime(MORNING.getTime() + 16 * 60_000)
  expect(await available()).toBe(23_000)

  await confirmPayment(await pay({ bizNo: 'AP9' }))
  expect(await pay({ bizNo: 'AP9' })).not.toHaveProperty('payUrl')
  // Once the rest is paid, the order is final: rollback is refused and the deducted money stays
  // spent.
  await expect(api.rollback({ userId: MEMBER, bizNo: 'AP9' })).rejects.toThrow('无需退回')
  expect(await available()).toBe(0)
})

// Each row holds what is tried, the call and a part of the expected message. The calls are wrapped
// in functions so that they run inside the test, after beforeEach has signed the visitor in.
it.each<[string, () => Promise<unknown>, string]>([
  ['a cash top-up of their own account', () => recharge({ channel: 'CASH' }), '服务台'],
  ['gift money for their own account', () => recharge({ giftCent: 100 }), '由景区发放'],
  ['a top-up of more than 5000 yuan', () => recharge({ cent: 500_001 }), '5000 元'],
  ['a payment of 0 yuan', () => pay({ amountCent: 0 }), '请填写支付金额'],
  ["the view of another member's account", () => api.view(OTHER), '本人'],
  ["a payment from another member's account", () => pay({ userId: OTHER }), '本人'],
  [
    'points for their own account',
    () => api.points({ userId: MEMBER, points: 1, growth: 0, bizNo: 'X' }),
    '权限',
  ],
  ['the closing of their account', () => api.status({ userId: MEMBER, status: 'CLOSED' }), '服务台'],
])('refuses a visitor %s', async (_what, call, sentence) => {
  await expect(call()).rejects.toThrow(sentence)
  // A refusal must also leave the balance alone, not just return an error.
  expect(await available()).toBe(23_000)
})

it('adjusts an account only with a reason and a reviewer from the staff of the park', async () => {
  await callAs('manager', service)
  // The overrides come last, so each case below breaks one field of a valid adjustment.
  const adjust = (fields: object) =>
    api.adjust({
      userId: MEMBER,
      accountType: 'BALANCE',
      delta: -1250,
      reason: '重复入账',
      reviewerId: RECEPTION,
      ...fields,
    })
  await expect(adjust({ reviewerId: null })).rejects.toThrow('请填写复核人ID')
  await expect(adjust({ reviewerId: MANAGER })).rejects.toThrow('当前操作人')
  for (const reviewerId of [MEMBER, ...OUTSIDERS]) {
    await expect(adjust({ reviewerId })).rejects.toThrow('在职员工')
  }
  await expect(adjust({ reason: ' ' })).rejects.toThrow('原因')
  // One cent more than principal and gift money together.
  await expect(adjust({ delta: -23_001 })).rejects.toThrow('超过账户余额')
  // 20000 - 1250 leaves 18750. The next adjustment takes that and 2000 of the 3000 gift money.
  expect(await adjust({})).toMatchObject({ balance: { principalCent: 18_750 } })
  // What the principal doesn't cover is taken from the gift money.
  expect(await adjust({ delta: -20_750 })).toMatchObject({ balance: { principalCent: 0, giftCent: 1000 } })
})

it('refuses administrators who credit their own account', async () => {
  await callAs('manager', service)
  // The manager gets an account first, so that the refusals below can't come from a missing one.
  await api.open({ userId: MANAGER })
  // Reason and reviewer are valid, which leaves ownership as the ground for refusal.
  const reviewed = { reason: '补记', reviewerId: RECEPTION }
  const own = { userId: MANAGER }
  await expect(api.points({ ...own, points: 100_000, growth: 0, bizNo: 'X' })).rejects.toThrow('本人')
  for (const accountType of ['BALANCE', 'POINT'] as const) {
    await expect(api.adjust({ ...own, ...reviewed, accountType, delta: 50_000 })).rejects.toThrow('本人')
  }
  expect(await api.view(MANAGER)).toMatchObject({ balance: { availableCent: 0 }, point: { balance: 0 } })
})
