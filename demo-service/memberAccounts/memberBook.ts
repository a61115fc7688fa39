import type { MemberPayPlan } from '../../src/core/records/ec/orders'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'

/** One point is worth one cent. */
export interface MemberAccount {
  accountId: number
  userId: number
  status: 'NORMAL' | 'LOST' | 'CLOSED'
  levelCode: string
  growth: number
  principalCent: number
  giftCent: number
  frozenCent: number
  points: number
}

interface LedgerEntry {
  id: number
  accountId: number
  bizNo: string
  bizType: string
  accountType: 'BALANCE' | 'POINT'
  /** 1 in, -1 out. */
  direction: 1 | -1
  /** Cents, or points in the points book. */
  amountCent: number
  payMethod?: string
  merchantName?: string
  snapshotPrincipal: number
  snapshotPoint: number
  time: number
}

/** One account behind card, cashier, check-in and console. */
const memberAccounts = records<MemberAccount>(
  'accountId',
  () => [
    {
      accountId: 1,
      userId: 9,
      status: 'NORMAL',
      levelCode: 'SILVER',
      growth: 1260,
      principalCent: 20_000,
      giftCent: 3000,
      frozenCent: 0,
      points: 860,
    },
  ],
  '会员账户不存在',
)

const ledger = records<LedgerEntry>('id')

export const accountOf = (scope: Scope, userId: number): MemberAccount | undefined =>
  memberAccounts(scope)
    .all()
    .find((account) => account.userId === userId)

function book(
  scope: Scope,
  account: MemberAccount,
  entry: Omit<LedgerEntry, 'id' | 'accountId' | 'snapshotPrincipal' | 'snapshotPoint' | 'time'>,
): void {
  ledger(scope).add({
    ...entry,
    accountId: account.accountId,
    snapshotPrincipal: account.principalCent,
    snapshotPoint: account.points,
    time: scope.now(),
  })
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
  plan: Deduction,
  bizNo: string,
  sign: 1 | -1,
): void {
  if (sign === 1 && account.status !== 'NORMAL') refuse('会员账户已挂失或注销，不能支付')
  account.giftCent -= sign * plan.giftCent
  account.principalCent -= sign * plan.principalCent
  account.points -= sign * plan.pointUsed
  const money = plan.giftCent + plan.principalCent
  const direction = sign === 1 ? -1 : 1
  if (money) {
    const bizType = sign === 1 ? 'CONSUME' : 'REFUND'
    book(scope, account, { bizNo, bizType, accountType: 'BALANCE', direction, amountCent: money })
  }
  if (plan.pointUsed) {
    const bizType = sign === 1 ? 'POINTS_USE' : 'REFUND'
    book(scope, account, { bizNo, bizType, accountType: 'POINT', direction, amountCent: plan.pointUsed })
  }
}
