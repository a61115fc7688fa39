import { centsOf } from '@/core/lib/money'
import type { MemberAdjustment, MemberBook, MemberLedgerEntry } from '@/core/records/memberAccounts'

/** Fields of the adjustment form. */
export interface AdjustmentForm {
  accountType: MemberBook
  /** In yuan, or in points for the points account. */
  amount: number | null | undefined
  reviewerId: string
  reason: string
}

export const adjustmentOf = (
  userId: number,
  { accountType, amount, reviewerId, reason }: AdjustmentForm,
): MemberAdjustment => ({
  userId,
  accountType,
  delta: accountType === 'POINT' ? Math.round(amount ?? 0) : centsOf(amount),
  reason: reason.trim(),
  reviewerId: reviewerId.trim() ? Number(reviewerId) : null,
})

/** Returns a filter for the ledger entries that match an adjustment. */
export const matchesAdjustment =
  ({ accountType, delta }: MemberAdjustment) =>
  (entry: MemberLedgerEntry): boolean =>
    entry.accountType === accountType && entry.amountCent * (entry.direction === 1 ? 1 : -1) === delta
