import type { ShiftSummary } from '@/core/records/staff'
import { centsOf } from './money'

/** What should be in the drawer, in whole cents. */
export const expectedCents = ({ cashCent, cashYuan }: ShiftSummary): number =>
  Math.round(cashCent ?? centsOf(cashYuan))
