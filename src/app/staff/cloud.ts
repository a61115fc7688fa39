/*
 * Shows the cloud pages in the admin layout, and leads `/cloud/ec/tenant` to the one tenant page.
 */
import type { RouteRecordRaw } from 'vue-router'
import * as platform from '@/platform/cloudRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/cloud',
    component: () => import('@/consoles/admin/AdminLayout.vue'),
    redirect: '/cloud/ops',
    meta: { console: 'cloud' },
    children: [...platform.routes, { path: 'ec/tenant', redirect: '/cloud/tenant' }],
  },
]
