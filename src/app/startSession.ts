import type { App } from 'vue'
import type { Router } from 'vue-router'
import { ensureFreshToken, onSessionExpired } from '@/core/http/tokens'
import { goLogin, useLoginRouter } from '@/core/session/goLogin'

const REFRESH_EVERY_MS = 300_000

declare module 'vue' {
  interface ComponentCustomProperties {
    $goLogin: typeof goLogin
  }
}

/** Keeps the session alive for the whole run, and leads to the login page when it ends. */
export function startSession(app: App, router: Router): () => void {
  useLoginRouter(router)
  onSessionExpired(async () => {
    // A stored session can turn out to have ended before the first page has come: that page is the way back.
    await router.isReady().catch(() => {})
    if (router.currentRoute.value.name !== 'login') void goLogin()
  })
  app.config.globalProperties.$goLogin = goLogin
  void ensureFreshToken()
  const timer = setInterval(() => void ensureFreshToken(), REFRESH_EVERY_MS)
  return () => clearInterval(timer)
}
