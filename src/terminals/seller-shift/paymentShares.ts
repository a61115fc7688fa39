import type { ShiftPayments } from '@/core/records/shifts'

/** Adds to each payment method its share of the total, in whole percent. */
export function paymentShares(payments: readonly ShiftPayments[]) {
  const total = payments.reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)
  return payments.map((payment) => ({
    ...payment,
    percent: total ? Math.round(((payment.amountCent ?? 0) / total) * 100) : 0,
  }))
}
