import { watch } from 'vue'
import { useRouter, type RouteLocation, type Router } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { loadSettings } from '@/core/settings'
import { inform } from '@/visitor/ui'
import { PANEL_ID } from '@/visitor/ui/panel'

/** Two pages take each other's place more quickly. */
const PAGE_CHANGE_MS = 500

/**
 * Says where somebody's money is, and whom to call, until they have read it. When the session ends with the
 * payment, the login page takes the place of the notice: it comes back with the page after that,
 * but not for somebody else who signs in on the same phone.
 */
export function usePaymentNotice(title = '支付结果', router = useRouter()) {
  const auth = useAuthStore()
  const payer = auth.userId
  let hotline: string | undefined
  void loadSettings().then(({ serviceHotline }) => (hotline = serviceHotline))

  return async (text: string): Promise<void> => {
    const isRead = () => inform(text, { title, hotline })
    const mayShow = () => document.getElementById(PANEL_ID) && (!auth.isLogin || auth.userId === payer)
    while (!mayShow() || !(await isRead())) await nextPage(router)
  }
}

const nextPage = ({ currentRoute }: Router) =>
  new Promise((resolve) => {
    // When the client itself ends, its route is none.
    const opened = ({ matched }: RouteLocation) => matched.length && setTimeout(resolve, PAGE_CHANGE_MS)
    watch(currentRoute, opened, { once: true })
  })
