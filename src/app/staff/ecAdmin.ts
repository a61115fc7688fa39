/*
 * Joins the pages of three areas under `/ec/admin`. The module is imported when the router first
 * meets such a path, not at the start.
 */
import type { RouteRecordRaw } from 'vue-router'
import * as commerce from '@/commerce/ecAdminRoutes'
import * as intelligence from '@/intelligence/ecAdminRoutes'
import * as visitorAdmin from '@/visitor-admin/ecAdminRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/ec/admin',
    component: () => import('@/consoles/ec-admin/EcAdminLayout.vue'),
    redirect: '/ec/admin/dashboard',
    meta: { console: 'ec-admin' },
    children: [...commerce.routes, ...visitorAdmin.routes, ...intelligence.routes],
  },
]
