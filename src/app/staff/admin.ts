/*
 * Joins the pages of five areas under `/admin` in one layout. The children carry no sign-in check
 * here: the router’s guard does it, as `public` is not set.
 */
import type { RouteRecordRaw } from 'vue-router'
import * as devices from '@/devices/adminRoutes'
import * as platform from '@/platform/adminRoutes'
import * as reporting from '@/reporting/adminRoutes'
import * as terminals from '@/terminals/adminRoutes'
import * as ticketing from '@/ticketing/adminRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/admin',
    component: () => import('@/consoles/admin/AdminLayout.vue'),
    redirect: '/admin/dashboard',
    meta: { console: 'admin' },
    children: [
      ...ticketing.routes,
      ...terminals.routes,
      ...devices.routes,
      ...reporting.routes,
      ...platform.routes,
    ],
  },
]
