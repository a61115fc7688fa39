import { fromTable } from '@/core/records/common'

/** Consoles with a login page of their own; "unified" is the shared one. */
export const CONSOLE_KEYS = [
  'unified',
  'admin',
  'cloud',
  'seller',
  'gate',
  'cockpit',
  'agency',
  'ec-admin',
  'ec-merchant',
  'h5',
  'checker',
  'handheld',
  'repair',
] as const

export type ConsoleKey = (typeof CONSOLE_KEYS)[number]

/** A route can also belong to the kiosk, which signs in by itself and has no login page of its own. */
export type RouteConsole = ConsoleKey | 'kiosk'

const FIRST_SEGMENT: Readonly<Record<string, RouteConsole>> = {
  h5: 'h5',
  ec: 'ec-admin',
  repair: 'repair',
  checker: 'checker',
  kiosk: 'kiosk',
  handheld: 'handheld',
  seller: 'seller',
  gate: 'gate',
  cockpit: 'cockpit',
  agency: 'agency',
}

export interface RouteLike {
  path?: string
  meta?: { console?: RouteConsole }
}

/** The console of a route: its `meta.console`, or the one of the path's first segment. */
export function consoleOfRoute(route?: RouteLike | null): RouteConsole {
  if (!route) return 'unified'
  if (route.meta?.console) return route.meta.console
  const path = (route.path ?? '').replace(/[?#].*$/, '')
  if (path.startsWith('/ec/h5')) return 'h5'
  const first = path.split('/').find(Boolean) ?? ''
  return fromTable(FIRST_SEGMENT, first) ?? 'unified'
}

export const loginPathOf = (key?: string): string => (!key || key === 'unified' ? '/login' : `/login/${key}`)

/** The login page for a path. `redirect` brings the user back to the path after signing in. */
export function loginRedirect(path: string): { path: string; query?: { redirect: string } } {
  const redirect = path.trim()
  if (!redirect) return { path: '/login' }
  return { path: loginPathOf(consoleOfRoute({ path: redirect })), query: { redirect } }
}

/** Whether a `redirect` is a path of this client. "//other.host" isn't: it would open another site. */
export const isOwnPath = (target: unknown): target is string =>
  typeof target === 'string' && /^\/(?![/\\])/.test(target) && !/[\t\r\n]/.test(target)
