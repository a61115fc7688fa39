import type { ShiftSummary } from '@/core/records/shifts'
import { centsOf, type Yuan } from '@/core/lib/money'

/** What should be in the drawer, in whole cents. */
export const expectedCents = ({ cashCent, cashYuan }: ShiftSummary): number =>
  Math.round(cashCent ?? centsOf(cashYuan))

/** Counted cash less what should be there. Nothing counted is no difference, and no empty drawer either. */
export const differenceCents = (countedYuan: Yuan | null | undefined, shift: ShiftSummary) =>
  countedYuan === null || countedYuan === undefined ? undefined : centsOf(countedYuan) - expectedCents(shift)
