import { randomUUID } from 'node:crypto'
import type { ThirdPartyPayment } from '../../src/core/records/ec/orders'
import { records, type Scope } from '../core/world'

export interface Payment {
  payNo: string
  payMethod: string
  amountCent: number
  /** Paid or expired. Later confirmations are ignored. */
  isOver?: boolean
  /**
   * Called when the payment is confirmed, which can be late. An order that doesn't wait for this payment any
   * longer must ignore it: the money then counts as returned to the payer.
   */
  onPaid: () => void
  /** Called when the payment expires, to release what was reserved for it. */
  onExpired?: () => void
}

/** The same time for which the shop reserves an unpaid order. */
const EXPIRES_AFTER_MS = 15 * 60_000

export const payments = records<Payment>('payNo', () => [], '支付单不存在')

/** Starts a third-party payment and returns the address of its payment page. */
export function startPayment(
  scope: Scope,
  payment: Pick<Payment, 'payMethod' | 'amountCent' | 'onPaid' | 'onExpired'>,
): ThirdPartyPayment {
  const started = payments(scope).add({ ...payment, payNo: randomUUID() })
  scope.world.runAt(scope.now() + EXPIRES_AFTER_MS, () => {
    if (started.isOver) return
    started.isOver = true
    started.onExpired?.()
  })
  return { payNo: started.payNo, payUrl: `/api/v1/ec/pay/side/${started.payNo}` }
}
