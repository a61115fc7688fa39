import { fromTable } from '@/core/records/common'

/** The consoles that have an entry of their own, in the order in which the login pages name them. */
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

/** The kiosk signs in by itself: its paths have a console, but no entry in the registry. */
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

/** The console that a route belongs to: its own setting, else what the path's first segment says. */
export function consoleOfRoute(route?: RouteLike | null): RouteConsole {
  if (!route) return 'unified'
  if (route.meta?.console) return route.meta.console
  const path = (route.path ?? '').replace(/[?#].*$/, '')
  if (path.startsWith('/ec/h5')) return 'h5'
  const first = path.split('/').find(Boolean) ?? ''
  return fromTable(FIRST_SEGMENT, first) ?? 'unified'
}

export const loginPathOf = (key?: string): string => (!key || key === 'unified' ? '/login' : `/login/${key}`)

/** The login page for a path, chosen from the path alone, with the way back. */
export function loginRedirect(path: string): { path: string; query?: { redirect: string } } {
  const redirect = path.trim()
  if (!redirect) return { path: '/login' }
  return { path: loginPathOf(consoleOfRoute({ path: redirect })), query: { redirect } }
}

/** A way back is followed only when it is a path of this client: "//other.host" is not. */
export const isOwnPath = (target: unknown): target is string =>
  typeof target === 'string' && /^\/(?![/\\])/.test(target) && !/[\t\r\n]/.test(target)
