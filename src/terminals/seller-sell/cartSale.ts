import { shallowRef } from 'vue'
import { useAuthStore } from '@/core/session/auth'
import { useCartStore, type WindowCartLine } from '../shared/cart'
import { sellLine, UNKNOWN, type LineEnd, type Selling } from '../shared/sellLine'
import { receivedCentOf, type CheckoutForm } from './checkout'
import { outcomeOf, type LineTurn, type SaleOutcome } from './outcome'

/** The line whose turn it is. */
export interface LineUnderWay {
  name: string
  /** From 1. */
  number: number
  count: number
  /** A line before it got no answer: the rest may hang as long. */
  mayStop: boolean
}

/** Sells lines one after the other. */
export function useCartSale() {
  const cart = useCartStore()
  const auth = useAuthStore()
  const underWay = shallowRef<LineUnderWay>()
  let stop = () => {}

  async function sell(lines: WindowCartLine[], form: CheckoutForm): Promise<SaleOutcome> {
    let stopped = false
    const whenStopped = new Promise<LineEnd>((resolve) => {
      stop = () => {
        stopped = true
        resolve(UNKNOWN)
      }
    })
    const cashCent = (form.keptCent ?? 0) + receivedCentOf(form)
    const selling: Omit<Selling, 'payMethod'> = {
      receivedCent: cashCent,
      remark: form.remark.trim() || undefined,
      consentFlag: true,
      withKey: cart.withKey,
      isStopped: () => stopped,
    }
    const turns: LineTurn[] = []

    for (const line of lines) {
      const { key, name, qty, priceCent } = line
      // What may have been paid is asked for again in the same way.
      const payMethod = line.paidBy ?? form.method
      const turn = { key, name, amountCent: qty * priceCent, payMethod }
      if (stopped || !auth.isLogin) {
        turns.push({ ...turn, end: line.unknown ? UNKNOWN : { end: 'unsent', error: '尚未提交' } })
        continue
      }
      const mayStop = turns.some(({ end }) => end.end === 'unknown')
      underWay.value = { name, number: turns.length + 1, count: lines.length, mayStop }
      const end = await Promise.race([sellLine(line, { ...selling, payMethod }), whenStopped])
      cart.settle(line, end, payMethod)
      turns.push({ ...turn, end })
    }
    underWay.value = undefined
    return outcomeOf(turns, cashCent)
  }

  return { underWay, sell, stop: () => stop() }
}
