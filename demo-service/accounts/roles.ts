import { ROLE_CODES, ROLES, type RoleCode } from '../../src/core/records/accounts'
import type { DataScope } from '../../src/core/records/roles'
import { platformWide, records, type Place } from '../core/world'
import { people } from './people'
import { codesHeld, permissionPoints, pointsFor, type Permission } from './permissions'

/** What a call can ask of its caller. */
export type Right = RoleCode | Permission

/** Who sells tickets, and who stands at a counter or looks after those who do. */
export const SELLERS = ['SELLER', 'INSPECTOR', 'SCENIC_ADMIN'] as const
export const COUNTER = [...SELLERS, 'LEADER', 'FINANCE'] as const

/** Whose roles these are when they are nobody's else. */
export const PLATFORM = 0

export interface Role {
  roleId: number
  /** 0 for the platform. */
  tenantId: number
  code: string
  name: string
  dataScope: DataScope
  remark?: string
  /** The points that are ticked in the tree. */
  points: number[]
}

/** What the platform's roles start with. The operator needs no code: the role alone passes every test. */
const GRANTED: Partial<Record<RoleCode, Permission[]>> = {
  FINANCE: [
    ...(['menu:dashboard', 'menu:report', 'menu:order:list', 'menu:order:refund'] as const),
    ...(['menu:ticket:shift', 'menu:agency', 'report:export', 'report:analysis'] as const),
  ],
  LEADER: ['menu:dashboard', 'menu:report', 'order:refund:custom'],
  SELLER: ['order:refund:full', 'order:exchange', 'card:activate'],
  INSPECTOR: ['card:activate'],
  AGENCY: ['menu:team:book'],
}

const isOfPlatform = (code: string) => code.startsWith('menu:cloud')

function startPoints(role: RoleCode): number[] {
  if (role === 'PLATFORM_ADMIN') return permissionPoints.map(({ id }) => id)
  if (role !== 'SCENIC_ADMIN') return pointsFor(GRANTED[role] ?? [])
  // The agencies' console has users of its own.
  const others = permissionPoints.filter(({ code }) => !isOfPlatform(code) && code !== 'menu:team:book')
  return others.map(({ id }) => id)
}

export const roles = platformWide(
  records<Role>(
    'roleId',
    () =>
      ROLE_CODES.map((code) => ({
        tenantId: PLATFORM,
        code,
        name: ROLES[code].label,
        dataScope: 4,
        remark: people.find(({ roleCode }) => roleCode === code)?.card.desc,
        points: startPoints(code),
      })),
    '角色不存在或已删除',
  ),
)

/** The roles of a tenant, or of the platform (0). A new tenant begins with those of the platform. */
export function rolesOf(place: Place, tenantId: number): Role[] {
  const table = roles(place)
  const own = table.where((role) => role.tenantId === tenantId)
  if (own.length) return own
  return table
    .where((role) => role.tenantId === PLATFORM && role.code !== 'PLATFORM_ADMIN')
    .map(({ roleId: _, ...role }) => table.add({ ...role, tenantId }))
}

interface Holder {
  tenantId: number | null
  roleCode: string
}

/** Visitors have none. */
export const roleOf = (place: Place, { tenantId, roleCode }: Holder): Role | undefined =>
  rolesOf(place, tenantId ?? PLATFORM).find(({ code }) => code === roleCode)

/** What somebody's role opens. The operator needs no code. */
export function permissionsOf(place: Place, user: Holder): string[] {
  if (user.roleCode === 'PLATFORM_ADMIN') return []
  const codes = codesHeld(roleOf(place, user)?.points ?? [])
  return user.tenantId === null ? codes : codes.filter((code) => !isOfPlatform(code))
}
