import { randomUUID } from 'node:crypto'
import type { ThirdPartyPayment } from '../../src/core/records/ec/orders'
import { records, type Scope } from '../core/world'

export interface Payment {
  payNo: string
  payMethod: string
  amountCent: number
  /** When the confirmation reaches the service. */
  paidAt?: number
  settled?: boolean
  /**
   * What the money is for. It can come late: what doesn't wait for this sum any longer takes nothing, and the
   * money goes straight back to its payer.
   */
  onPaid: () => void
  /** When nobody paid in time: what was held for the payment is free again. */
  onLapsed?: () => void
  startTime: number
}

/** As long as the shop holds an order. */
const LIVES_MS = 15 * 60_000

export const payments = records<Payment>('payNo', () => [], '支付单不存在')

/** Asks the payment side for a sum. Its page is where the visitor pays, walks away, or pays late. */
export function startPayment(
  scope: Scope,
  payment: Pick<Payment, 'payMethod' | 'amountCent' | 'onPaid' | 'onLapsed'>,
): ThirdPartyPayment {
  const payNo = randomUUID()
  payments(scope).add({ ...payment, payNo, startTime: scope.now() })
  return { payNo, payUrl: `/api/v1/ec/pay/side/${payNo}` }
}

/** Takes the confirmations that have arrived by now. Whoever answers what was paid calls it first. */
export function takeConfirmations(scope: Scope): void {
  for (const payment of payments(scope).where(({ settled }) => !settled)) {
    const { paidAt, startTime, onPaid, onLapsed } = payment
    if (scope.now() < (paidAt ?? startTime + LIVES_MS)) continue
    payment.settled = true
    if (paidAt) onPaid()
    else onLapsed?.()
  }
}
