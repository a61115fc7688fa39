/*
 * One ledger behind card, cashier, check-in and office. Money and points move through `book` alone, which
 * writes an entry for each book that it touches: so a balance is always the sum of its entries.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import type { MemberPayPlan } from '../../src/core/records/ec/orders'
import {
  MEMBER_LEVELS,
  MEMBER_STATUS,
  type LedgerType,
  type MemberBook,
  type MemberLevel,
  type MemberStatus,
} from '../../src/core/records/memberAccounts'
import { refuse } from '../core/refusal'
import { records, remembered, type Scope } from '../core/world'
import { memberSeeds } from './memberSeeds'

const DAY_MS = 86_400_000

/** One point is worth one cent. */
export interface MemberAccount {
  accountId: number
  userId: number
  name: string
  phone: string
  status: MemberStatus
  levelCode: MemberLevel
  growth: number
  principalCent: number
  giftCent: number
  points: number
}

export interface LedgerEntry {
  id: number
  accountId: number
  bizNo: string
  bizType: LedgerType
  accountType: MemberBook
  /** 1 in, -1 out. */
  direction: 1 | -1
  /** Cents, or points in the points book. */
  amountCent: number
  payMethod?: string
  merchantName?: string
  /** Why an account was adjusted, and who looked at it. */
  reason?: string
  reviewerId?: number
  snapshotPrincipal: number
  snapshotPoint: number
  time: number
}

/** What the members did before the service started, booked like everything since. */
const past = remembered((scope) => {
  const entries: Array<Omit<LedgerEntry, 'id'>> = []
  const accounts = memberSeeds(scope).map(({ moves, ...member }, at) => {
    const account = { ...emptyAccount(member), ...member, levelCode: levelAt(member.growth) }
    for (const [daysAgo, change, cause] of moves) {
      const time = scope.now() - daysAgo * DAY_MS - (at + 1) * 7 * 60_000
      entries.push(...entriesFor(account, change, cause, time))
    }
    return account
  })
  return { accounts, entries: entries.sort((a, b) => a.time - b.time) }
})

export const memberAccounts = records<MemberAccount>(
  'accountId',
  (scope) => past(scope).accounts,
  '会员账户不存在',
)

export const memberLedger = records<LedgerEntry>('id', (scope) => past(scope).entries)

export const accountOf = (scope: Scope, userId: number): MemberAccount | undefined =>
  memberAccounts(scope)
    .all()
    .find((account) => account.userId === userId)

/** The visitor's account; the first time, a new one. */
export const openAccount = (
  scope: Scope,
  { userId, realName, phone }: { userId: number; realName: string; phone: string },
): MemberAccount =>
  accountOf(scope, userId) ?? memberAccounts(scope).add(emptyAccount({ userId, name: realName, phone }))

const emptyAccount = (
  holder: Pick<MemberAccount, 'userId' | 'name' | 'phone'>,
): Omit<MemberAccount, 'accountId'> => ({
  ...holder,
  status: 'NORMAL',
  levelCode: 'NORMAL',
  growth: 0,
  principalCent: 0,
  giftCent: 0,
  points: 0,
})

export type Change = Partial<Pick<MemberAccount, 'principalCent' | 'giftCent' | 'points'>>
export type Cause = Pick<LedgerEntry, 'bizNo' | 'bizType'> &
  Partial<Pick<LedgerEntry, 'payMethod' | 'merchantName' | 'reason' | 'reviewerId'>>

/** Changes an account and gives the entries that say so. */
function entriesFor(
  account: MemberAccount,
  { principalCent = 0, giftCent = 0, points = 0 }: Change,
  cause: Cause,
  time: number,
): Array<Omit<LedgerEntry, 'id'>> {
  account.principalCent += principalCent
  account.giftCent += giftCent
  account.points += points
  const touched: Array<[MemberBook, number]> = [
    ['BALANCE', principalCent + giftCent],
    ['POINT', points],
  ]
  return touched
    .filter(([, amount]) => amount !== 0)
    .map(([accountType, amount]) => ({
      ...cause,
      accountId: account.accountId,
      accountType,
      direction: amount > 0 ? 1 : -1,
      amountCent: Math.abs(amount),
      snapshotPrincipal: account.principalCent,
      snapshotPoint: account.points,
      time,
    }))
}

function book(scope: Scope, account: MemberAccount, change: Change, cause: Cause): void {
  const ledger = memberLedger(scope) // Its seeds come first.
  for (const entry of entriesFor(account, change, cause, scope.now())) ledger.add(entry)
}

/** Refuses for an account that was reported lost or closed. */
export function mustBeUsable({ status }: MemberAccount, what: string): void {
  if (status !== 'NORMAL') refuse(`会员账户已${MEMBER_STATUS[status]}，不能${what}`)
}

const booked = remembered(() => new Map<string, { content: string; result: unknown }>())

/**
 * One business number moves money once: the same asked for again gets what came of it the first time, and
 * something else under that number is refused.
 */
export function bookOnce<T>(
  scope: Scope,
  { accountId }: MemberAccount,
  { bizNo, ...what }: { bizNo: string },
  act: () => T,
): T {
  const [key, content] = [`${accountId} ${bizNo}`, JSON.stringify(what)]
  const before = booked(scope).get(key)
  if (before && before.content !== content) refuse(`业务单号 ${bizNo} 已用于另一笔业务，请刷新后重试`)
  const result = before ? (before.result as T) : act()
  booked(scope).set(key, { content, result })
  return result
}

const DAY_LIMIT_CENT = 1_000_000

/** Whether the account would get more today than may be paid in. */
export function isOverDayLimit(scope: Scope, { accountId }: MemberAccount, cent: number): boolean {
  const today = memberLedger(scope)
    .where(
      (entry) =>
        entry.accountId === accountId &&
        entry.bizType === 'RECHARGE' &&
        formatDateTime(entry.time).startsWith(scope.day()),
    )
    .reduce((sum, { amountCent }) => sum + amountCent, 0)
  return today + cent > DAY_LIMIT_CENT
}

/** Money that was paid in, and what the park gives on top. */
export function topUp(
  scope: Scope,
  account: MemberAccount,
  { cent, giftCent, channel, bizNo }: { cent: number; giftCent: number; channel: string; bizNo: string },
): void {
  book(scope, account, { principalCent: cent }, { bizNo, bizType: 'RECHARGE', payMethod: channel })
  book(scope, account, { giftCent }, { bizNo, bizType: 'GIFT' })
}

/** For a check-in or a grant of the office; does nothing when its business number was booked before. */
export function earnPoints(
  scope: Scope,
  account: MemberAccount,
  gain: { points: number; growth?: number; bizNo: string },
): void {
  const { points, growth = 0, bizNo } = gain
  bookOnce(scope, account, gain, () => {
    mustBeUsable(account, '获得积分')
    book(scope, account, { points }, { bizNo, bizType: 'POINTS_EARN' })
    account.growth += growth
    account.levelCode = levelAt(account.growth)
  })
}

const levelAt = (growth: number): MemberLevel =>
  (Object.keys(MEMBER_LEVELS) as MemberLevel[]).findLast((code) => MEMBER_LEVELS[code].from <= growth)!

/**
 * The office sets a book right, with a reason and a second pair of eyes. A deduction that the principal doesn't
 * cover goes on with the gift money, which may have been the mistake.
 */
export function adjust(
  scope: Scope,
  account: MemberAccount,
  { cent = 0, points = 0 }: { cent?: number; points?: number },
  checked: { reason: string; reviewerId: number },
): void {
  const principalCent = Math.max(cent, -account.principalCent)
  const giftCent = cent - principalCent
  if (account.giftCent + giftCent < 0) refuse('扣减金额超过账户余额')
  if (account.points + points < 0) refuse('扣减积分超过现有积分')
  book(scope, account, { principalCent, giftCent, points }, { bizNo: '', bizType: 'ADJUST', ...checked })
}

/** Gift money first, then principal, then points if asked, and a third party for the rest. */
export function planPayment(
  account: MemberAccount | undefined,
  amountCent: number,
  usePoint: boolean,
): MemberPayPlan {
  const usable = account?.status === 'NORMAL' ? account : undefined
  const giftCent = Math.min(usable?.giftCent ?? 0, amountCent)
  const principalCent = Math.min(usable?.principalCent ?? 0, amountCent - giftCent)
  const pointUsed = usePoint ? Math.min(usable?.points ?? 0, amountCent - giftCent - principalCent) : 0
  return {
    memberOpened: !!usable,
    amountCent,
    giftCent,
    principalCent,
    pointUsed,
    pointDeductCent: pointUsed,
    thirdPartyCent: amountCent - giftCent - principalCent - pointUsed,
    availableCent: (usable?.giftCent ?? 0) + (usable?.principalCent ?? 0),
    pointBalance: usable?.points ?? 0,
  }
}

export type Deduction = Pick<MemberPayPlan, 'giftCent' | 'principalCent' | 'pointUsed'>

export const deductedCent = ({ giftCent, principalCent, pointUsed }: Deduction) =>
  giftCent + principalCent + pointUsed

/** Takes, or with -1 gives back, what a plan says. */
export function move(
  scope: Scope,
  account: MemberAccount,
  { giftCent, principalCent, pointUsed }: Deduction,
  bizNo: string,
  sign: 1 | -1,
  merchantName?: string,
): void {
  if (sign === 1) mustBeUsable(account, '支付')
  const about = { bizNo, merchantName }
  const money = { giftCent: -sign * giftCent, principalCent: -sign * principalCent }
  book(scope, account, money, { ...about, bizType: sign === 1 ? 'CONSUME' : 'REFUND' })
  const points = -sign * pointUsed
  book(scope, account, { points }, { ...about, bizType: sign === 1 ? 'POINTS_USE' : 'REFUND' })
}
