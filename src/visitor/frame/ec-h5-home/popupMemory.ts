const CLOSED_KEY = 'ec_coupon_popup_closed'

/** Whether the visitor closed the coupons since the app was opened. Without session storage they come again. */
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
    // Closed for now is all that can be done.
  }
}
