import { ref } from 'vue'
import type { PayMethod } from '@/core/records/orders'
import { useCartStore } from '../shared/cart'
import { sellLine } from '../shared/sellLine'
import type { WindowSaleResult } from '../shared/ticketPage'

/** The ways of paying that the machine takes. */
export const KIOSK_PAY_METHODS = {
  wx: '微信支付',
  alipay: '支付宝',
  unionpay: '银联云闪付',
  cash: '现金',
} as const satisfies Partial<Record<PayMethod, string>>

export type KioskPayMethod = keyof typeof KIOSK_PAY_METHODS

/** One visitor's payment. What is paid leaves the cart and stays paid, however the rest ends. */
export function usePayment() {
  const cart = useCartStore()
  const paid = ref<WindowSaleResult[]>([])
  /** Why it stopped before the last line. */
  const problem = ref('')

  /** Orders and pays one line after the other; true once nothing is left to pay. */
  async function payCart(payMethod: PayMethod): Promise<boolean> {
    problem.value = ''
    for (const line of [...cart.lines]) {
      const end = await sellLine(line, { payMethod, consentFlag: true, withKey: cart.withKey })
      cart.settle(line, end)
      if (end.end !== 'sold') {
        problem.value = `「${line.name}」${end.error || '支付失败，请重试'}`
        return false
      }
      paid.value.push(end.result)
    }
    return true
  }

  return { paid, problem, payCart }
}
