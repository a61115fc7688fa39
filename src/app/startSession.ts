import type { App } from 'vue'
import type { RouteLocationNormalized, Router } from 'vue-router'
import { ensureFreshToken, onSessionExpired } from '@/core/http/tokens'
import { storageGetJson, storageKeys } from '@/core/lib/storage'
import type { SessionUser } from '@/core/records/accounts'
import { useAuthStore } from '@/core/session/auth'
import { goLogin, useLoginRouter } from '@/core/session/goLogin'

const REFRESH_EVERY_MS = 300_000
const SESSION_ENDED = '登录已失效，请重新登录'

declare module 'vue' {
  interface ComponentCustomProperties {
    $goLogin: typeof goLogin
  }
}

/** Keeps the session alive for the whole run, and leads to the login page when it ends. */
export function startSession(app: App, router: Router): () => void {
  useLoginRouter(router)
  const auth = useAuthStore()
  onSessionExpired(async (reading) => {
    const wasInUse = auth.profileLoaded
    auth.reset()
    const { name, meta } = await openPage(router)
    if (meta.signIn) return meta.signIn()
    // Who only comes back to look around is a guest; who was signed in a moment ago has to know.
    if (name === 'login' || (meta.public && reading && !wasInUse)) return true
    void goLogin('', SESSION_ENDED)
    return false
  })
  app.config.globalProperties.$goLogin = goLogin
  void ensureFreshToken()
  const timer = setInterval(() => void ensureFreshToken(), REFRESH_EVERY_MS)
  const stopFollowing = followOtherTabs(router)
  return () => {
    onSessionExpired(null)
    clearInterval(timer)
    stopFollowing()
  }
}

/** A stored session can turn out to have ended before the first page has come: that page is the way back. */
async function openPage(router: Router): Promise<RouteLocationNormalized> {
  await router.isReady().catch(() => {})
  return router.currentRoute.value
}

/**
 * All tabs share the stored session, and every request goes out for its user. A tab must not go on
 * showing somebody who signed out in another one, or a guest where somebody signed in.
 */
function followOtherTabs(router: Router): () => void {
  const auth = useAuthStore()

  async function follow({ key }: StorageEvent): Promise<void> {
    if (key !== null && key !== storageKeys.user) return
    const stored = storageGetJson<SessionUser>(storageKeys.user)
    if ((stored?.userId ?? null) === auth.userId) return
    if (stored) return location.reload()
    auth.reset()
    if (!(await openPage(router)).meta.public) void goLogin('', SESSION_ENDED)
  }

  window.addEventListener('storage', follow)
  return () => window.removeEventListener('storage', follow)
}
