import { watch } from 'vue'
import { loadRouteLocation, type Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { hasRestoredDraft } from '@/visitor/shared/draft'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import {
  isOnPaymentPage,
  isUnderWay,
  findLastStartedPayment,
} from '@/visitor/shared/payments/startedPayments'
import { isDialogOpen } from '@/visitor/ui/modal'

/** Visitors open these pages at the gate to show a code, so they must stay open. */
const CODE_PAGES = ['ec-h5-verify', 'ec-h5-my-bookings', 'ec-h5-appointment', 'ec-h5-annual-pass']

/** When a dialog closes, the next one may open within this time, such as the booked code after a form. */
const NEXT_DIALOG_MS = 500

/**
 * Goes on with an interrupted payment: the browser may have closed the client while the visitor was on the payment
 * page. Runs when the frame opens, which is at the start of the client and after the login page. `hasTyped` tells
 * whether the visitor has typed something since then. A visitor who is filling in a form stays there.
 *
 * - As long as the visitor can still pay, it opens the page that waits for the result.
 * - Later, the visitor stays on the current page. If the order is unpaid, the member account gets its part back.
 */
export async function resumePayment(router: Router, hasTyped = () => false): Promise<void> {
  const { userId } = useAuthStore()
  const firstPage = router.currentRoute.value
  if (CODE_PAGES.includes(String(firstPage.name))) return
  const findPaymentPath = () =>
    findLastStartedPayment(userId, (payment) => isOnPaymentPage(payment) && !isUnderWay(payment.bizNo))
      ?.screen

  const path = findPaymentPath()
  if (path) {
    // Loads the page before it opens. On a slow network, the visitor may have gone on meanwhile, and then stays there.
    await loadRouteLocation(router.resolve(path)).catch(() => {})
    await waitForClosedDialogs()
    const isInForm = hasTyped() || hasRestoredDraft(firstPage.fullPath)
    if (isInForm || router.currentRoute.value !== firstPage) return
  }
  // Read again, because the payment may have ended meanwhile.
  const currentPath = findPaymentPath()
  if (currentPath) {
    void router.push(currentPath)
    return
  }

  const expiredPayment = findLastStartedPayment(
    userId,
    ({ screen, wish = {} }) => screen && 'memberCent' in wish,
  )
  if (!expiredPayment) return
  const showNotice = usePaymentNotice(`订单 ${expiredPayment.bizNo}`, router)
  const { finishInterruptedPayment } = await import('@/visitor/shop/ec-h5-pay/payment')
  const end = await finishInterruptedPayment(expiredPayment.bizNo, userId)
  if (end?.text) await showNotice(end.text)
}

async function waitForClosedDialogs(): Promise<void> {
  while (isDialogOpen()) {
    await new Promise((resolve) => watch(isDialogOpen, resolve, { once: true }))
    await new Promise((resolve) => setTimeout(resolve, NEXT_DIALOG_MS))
  }
}
