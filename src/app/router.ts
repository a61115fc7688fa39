import { createRouter, type Router, type RouterHistory } from 'vue-router'
import { unreachablePath } from '@/core/lib/late'
import { START_PATH } from '@/core/records/accounts'
import { useAuthStore } from '@/core/session/auth'
import { loginRedirect } from '@/core/session/consoles'
import { endOverlaysWithPage } from '@/core/use/overlays'
import { routes } from './routes'

const SYSTEM_TITLE = '智慧景区票务系统'

export function createClientRouter(history: RouterHistory): Router {
  const router = createRouter({ history, routes, scrollBehavior: () => ({ top: 0 }) })
  endOverlaysWithPage(router)

  router.beforeEach(async ({ name, meta, fullPath, path, query, hash }) => {
    if (!meta.table) return true
    const { routes } = await meta.table()
    // Another navigation may have waited for the same table.
    if (router.hasRoute(name!)) {
      router.removeRoute(name!)
      for (const route of routes) router.addRoute(route)
    }
    // After a step through the history the address is there already; one more would undo the step.
    return { path, query, hash, replace: history.location === fullPath }
  })

  router.beforeEach((to) => {
    if (to.meta.public) return true
    const auth = useAuthStore()
    if (!auth.isLogin) return loginRedirect(to.fullPath)
    if (!to.meta.perm || auth.hasPerm(to.meta.perm)) return true
    // A role can lose the right to its own home.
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
