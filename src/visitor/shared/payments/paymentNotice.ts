import { watch } from 'vue'
import { useRouter, type RouteLocation, type Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { loadSettings } from '@/core/settings'
import { showNotice } from '@/visitor/ui'
import { PANEL_ID } from '@/visitor/ui/panel'

/** Longer than the change from one page to the next takes. */
const PAGE_CHANGE_MS = 500

/**
 * Returns a function that shows the result of a payment, with the hotline, until the visitor confirms it. If
 * the page changes first, for example because the session ended, the notice opens again on the next page. It
 * is never shown to another user who signs in on the same phone.
 */
export function usePaymentNotice(title = '支付结果', router = useRouter()) {
  const auth = useAuthStore()
  const payer = auth.userId
  let hotline: string | undefined
  void loadSettings().then(({ serviceHotline }) => (hotline = serviceHotline))

  return async (text: string): Promise<void> => {
    for (;;) {
      const hasPanel = !!document.getElementById(PANEL_ID) // The login page has none.
      const isOtherUser = auth.isLogin && auth.userId !== payer
      const isConfirmed = hasPanel && !isOtherUser && (await showNotice(text, { title, hotline }))
      if (isConfirmed) return
      await nextPage(router)
    }
  }
}

const nextPage = ({ currentRoute }: Router) =>
  new Promise((resolve) => {
    const onPageChange = ({ matched }: RouteLocation) => {
      // When the app is unmounted, the router changes to an empty route: then no page follows.
      if (matched.length) setTimeout(resolve, PAGE_CHANGE_MS)
    }
    watch(currentRoute, onPageChange, { once: true })
  })
