import type { ShiftPayments } from '@/core/records/shifts'

/** Each way of paying with its whole percent of the takings. */
export function paymentShares(payments: readonly ShiftPayments[]) {
  const total = payments.reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)
  return payments.map((payment) => ({
    ...payment,
    percent: total ? Math.round(((payment.amountCent ?? 0) / total) * 100) : 0,
  }))
}
