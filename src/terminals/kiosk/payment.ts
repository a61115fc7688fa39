import { ref } from 'vue'
import type { PayMethod } from '@/core/records/orders'
import { useCartStore } from '../shared/cart'
import { sellLine } from '../shared/sellLine'
import type { WindowSaleResult } from '../shared/ticketPage'

/** Payment methods of the kiosk. */
export const KIOSK_PAY_METHODS = {
  wx: '微信支付',
  alipay: '支付宝',
  unionpay: '银联云闪付',
  cash: '现金',
} as const satisfies Partial<Record<PayMethod, string>>

export type KioskPayMethod = keyof typeof KIOSK_PAY_METHODS

/** Pays the visitor's cart. Paid lines move from the cart to `paid`, even if a later line fails. */
export function usePayment() {
  const cart = useCartStore()
  const paid = ref<WindowSaleResult[]>([])
  /** Why the payment stopped before the last line. */
  const problem = ref('')

  /** Orders and pays one line after the other. Returns true when all lines are paid. */
  async function payCart(payMethod: PayMethod): Promise<boolean> {
    problem.value = ''
    for (const line of [...cart.lines]) {
      const outcome = await sellLine(line, { payMethod, consentFlag: true, withKey: cart.withKey })
      cart.settle(line, outcome)
      if (outcome.status !== 'sold') {
        problem.value = `「${line.name}」${outcome.error || '支付失败，请重试'}`
        return false
      }
      paid.value.push(outcome.result)
    }
    return true
  }

  return { paid, problem, payCart }
}
