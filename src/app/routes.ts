/*
 * Lists what the router knows from the start: the visitor app, the login, the error pages and the
 * placeholders for the consoles. Their order doesn’t matter much, as vue-router prefers the more
 * specific path, so the catch-all gets only what nothing else matches.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page, withoutSignIn } from '@/core/routes'
import { START_PATH } from '@/core/records/accounts'
import { useAuthStore } from '@/core/session/auth'
import * as visitorBooking from '@/visitor/booking/routes'
import * as visitorCommunity from '@/visitor/community/routes'
import * as visitorFrame from '@/visitor/frame/routes'
import * as visitorShop from '@/visitor/shop/routes'
import { staffRoutes } from './staffRoutes'

/** The routes of the visitor app, and of the pages that all consoles share. Those of each console are loaded later. */
export const routes: RouteRecordRaw[] = [
  { path: '/', name: 'root', redirect: '/ec/h5/home' },
  {
    path: '/login/:console?',
    name: 'login',
    component: () => import('@/consoles/login/Login.vue'),
    // `/login/gate` gives `gate`, and plain `/login` gives `unified`.
    props: ({ params }) => ({ consoleKey: params.console || 'unified' }),
    meta: { title: '登录', public: true },
  },
  {
    path: '/ec/h5',
    component: () => import('@/visitor/frame/EcH5Shell.vue'),
    redirect: '/ec/h5/home',
    meta: { public: true },
    children: [
      ...visitorFrame.visitorRoutes,
      ...visitorShop.visitorRoutes,
      ...visitorBooking.visitorRoutes,
      ...visitorCommunity.visitorRoutes,
    ],
  },
  {
    path: START_PATH,
    name: 'start',
    children: [],
    // The route is not public, so a guest is sent to the login before this runs, and `hasPerm` has
    // a user to ask about. It shows nothing itself and always leads on.
    beforeEnter: async () => {
      const { firstPage } = await import('@/consoles/shared/firstPage')
      return firstPage(useAuthStore().hasPerm) ?? '/ec/h5/home'
    },
  },
  ...staffRoutes,
  { path: '/h5/:rest(.*)*', redirect: '/ec/h5/home' },
  withoutSignIn(page('/403', 'no-permission', '无访问权限', () => import('@/consoles/NoPermission.vue'))),
  withoutSignIn(page('/:rest(.*)*', 'not-found', '页面不存在', () => import('@/consoles/NotFound.vue'))),
]
