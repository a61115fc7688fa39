/*
 * Puts the seller’s pages into the workbench layout; `/seller` alone leads to the page for
 * selling.
 */
import type { RouteRecordRaw } from 'vue-router'
import * as terminals from '@/terminals/sellerRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/seller',
    component: () => import('@/terminals/seller/WorkbenchLayout.vue'),
    redirect: '/seller/sell',
    meta: { console: 'seller' },
    children: terminals.routes,
  },
]
