import type { ShiftSummary } from '@/core/records/staff'

/** Yuan as typed; binary fractions miss most amounts by a hair. */
export const centsOf = (yuan: number | null | undefined): number => Math.round((yuan ?? 0) * 100)

export const yuanOf = (cents: number | null | undefined): string => ((cents ?? 0) / 100).toFixed(2)

/** What should be in the drawer, in whole cents. */
export const expectedCents = ({ cashCent, cashYuan }: ShiftSummary): number =>
  Math.round(cashCent ?? centsOf(cashYuan))
