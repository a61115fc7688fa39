import { ROLE_CODES, ROLES, type RoleCode } from '../../src/core/records/accounts'
import type { DataScope } from '../../src/core/records/roles'
import { platformWide, records, type ScopeOrCall } from '../core/world'
import { people } from './people'
import { codesFor, permissionPoints, pointsFor, type Permission } from './permissions'

/** A role or permission code that a call can require. */
export type Right = RoleCode | Permission

/** Roles that sell tickets, and those that also work at a counter or supervise it. */
export const SELLER_ROLES = ['SELLER', 'INSPECTOR', 'SCENIC_ADMIN'] as const
export const COUNTER_ROLES = [...SELLER_ROLES, 'LEADER', 'FINANCE'] as const

/** Roles of users who belong to a park, but aren't its staff. */
export const OUTSIDE_ROLES: readonly string[] = ['VISITOR', 'MERCHANT', 'AGENCY', 'KIOSK']

/** The tenant id of roles that belong to the platform. */
export const PLATFORM_TENANT_ID = 0

export interface Role {
  roleId: number
  /** 0 for the platform. */
  tenantId: number
  code: string
  name: string
  dataScope: DataScope
  remark?: string
  /** Ids of the role's permission points. */
  points: number[]
}

/** The initial permissions of built-in roles. PLATFORM_ADMIN needs none: the role itself passes every check. */
const GRANTED: Partial<Record<RoleCode, Permission[]>> = {
  FINANCE: [
    'menu:dashboard',
    'menu:report',
    'menu:order:list',
    'menu:order:refund',
    'menu:ticket:shift',
    'menu:agency',
    'report:export',
    'report:analysis',
  ],
  LEADER: ['menu:dashboard', 'menu:report', 'order:refund:custom'],
  SELLER: ['order:refund:full', 'order:exchange', 'card:activate'],
  INSPECTOR: ['card:activate'],
  AGENCY: ['menu:team:book'],
}

const isOfPlatform = (code: string) => code.startsWith('menu:cloud')

function initialPoints(role: RoleCode): number[] {
  if (role === 'PLATFORM_ADMIN') return permissionPoints.map(({ id }) => id)
  if (role !== 'SCENIC_ADMIN') return pointsFor(GRANTED[role] ?? [])
  // Team bookings belong to the agencies' console, which park administrators don't use.
  const others = permissionPoints.filter(({ code }) => !isOfPlatform(code) && code !== 'menu:team:book')
  return others.map(({ id }) => id)
}

export const roles = platformWide(
  records<Role>(
    'roleId',
    () =>
      ROLE_CODES.map((code) => ({
        tenantId: PLATFORM_TENANT_ID,
        code,
        name: ROLES[code].label,
        dataScope: 4,
        remark: people.find(({ roleCode }) => roleCode === code)?.card.desc,
        points: initialPoints(code),
      })),
    '角色不存在或已删除',
  ),
)

/** The roles of a tenant, or of the platform (0). A new tenant gets copies of the platform's roles. */
export function rolesOf(scopeOrCall: ScopeOrCall, tenantId: number): Role[] {
  const table = roles(scopeOrCall)
  const tenantRoles = table.where((role) => role.tenantId === tenantId)
  if (tenantRoles.length) return tenantRoles
  return table
    .where((role) => role.tenantId === PLATFORM_TENANT_ID && role.code !== 'PLATFORM_ADMIN')
    .map(({ roleId: _, ...role }) => table.add({ ...role, tenantId }))
}

interface RoleHolder {
  tenantId: number | null
  roleCode: string
}

/** Undefined for visitors, who have no role record. */
export const roleOf = (scopeOrCall: ScopeOrCall, { tenantId, roleCode }: RoleHolder): Role | undefined =>
  rolesOf(scopeOrCall, tenantId ?? PLATFORM_TENANT_ID).find(({ code }) => code === roleCode)

/** The permission codes of a user. Empty for the platform operator, who passes every check without them. */
export function permissionsOf(scopeOrCall: ScopeOrCall, user: RoleHolder): string[] {
  if (user.roleCode === 'PLATFORM_ADMIN') return []
  const codes = codesFor(roleOf(scopeOrCall, user)?.points ?? [])
  return user.tenantId === null ? codes : codes.filter((code) => !isOfPlatform(code))
}
