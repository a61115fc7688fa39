import type { ShiftSummary } from '@/core/records/shifts'
import { centsOf } from '@/core/lib/money'

/** What should be in the drawer, in whole cents. */
export const expectedCents = ({ cashCent, cashYuan }: ShiftSummary): number =>
  Math.round(cashCent ?? centsOf(cashYuan))
