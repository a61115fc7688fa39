import type { Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { lastStarted } from '@/visitor/shared/payments/startedPayments'

/** Whoever left to pay, and opens the client again at any page, is led to where that payment ends. */
export function leadBack(router: Router): void {
  const left = lastStarted(useAuthStore().userId, ({ screen }) => screen)
  if (left) void router.replace(left.screen!)
}
