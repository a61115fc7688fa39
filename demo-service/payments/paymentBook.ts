import { randomUUID } from 'node:crypto'
import type { ThirdPartyPayment } from '../../src/core/records/ec/orders'
import { records, type Scope } from '../core/world'

export interface Payment {
  payNo: string
  payMethod: string
  amountCent: number
  /** Paid, or never to be: what comes after that counts for nothing. */
  isOver?: boolean
  /**
   * What the money is for. It can come late: what doesn't wait for this sum any longer takes nothing, and the
   * money goes straight back to its payer.
   */
  onPaid: () => void
  /** When nobody paid in time: what was held for the payment is free again. */
  onLapsed?: () => void
}

/** As long as the shop holds an order. */
const LIVES_MS = 15 * 60_000

export const payments = records<Payment>('payNo', () => [], '支付单不存在')

/** Asks the payment side for a sum. Its page is where the visitor pays, walks away, or pays late. */
export function startPayment(
  scope: Scope,
  payment: Pick<Payment, 'payMethod' | 'amountCent' | 'onPaid' | 'onLapsed'>,
): ThirdPartyPayment {
  const started = payments(scope).add({ ...payment, payNo: randomUUID() })
  scope.world.at(scope.now() + LIVES_MS, () => {
    if (started.isOver) return
    started.isOver = true
    started.onLapsed?.()
  })
  return { payNo: started.payNo, payUrl: `/api/v1/ec/pay/side/${started.payNo}` }
}
