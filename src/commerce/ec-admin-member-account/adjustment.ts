import { centsOf } from '@/core/lib/money'
import type { MemberAdjustment, MemberBook, MemberLedgerEntry } from '@/core/records/memberAccounts'

/** An adjustment as it is typed. */
export interface Correction {
  accountType: MemberBook
  /** Yuan, or points. */
  amount: number | null | undefined
  reviewerId: string
  reason: string
}

export const adjustmentOf = (
  userId: number,
  { accountType, amount, reviewerId, reason }: Correction,
): MemberAdjustment => ({
  userId,
  accountType,
  delta: accountType === 'POINT' ? Math.round(amount ?? 0) : centsOf(amount),
  reason: reason.trim(),
  reviewerId: reviewerId.trim() ? Number(reviewerId) : null,
})

/** Tells the entries that say what an adjustment asks for. */
export const isOf =
  ({ accountType, delta }: MemberAdjustment) =>
  (entry: MemberLedgerEntry): boolean =>
    entry.accountType === accountType && entry.amountCent * (entry.direction === 1 ? 1 : -1) === delta
