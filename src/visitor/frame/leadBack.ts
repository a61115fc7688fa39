import { watch } from 'vue'
import { loadRouteLocation, type Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { isOpen, lastStarted } from '@/visitor/shared/payments/startedPayments'
import { isDialogOpen } from '@/visitor/ui/modal'

/** Opened at the gate, they stay, whatever else their visitor has begun. */
const SHOW_CODES = ['ec-h5-verify', 'ec-h5-my-bookings', 'ec-h5-appointment', 'ec-h5-annual-pass']

/** What a form leads to, such as the code of a booking, opens within this time. */
const NEXT_DIALOG_MS = 500

/**
 * Whoever left to pay, and opens the client again at any page, is led to where that payment ends. Nobody is for one
 * whose time is up, but what the member account gave towards it still comes back.
 */
export async function leadBack(router: Router): Promise<void> {
  const { userId } = useAuthStore()
  const here = router.currentRoute.value
  if (SHOW_CODES.includes(String(here.name))) return
  const left = () => lastStarted(userId, isOpen)?.screen
  if (left()) {
    // On a slow line that page comes late, and would take away what its visitor is filling in by now.
    await loadRouteLocation(router.resolve(left()!)).catch(() => {})
    await dialogsClosed()
    // Whoever has gone on meanwhile stays there, and so does whoever types.
    if (router.currentRoute.value !== here || isTyping()) return
  }
  const end = left()
  if (end) return void router.push(end)

  const late = lastStarted(userId, ({ screen, wish = {} }) => screen && 'memberCent' in wish)
  if (!late) return
  const tell = usePaymentNotice(`订单 ${late.bizNo}`, router)
  const { endLeft } = await import('@/visitor/shop/ec-h5-pay/payment')
  const ended = await endLeft(late.bizNo, userId)
  if (ended?.text) await tell(ended.text)
}

const isTyping = () => document.activeElement?.matches('input:not([type=checkbox], [type=radio]), textarea')

async function dialogsClosed(): Promise<void> {
  while (isDialogOpen()) {
    await new Promise((resolve) => watch(isDialogOpen, resolve, { once: true }))
    await new Promise((resolve) => setTimeout(resolve, NEXT_DIALOG_MS))
  }
}
