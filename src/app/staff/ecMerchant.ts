/*
 * Puts the merchant’s commerce pages into a layout of their own; `/ec/merchant` alone leads to the
 * dashboard.
 */
import type { RouteRecordRaw } from 'vue-router'
import * as commerce from '@/commerce/merchantRoutes'

export const routes: RouteRecordRaw[] = [
  {
    path: '/ec/merchant',
    component: () => import('@/consoles/ec-merchant/EcMerchantLayout.vue'),
    redirect: '/ec/merchant/dashboard',
    meta: { console: 'ec-merchant' },
    children: commerce.routes,
  },
]
