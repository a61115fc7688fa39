import { roleLabels, type RoleCode } from '@/core/records/accounts'
import { consoleOfRoute, isOwnPath } from '@/core/session/consoles'
import { consoleRegistry, type ConsoleEntry } from './registry'

export const labelOf = (role: string): string => roleLabels[role] ?? role

export const isAdmitted = ({ roles }: ConsoleEntry, role: string): boolean =>
  roles.length === 0 || roles.includes(role as RoleCode)

/** The message for a role that may not sign in here. It names the right login page for that role, if there is one. */
export function refusalMessage({ chip, roles }: ConsoleEntry, role: string): string {
  const rightEntry = Object.values(consoleRegistry).find((entry) => entry.roles.includes(role as RoleCode))
  const hint = rightEntry ? `，请改用「${rightEntry.chip}」入口` : ''
  const admitted = roles.map(labelOf).join(' / ')
  return `「${chip}」仅限 ${admitted} 登录；当前账号角色为「${labelOf(role)}」${hint}。`
}

interface Destination {
  /** The requested page, for which the user had to sign in. */
  redirect: unknown
  /** The page of a demo account. */
  demoPage?: string
  /** The home page of the user's role. */
  roleHome: string
}

/**
 * The page to open after signing in: the requested one, if it belongs to this console. Otherwise the page of the demo
 * account, the home page of the console, or that of the user's role.
 */
export function destinationOf(
  { key, home }: ConsoleEntry,
  { redirect, demoPage, roleHome }: Destination,
): string {
  if (isOwnPath(redirect) && consoleOfRoute({ path: redirect }) === key) return redirect
  return demoPage || home || roleHome
}

/** The page of a demo account. If it belongs to another console, this console's home page instead. */
export const demoDestination = ({ key, home }: ConsoleEntry, to: string): string =>
  key === 'unified' || consoleOfRoute({ path: to }) === key ? to : home
