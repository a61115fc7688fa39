import { createRouter, type Router, type RouterHistory } from 'vue-router'
import { unreachablePath } from '@/core/lib/lazy'
import { START_PATH } from '@/core/records/accounts'
import { useAuthStore } from '@/core/session/auth'
import { loginRedirect } from '@/core/session/consoles'
import { connectOverlays } from '@/core/use/overlays'
import { routes } from './routes'

const SYSTEM_TITLE = '智慧景区票务系统'

export function createClientRouter(history: RouterHistory): Router {
  const router = createRouter({ history, routes, scrollBehavior: () => ({ top: 0 }) })
  connectOverlays(router)

  router.beforeEach(async ({ name, meta, fullPath, path, query, hash }) => {
    if (!meta.loadRoutes) return true
    const { routes } = await meta.loadRoutes()
    // Another navigation may have loaded the same routes already.
    if (router.hasRoute(name!)) {
      router.removeRoute(name!)
      for (const route of routes) router.addRoute(route)
    }
    // After "back" or "forward" the browser is at this path already, and needs no new step in its history.
    return { path, query, hash, replace: history.location === fullPath }
  })

  router.beforeEach((to) => {
    if (to.meta.public) return true
    const auth = useAuthStore()
    if (!auth.isLogin) return loginRedirect(to.fullPath)
    if (!to.meta.perm || auth.hasPerm(to.meta.perm)) return true
    // The home page itself may no longer be permitted. `START_PATH` then finds another page.
    return to.path === auth.homePath ? START_PATH : { name: 'no-permission' }
  })

  router.afterEach((to, _from, failure) => {
    if (failure) return
    unreachablePath.value = ''
    document.title = to.meta.title ? `${to.meta.title} · ${SYSTEM_TITLE}` : SYSTEM_TITLE
  })

  router.onError((error, to) => {
    console.error('[unhandled]', 'navigation', error)
    unreachablePath.value = to.fullPath
  })

  return router
}
