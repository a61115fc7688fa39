import { roleLabels, type RoleCode } from '@/core/records/accounts'
import { consoleOfRoute, isOwnPath } from '@/core/session/consoles'
import { consoleRegistry, type ConsoleEntry } from './registry'

export const labelOf = (role: string): string => roleLabels[role] ?? role

export const admits = ({ roles }: ConsoleEntry, role: string): boolean =>
  roles.length === 0 || roles.includes(role as RoleCode)

/** Why this entry turns a role away, and which one would let it in. */
export function refusalOf({ chip, roles }: ConsoleEntry, role: string): string {
  const other = Object.values(consoleRegistry).find((entry) => entry.roles.includes(role as RoleCode))
  const hint = other ? `，请改用「${other.chip}」入口` : ''
  const admitted = roles.map(labelOf).join(' / ')
  return `「${chip}」仅限 ${admitted} 登录；当前账号角色为「${labelOf(role)}」${hint}。`
}

interface Destination {
  redirect: unknown
  /** Where a demo account wants to go. */
  wanted?: string
  roleHome: string
}

/** Where a new session goes: the page asked for, the demo account's, the console's home, the role's. */
export function destinationOf(
  { key, home }: ConsoleEntry,
  { redirect, wanted, roleHome }: Destination,
): string {
  if (isOwnPath(redirect) && consoleOfRoute({ path: redirect }) === key) return redirect
  return wanted || home || roleHome
}

/** A demo account opens its own page, unless that belongs to another console than this entry. */
export const demoDestination = ({ key, home }: ConsoleEntry, to: string): string =>
  key === 'unified' || consoleOfRoute({ path: to }) === key ? to : home
