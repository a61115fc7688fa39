import type { RouteRecordRaw } from 'vue-router'

type LoadRoutes = () => Promise<{ routes: RouteRecordRaw[] }>

declare module 'vue-router' {
  interface RouteMeta {
    /** Marks a placeholder. On first use, the router loads these routes, and replaces the placeholder by them. */
    loadRoutes?: LoadRoutes
  }
}

const lazyRoutes = (path: string, loadRoutes: LoadRoutes): RouteRecordRaw => ({
  path: `${path}/:rest(.*)*`,
  name: path,
  meta: { loadRoutes },
  children: [],
})

/** The consoles. The routes of each are in a file of its own, which is loaded with its first page. */
export const staffRoutes: RouteRecordRaw[] = [
  lazyRoutes('/admin', () => import('./staff/admin')),
  lazyRoutes('/cloud', () => import('./staff/cloud')),
  lazyRoutes('/agency', () => import('./staff/agency')),
  lazyRoutes('/seller', () => import('./staff/seller')),
  lazyRoutes('/:terminal(gate|checker|handheld|kiosk)', () => import('@/terminals/terminalRoutes')),
  lazyRoutes('/repair', () => import('@/devices/repairRoutes')),
  lazyRoutes('/cockpit', () => import('@/reporting/cockpitRoutes')),
  lazyRoutes('/ec/admin', () => import('./staff/ecAdmin')),
  lazyRoutes('/ec/merchant', () => import('./staff/ecMerchant')),
  { path: '/ec/platform', redirect: '/cloud/ec/overview' },
  { path: '/ec/platform/overview', redirect: '/cloud/ec/overview' },
  { path: '/ec/platform/tenant', redirect: '/cloud/tenant' },
  { path: '/ec/platform/package', redirect: '/cloud/ec/package' },
  { path: '/ec/platform/billing', redirect: '/cloud/ec/billing' },
]
