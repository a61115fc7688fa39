/*
 * Lists the roles of the platform and its tenants, creates roles and replaces their permission
 * points. The platform's roles also serve as templates: a new tenant role with the same code
 * starts with a copy of their points. Accounts are tied to a role by its code and tenant, not by
 * `roleId`, which is why creation checks for duplicates within one tenant. Requests pass through
 * field readers first, and the handlers then apply the rules that concern more than one field or
 * record.
 */
import {
  DATA_SCOPES,
  type PermissionNode,
  type RoleRecord,
  type RoleWrite,
} from '../../src/core/records/roles'
import { permissionPoints } from '../accounts/permissions'
import { PLATFORM_TENANT_ID, roles, rolesOf, type Role } from '../accounts/roles'
import { users } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  arrayOf,
  matching,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  type Fields,
  type Reader,
} from '../core/input'
import { asAdded, filtered, recordFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import { tenantOf, tenants } from '../tenants/tenantBook'

/** Role codes that can't be created: PLATFORM_ADMIN passes every check, and VISITOR marks accounts without a role. */
const RESERVED = ['PLATFORM_ADMIN', 'VISITOR']

function view({ roleId, tenantId, name, code, dataScope, points }: Role, { scope }: Call): RoleRecord {
  // The code alone isn't enough, since two tenants may use the same one. Accounts without a tenant
  // count as the platform's.
  const holders = users(scope).where(
    (user) => user.roleCode === code && (user.tenantId ?? PLATFORM_TENANT_ID) === tenantId,
  )
  const tenantName = tenantId === PLATFORM_TENANT_ID ? '平台（云端）' : tenantOf(scope, tenantId)?.name
  const counts = { userCount: holders.length, permCount: points.length }
  return { roleId, name, code, tenantName, dataScope, status: 1, ...counts }
}

function list(call: Call): RoleRecord[] {
  const { tenantId } = call.query
  const owners = [
    PLATFORM_TENANT_ID,
    ...tenants(call)
      .all()
      .map((tenant) => tenant.tenantId),
  ]
  // The query holds text, so the numeric id is turned into text before it is compared. Without a
  // tenant in the query, the roles of all owners are listed.
  const rows = owners
    .filter((owner) => !tenantId || String(owner) === tenantId)
    .flatMap((owner) => rolesOf(call, owner))
  return filtered(rows, call, { search: ['name', 'code'], order: asAdded }).map((role) => view(role, call))
}

/**
 * The platform's id is accepted before the lookup because the tenant book is asked only for real
 * tenants; `list` adds the platform separately for the same reason.
 */
const owner: Reader<number> = (value, name, call) => {
  const tenantId = integer()(value, name, call)
  return tenantId === PLATFORM_TENANT_ID ? PLATFORM_TENANT_ID : tenants(call).get(tenantId).tenantId
}

const roleFields: Fields<RoleWrite> = {
  tenantId: withMessage('请选择租户', owner),
  code: withMessage(
    '角色编码须以大写字母开头，只含大写字母、数字和下划线',
    matching(/^[A-Z][A-Z0-9_]{0,39}$/),
  ),
  name: withMessage('请输入角色名称', text(40)),
  dataScope: oneOf(DATA_SCOPES),
  remark: optional(text(200)),
}

/** Creates a role. Accounts refer to its code, and their list shows its name, so both must be unique in the tenant. */
function create(call: Call) {
  const role = call.read(roleFields)
  const others = rolesOf(call, role.tenantId)
  if (RESERVED.includes(role.code)) refuse(`角色编码 ${role.code} 由平台保留，请换一个`)
  if (others.some(({ code }) => code === role.code)) refuse(`该租户已有编码为 ${role.code} 的角色`)
  if (others.some(({ name }) => name === role.name)) refuse(`该租户已有名为「${role.name}」的角色`)
  // For a role of the platform itself this finds nothing, as a role with the same code was refused
  // above. Such a role starts without points.
  const template = rolesOf(call, PLATFORM_TENANT_ID).find(({ code }) => code === role.code)
  // A new array, so that the role and its template don't share one list.
  const points = [...(template?.points ?? [])]
  const { roleId } = roles(call).add({ ...role, points })
  return { roleId, granted: points.length, fromPlatformTemplate: !!template }
}

/**
 * Accepts only ids in the current catalogue, so a page loaded before the catalogue changed can't
 * store a point that no longer exists.
 */
const point: Reader<number> = (value, name, call) => {
  const id = integer()(value, name, call)
  return permissionPoints.some((existing) => existing.id === id)
    ? id
    : refuse('权限目录已更新，请刷新页面后重试')
}

/** Administrators keep the rights that they need to give rights to others. */
function checkAdministrator({ code }: Role, points: number[]): void {
  // Comparing counts is enough only because `assign` passes known ids without duplicates: fewer
  // points than the catalogue then means that one is missing.
  if (code === 'PLATFORM_ADMIN' && points.length < permissionPoints.length) {
    refuse('平台运营始终拥有全部权限，不能减少')
  }
  // The catalogue must contain this code. The local `users` is a permission point and hides the
  // imported account records.
  const users = permissionPoints.find((existing) => existing.code === 'menu:system:user')!
  if (code === 'SCENIC_ADMIN' && !points.includes(users.id)) {
    refuse(`景区管理员须保留「${users.name}」，否则景区内无人能分配账号`)
  }
}

function assign(call: Call): void {
  const role = recordFrom(roles, call)
  const { permissionIds } = call.read({ permissionIds: arrayOf(point, 2000) })
  // Duplicates go before the check, or [3, 3] would count as two points there.
  const points = [...new Set(permissionIds)]
  checkAdministrator(role, points)
  // Set last, so that a refused request leaves the role as it was.
  role.points = points
}

const catalogue: PermissionNode[] = permissionPoints.map(({ needs: _, ...node }) => node)

export const roleArea: Area = allow('menu:cloud:role', {
  'GET /api/v1/role/list': list,
  'POST /api/v1/role/create': create,
  'GET /api/v1/permission/catalog': () => catalogue,
  'GET /api/v1/role/{roleId}/permissions': (call) => ({ permissionIds: recordFrom(roles, call).points }),
  'PUT /api/v1/role/{roleId}/permissions': assign,
})
