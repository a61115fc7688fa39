import type { App } from 'vue'
import type { RouteLocationNormalized, Router } from 'vue-router'
import { ensureFreshToken, onSessionExpired } from '@/core/http/tokens'
import { storageGetJson, storageKeys } from '@/core/lib/storage'
import type { SessionUser } from '@/core/records/accounts'
import { useAuthStore } from '@/core/session/auth'
import { goLogin, setLoginRouter } from '@/core/session/goLogin'

const REFRESH_EVERY_MS = 300_000
const SESSION_ENDED = '登录已失效，请重新登录'

declare module 'vue' {
  interface ComponentCustomProperties {
    $goLogin: typeof goLogin
  }
}

/** Keeps the session alive, and opens the login page when it expires. Returns a function that stops this. */
export function startSession(app: App, router: Router): () => void {
  setLoginRouter(router)
  const auth = useAuthStore()
  onSessionExpired(async (isReading) => {
    const wasInUse = auth.profileLoaded
    auth.reset()
    const { name, meta } = await currentPage(router)
    if (meta.signIn) return meta.signIn()
    // If the session had expired before this visit, a visitor can go on reading public pages without sign-in.
    const isGuest = meta.public && isReading && !wasInUse
    if (name === 'login' || isGuest) return true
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

/** Waits for the first page: a stored session may expire before it is open, and the login page must lead back to it. */
async function currentPage(router: Router): Promise<RouteLocationNormalized> {
  await router.isReady().catch(() => {})
  return router.currentRoute.value
}

/**
 * All tabs share the stored session. When the user signs in or out in another tab, this tab must change as well: its
 * requests are already sent with the new session.
 */
function followOtherTabs(router: Router): () => void {
  const auth = useAuthStore()

  async function onStorage({ key }: StorageEvent): Promise<void> {
    if (key !== null && key !== storageKeys.user) return
    const stored = storageGetJson<SessionUser>(storageKeys.user)
    if ((stored?.userId ?? null) === auth.userId) return
    if (stored) return location.reload()
    auth.reset()
    const { meta } = await currentPage(router)
    if (!meta.public) void goLogin('', SESSION_ENDED)
  }

  window.addEventListener('storage', onStorage)
  return () => window.removeEventListener('storage', onStorage)
}
