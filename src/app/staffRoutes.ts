import type { RouteRecordRaw } from 'vue-router'

type Table = () => Promise<{ routes: RouteRecordRaw[] }>

declare module 'vue-router' {
  interface RouteMeta {
    /** This route only stands for others, which the router fetches and puts in its place. */
    table?: Table
  }
}

const later = (path: string, table: Table): RouteRecordRaw => ({
  path: `${path}/:rest(.*)*`,
  name: path,
  meta: { table },
  children: [],
})

/**
 * The consoles, each with its own table of paths, which grows with every screen and is fetched for the
 * first of them.
 */
export const staffRoutes: RouteRecordRaw[] = [
  later('/admin', () => import('./staff/admin')),
  later('/cloud', () => import('./staff/cloud')),
  later('/agency', () => import('./staff/agency')),
  later('/seller', () => import('./staff/seller')),
  later('/:terminal(gate|checker|handheld|kiosk)', () => import('@/terminals/terminalRoutes')),
  later('/repair', () => import('@/devices/repairRoutes')),
  later('/cockpit', () => import('@/reporting/cockpitRoutes')),
  later('/ec/admin', () => import('./staff/ecAdmin')),
  later('/ec/merchant', () => import('./staff/ecMerchant')),
  { path: '/ec/platform', redirect: '/cloud/ec/overview' },
  { path: '/ec/platform/overview', redirect: '/cloud/ec/overview' },
  { path: '/ec/platform/tenant', redirect: '/cloud/tenant' },
  { path: '/ec/platform/package', redirect: '/cloud/ec/package' },
  { path: '/ec/platform/billing', redirect: '/cloud/ec/billing' },
]
