import type { Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { isOpen, lastStarted } from '@/visitor/shared/payments/startedPayments'

/** Opened at the gate, they stay, whatever else their visitor has begun. */
const SHOW_CODES = ['ec-h5-verify', 'ec-h5-my-bookings', 'ec-h5-appointment', 'ec-h5-annual-pass']

/** Whoever left to pay, and opens the client again at any page, is led to where that payment ends. */
export function leadBack(router: Router): void {
  const left = lastStarted(useAuthStore().userId, isOpen)
  if (left && !SHOW_CODES.includes(String(router.currentRoute.value.name))) void router.push(left.screen!)
}
