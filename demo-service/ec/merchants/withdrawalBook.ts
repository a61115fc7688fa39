/* Withdrawals of the money that shops have earned. */
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import { merchants } from './merchantBook'
import { settlementOf, type Shop } from './settlementBook'

export interface Withdrawal {
  withdrawNo: string
  /**
   * Null for the park's own shop, as in the settlement sheets.
   */
  merchantId: number | null
  amountCent: number
  accountName?: string
  accountNo?: string
  remark?: string
  /**
   * When it was requested. Status and arrival are both derived from this, so neither is stored.
   */
  time: number
  /** Why the office rejected it. */
  rejection?: string
}

/** Simulated time for the audit and the bank transfer. */
const PAY_MS = 8000

/**
 * Amounts are in yuan here and become cents below. An entry with a rejection text counts as
 * rejected and doesn't lower the balance.
 */
const SEEDS: Array<[merchantId: number | null, daysAgo: number, yuan: number, rejection?: string]> = [
  [1, 15, 600, '收款账号与户名不一致，请核对后重新申请'],
  [1, 14, 600],
  [1, 7, 450],
  [null, 2, 100],
]

/**
 * For example, the fourth withdrawal on '2027-03-09' gets TX270309004.
 */
const numberOf = (day: string, count: number) =>
  `TX${day.slice(2).replace(/-/g, '')}${String(count).padStart(3, '0')}`

const withdrawals = records<Withdrawal>('withdrawNo', (scope) =>
  SEEDS.map(([merchantId, daysAgo, yuan, rejection], index) => {
    const day = scope.day(-daysAgo)
    // The park's shop has no merchant record, so its seed has no account name or number.
    const merchant = merchants(scope).find(merchantId)
    return {
      withdrawNo: numberOf(day, index + 1),
      merchantId,
      amountCent: yuan * 100,
      accountName: merchant?.accountHolder,
      accountNo: merchant?.bankAccount,
      time: new Date(`${day}T16:20:00`).getTime(),
      rejection,
    }
  }),
)

export const withdrawalsOf = (scope: Scope, { merchantId }: Shop): Withdrawal[] =>
  withdrawals(scope).where((one) => one.merchantId === merchantId)

export const arrivalOf = ({ time }: Withdrawal): number => time + PAY_MS

/** 0 in review, 1 paid out, 2 rejected. */
export const withdrawalStatus = (scope: Scope, withdrawal: Withdrawal): number =>
  withdrawal.rejection ? 2 : Number(arrivalOf(withdrawal) <= scope.now())

/** Settled sales less commission and withdrawals. Below zero if money was withdrawn before a refund. */
export function balanceOf(scope: Scope, shop: Shop) {
  // A rejected withdrawal takes no money, so its amount is free again.
  const validWithdrawals = withdrawalsOf(scope, shop).filter(({ rejection }) => !rejection)
  const sumOf = (status: number) =>
    validWithdrawals
      .filter((one) => withdrawalStatus(scope, one) === status)
      .reduce((sum, { amountCent }) => sum + amountCent, 0)
  // Money under review is subtracted as well; otherwise it could be requested a second time before
  // the first payment arrives.
  const withdrawingCent = sumOf(0)
  const paidOutCent = sumOf(1)
  const { total, sheets } = settlementOf(scope, shop)
  return {
    total,
    sheets,
    withdrawingCent,
    paidOutCent,
    freeCent: total('settledCent') - withdrawingCent - paidOutCent,
  }
}

type WithdrawalRequest = Pick<Withdrawal, 'amountCent' | 'accountName' | 'accountNo' | 'remark'>

export function withdraw(scope: Scope, shop: Shop, request: WithdrawalRequest): void {
  // Reads the balance at the moment of the request, after newly due sales were put on sheets.
  // Exactly the free amount may be withdrawn, and a negative balance is shown as 0 in the refusal.
  const { freeCent } = balanceOf(scope, shop)
  if (!request.amountCent) refuse('提现金额应大于 0 元')
  if (request.amountCent > freeCent)
    refuse(`可提现余额不足，当前最多可提现 ${Math.max(0, freeCent) / 100} 元`)
  // The number counts the withdrawals of all shops, not just this one's: after the four seeds
  // comes 005. It is the key of the table, so it stays unique only while no record is removed.
  withdrawals(scope).add({
    ...request,
    withdrawNo: numberOf(scope.day(), withdrawals(scope).all().length + 1),
    merchantId: shop.merchantId,
    time: scope.now(),
  })
}
