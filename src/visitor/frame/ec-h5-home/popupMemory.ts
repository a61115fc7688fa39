const CLOSED_KEY = 'ec_coupon_popup_closed'

/** Whether the visitor has closed the coupon popup in this browser session. */
export function popupWasClosed(): boolean {
  try {
    return sessionStorage.getItem(CLOSED_KEY) === '1'
  } catch {
    return false
  }
}

export function rememberPopupClosed(): void {
  try {
    sessionStorage.setItem(CLOSED_KEY, '1')
  } catch {
    // Without session storage, the popup opens again on the next visit of the home page.
  }
}
