import { ref } from 'vue'
import { createRouter, type Router, type RouterHistory } from 'vue-router'
import { useAuthStore } from '@/core/session/auth'
import { loginRedirect } from '@/core/session/consoles'
import { routes } from './routes'

const SYSTEM_TITLE = '智慧景区票务系统'

/** The path whose screen could not be fetched: a new version was deployed, or the network dropped. */
export const unreachablePath = ref('')

export function createClientRouter(history: RouterHistory): Router {
  const router = createRouter({ history, routes, scrollBehavior: () => ({ top: 0 }) })

  // A path that the visitors' routes don't know may be a console's.
  let staffRoutesKnown = false
  router.beforeEach(async (to) => {
    if (staffRoutesKnown || to.name !== 'not-found') return true
    const { staffRoutes } = await import('./staffRoutes')
    staffRoutesKnown = true
    for (const route of staffRoutes) router.addRoute(route)
    return router.resolve(to.fullPath).name === 'not-found' || to.fullPath
  })

  router.beforeEach((to) => {
    if (to.meta.public) return true
    const auth = useAuthStore()
    if (!auth.isLogin) return loginRedirect(to.fullPath)
    if (to.meta.perm && !auth.hasPerm(to.meta.perm)) return { name: 'no-permission' }
    return true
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
