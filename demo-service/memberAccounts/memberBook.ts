/*
 * Member accounts and their ledger, shared by all consoles. Only `book` changes money and points. It also writes
 * the ledger entries, so that a balance is always the sum of its entries.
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
import { records, perScope, type Scope } from '../core/world'
import { memberSeeds } from './memberSeeds'

const DAY_MS = 86_400_000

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
  /** One point is worth one cent. */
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
  /** Only for adjustments: the reason, and the user who reviewed it. */
  reason?: string
  reviewerId?: number
  snapshotPrincipal: number
  snapshotPoint: number
  time: number
}

/** Seeded accounts, with ledger entries that are made in the same way as later ones. */
const seededHistory = perScope((scope) => {
  const entries: Array<Omit<LedgerEntry, 'id'>> = []
  const accounts = memberSeeds(scope).map(({ moves, ...member }, index) => {
    const account = { ...emptyAccount(member), ...member, levelCode: levelAt(member.growth) }
    for (const [daysAgo, change, cause] of moves) {
      const time = scope.now() - daysAgo * DAY_MS - (index + 1) * 7 * 60_000
      entries.push(...entriesFor(account, change, cause, time))
    }
    return account
  })
  return { accounts, entries: entries.sort((a, b) => a.time - b.time) }
})

export const memberAccounts = records<MemberAccount>(
  'accountId',
  (scope) => seededHistory(scope).accounts,
  '会员账户不存在',
)

export const memberLedger = records<LedgerEntry>('id', (scope) => seededHistory(scope).entries)

export const accountOf = (scope: Scope, userId: number): MemberAccount | undefined =>
  memberAccounts(scope)
    .all()
    .find((account) => account.userId === userId)

/** Returns the visitor's account, and creates it if there is none. */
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

/** Changes an account and returns the ledger entries for the change. */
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
  const ledger = memberLedger(scope)
  for (const entry of entriesFor(account, change, cause, scope.now())) ledger.add(entry)
}

/** Refuses an account that was reported lost or closed. */
export function requireUsable({ status }: MemberAccount, what: string): void {
  if (status !== 'NORMAL') refuse(`会员账户已${MEMBER_STATUS[status]}，不能${what}`)
}

const bookedRequests = perScope(() => new Map<string, { content: string; result: unknown }>())

/**
 * Runs an action once for each business number. The same request again returns the first result; a different
 * request with the same number is refused.
 */
export function bookOnce<T>(
  scope: Scope,
  { accountId }: MemberAccount,
  { bizNo, ...what }: { bizNo: string },
  act: () => T,
): T {
  const key = `${accountId} ${bizNo}`
  const content = JSON.stringify(what)
  const earlier = bookedRequests(scope).get(key)
  if (earlier && earlier.content !== content) refuse(`业务单号 ${bizNo} 已用于另一笔业务，请刷新后重试`)
  const result = earlier ? (earlier.result as T) : act()
  bookedRequests(scope).set(key, { content, result })
  return result
}

const DAY_LIMIT_CENT = 1_000_000

/** Whether a top-up would exceed the daily limit of the account. */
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

/** Credits a top-up, and the gift money that the park adds. */
export function topUp(
  scope: Scope,
  account: MemberAccount,
  { cent, giftCent, channel, bizNo }: { cent: number; giftCent: number; channel: string; bizNo: string },
): void {
  book(scope, account, { principalCent: cent }, { bizNo, bizType: 'RECHARGE', payMethod: channel })
  book(scope, account, { giftCent }, { bizNo, bizType: 'GIFT' })
}

/** Credits points for a check-in or a grant by staff. A business number is credited only once. */
export function earnPoints(
  scope: Scope,
  account: MemberAccount,
  gain: { points: number; growth?: number; bizNo: string },
): void {
  const { points, growth = 0, bizNo } = gain
  bookOnce(scope, account, gain, () => {
    requireUsable(account, '获得积分')
    book(scope, account, { points }, { bizNo, bizType: 'POINTS_EARN' })
    account.growth += growth
    account.levelCode = levelAt(account.growth)
  })
}

const levelAt = (growth: number): MemberLevel =>
  (Object.keys(MEMBER_LEVELS) as MemberLevel[]).findLast((code) => MEMBER_LEVELS[code].from <= growth)!

/**
 * Books a correction by staff. A deduction that is larger than the principal also takes gift money,
 * because that may have been the mistake.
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

/** Splits a payment: gift money, principal, points if wanted, and a third-party payment for the rest. */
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

/** Deducts the amounts of a payment plan, or returns them when `sign` is -1. */
export function bookPayment(
  scope: Scope,
  account: MemberAccount,
  { giftCent, principalCent, pointUsed }: Deduction,
  bizNo: string,
  sign: 1 | -1,
  merchantName?: string,
): void {
  if (sign === 1) requireUsable(account, '支付')
  const about = { bizNo, merchantName }
  const money = { giftCent: -sign * giftCent, principalCent: -sign * principalCent }
  book(scope, account, money, { ...about, bizType: sign === 1 ? 'CONSUME' : 'REFUND' })
  const points = -sign * pointUsed
  book(scope, account, { points }, { ...about, bizType: sign === 1 ? 'POINTS_USE' : 'REFUND' })
}
