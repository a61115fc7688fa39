import type { ShiftSummary } from '@/core/records/shifts'
import { centsOf, type Yuan } from '@/core/lib/money'

/** The cash that should be in the drawer, in whole cents. */
export const expectedCents = ({ cashCent, cashYuan }: ShiftSummary): number =>
  Math.round(cashCent ?? centsOf(cashYuan))

/** Counted minus expected cash, in cents. Undefined while nothing was counted. */
export const differenceCents = (countedYuan: Yuan | null | undefined, shift: ShiftSummary) =>
  countedYuan === null || countedYuan === undefined ? undefined : centsOf(countedYuan) - expectedCents(shift)
