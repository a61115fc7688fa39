import type { Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { isOpen, lastStarted } from '@/visitor/shared/payments/startedPayments'

/** Opened at the gate, they stay, whatever else their visitor has begun. */
const SHOW_CODES = ['ec-h5-verify', 'ec-h5-my-bookings', 'ec-h5-appointment', 'ec-h5-annual-pass']

/**
 * Whoever left to pay, and opens the client again at any page, is led to where that payment ends. Nobody is for one
 * whose time is up, but what the member account gave towards it still comes back.
 */
export async function leadBack(router: Router): Promise<void> {
  if (SHOW_CODES.includes(String(router.currentRoute.value.name))) return
  const { userId } = useAuthStore()
  const open = lastStarted(userId, isOpen)
  if (open) return void router.push(open.screen!)

  const late = lastStarted(userId, ({ screen, wish = {} }) => screen && 'memberCent' in wish)
  if (!late) return
  const tell = usePaymentNotice(`订单 ${late.bizNo}`, router)
  const { endLeft } = await import('@/visitor/shop/ec-h5-pay/payment')
  const end = await endLeft(late.bizNo, userId)
  if (end?.text) await tell(end.text)
}
