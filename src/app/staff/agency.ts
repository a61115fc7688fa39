/*
 * Shows the agency pages in the layout of the admin console; `/agency` alone leads to the teams.
 */
import type { RouteRecordRaw } from 'vue-router'
import * as reporting from '@/reporting/agencyRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/agency',
    component: () => import('@/consoles/admin/AdminLayout.vue'),
    redirect: '/agency/team',
    meta: { console: 'agency' },
    children: reporting.routes,
  },
]
