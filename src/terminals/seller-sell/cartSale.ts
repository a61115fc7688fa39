import { shallowRef } from 'vue'
import { useAuthStore } from '@/core/session/auth'
import { useCartStore, type WindowCartLine } from '../shared/cart'
import { sellLine, UNKNOWN, type LineOutcome, type SellOptions } from '../shared/sellLine'
import { receivedCentOf, type CheckoutForm } from './checkout'
import { saleOutcomeOf, type LineAttempt, type SaleOutcome } from './outcome'

/** Progress of the checkout: the line that is being sold. */
export interface SaleProgress {
  name: string
  /** Position of the line, from 1. */
  number: number
  count: number
  /** True after a line got no response. The seller can then stop, instead of waiting for each remaining timeout. */
  canStop: boolean
}

/** Sells the lines of a checkout one after the other. */
export function useCartSale() {
  const cart = useCartStore()
  const auth = useAuthStore()
  const progress = shallowRef<SaleProgress>()
  let stop = () => {}

  async function sell(lines: WindowCartLine[], form: CheckoutForm): Promise<SaleOutcome> {
    let stopped = false
    const whenStopped = new Promise<LineOutcome>((resolve) => {
      stop = () => {
        stopped = true
        resolve(UNKNOWN)
      }
    })
    const cashCent = (form.keptCent ?? 0) + receivedCentOf(form)
    const options: Omit<SellOptions, 'payMethod'> = {
      receivedCent: cashCent,
      remark: form.remark.trim() || undefined,
      consentFlag: true,
      withKey: cart.withKey,
      isStopped: () => stopped,
    }
    const attempts: LineAttempt[] = []

    for (const line of lines) {
      const { key, name, qty, priceCent } = line
      // A payment that may have succeeded is repeated with the same method.
      const payMethod = line.paidBy ?? form.method
      const attempt = { key, name, amountCent: qty * priceCent, payMethod }
      if (stopped || !auth.isLogin) {
        const outcome: LineOutcome = line.unknown ? UNKNOWN : { status: 'unsent', error: '尚未提交' }
        attempts.push({ ...attempt, outcome })
        continue
      }
      const canStop = attempts.some(({ outcome }) => outcome.status === 'unknown')
      progress.value = { name, number: attempts.length + 1, count: lines.length, canStop }
      const outcome = await Promise.race([sellLine(line, { ...options, payMethod }), whenStopped])
      cart.settle(line, outcome, payMethod)
      attempts.push({ ...attempt, outcome })
    }
    progress.value = undefined
    return saleOutcomeOf(attempts, cashCent)
  }

  return { progress, sell, stop: () => stop() }
}
