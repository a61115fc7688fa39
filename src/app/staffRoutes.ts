import type { RouteRecordRaw } from 'vue-router'
import * as commerce from '@/commerce/routes'
import * as devices from '@/devices/routes'
import * as intelligence from '@/intelligence/routes'
import * as platform from '@/platform/routes'
import * as reporting from '@/reporting/routes'
import * as terminals from '@/terminals/routes'
import * as ticketing from '@/ticketing/routes'
import * as visitorAdmin from '@/visitor-admin/routes'

const managementFrame = () => import('@/consoles/admin/AdminLayout.vue')

/** Every path of every console. A child inherits its frame's settings; its own win. */
export const staffRoutes: RouteRecordRaw[] = [
  {
    path: '/admin',
    component: managementFrame,
    redirect: '/admin/dashboard',
    meta: { console: 'admin' },
    children: [
      ...ticketing.adminRoutes,
      ...terminals.adminRoutes,
      ...devices.adminRoutes,
      ...reporting.adminRoutes,
      ...platform.adminRoutes,
    ],
  },
  {
    path: '/cloud',
    component: managementFrame,
    redirect: '/cloud/ops',
    meta: { console: 'cloud' },
    children: [...platform.cloudRoutes, { path: 'ec/tenant', redirect: '/cloud/tenant' }],
  },
  {
    path: '/agency',
    component: managementFrame,
    redirect: '/agency/team',
    meta: { console: 'agency' },
    children: reporting.agencyRoutes,
  },
  {
    path: '/seller',
    component: () => import('@/terminals/seller/WorkbenchLayout.vue'),
    redirect: '/seller/sell',
    meta: { console: 'seller' },
    children: terminals.sellerRoutes,
  },
  ...terminals.terminalRoutes,
  ...devices.maintainerRoutes,
  ...reporting.cockpitRoutes,
  {
    path: '/ec/admin',
    component: () => import('@/consoles/ec-admin/EcAdminLayout.vue'),
    redirect: '/ec/admin/dashboard',
    meta: { console: 'ec-admin' },
    children: [...commerce.ecAdminRoutes, ...visitorAdmin.ecAdminRoutes, ...intelligence.ecAdminRoutes],
  },
  { path: '/ec/platform', redirect: '/cloud/ec/overview' },
  { path: '/ec/platform/overview', redirect: '/cloud/ec/overview' },
  { path: '/ec/platform/tenant', redirect: '/cloud/tenant' },
  { path: '/ec/platform/package', redirect: '/cloud/ec/package' },
  { path: '/ec/platform/billing', redirect: '/cloud/ec/billing' },
  {
    path: '/ec/merchant',
    component: () => import('@/consoles/ec-merchant/EcMerchantLayout.vue'),
    redirect: '/ec/merchant/dashboard',
    meta: { console: 'ec-merchant' },
    children: commerce.merchantRoutes,
  },
]
