/*
 * Sends the requests for roles and their permissions, and hands back the service's replies without
 * storing them.
 */
import { apiPath, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type { PermissionNode, RoleCreated, RoleRecord, RoleWrite } from '@/core/records/roles'

export const roleApi = {
  list: http.listOf<RoleRecord, { tenantId?: Id; keyword?: string }>('/api/v1/role/list'),
  create: (body: RoleWrite) => http.post<RoleCreated | null>('/api/v1/role/create', body),
  permissionCatalog: () => http.list<PermissionNode>('/api/v1/permission/catalog'),
  // An empty, "." or ".." `roleId` makes `apiPath` throw at once, before a promise exists.
  rolePerms: (roleId: Id) =>
    http.get<{ permissionIds?: Id[] } | null>(apiPath`/api/v1/role/${roleId}/permissions`),
  // Uses the path and the `permissionIds` field that `rolePerms` reads.
  assignPerms: (roleId: Id, permissionIds: Id[]) =>
    http.put<unknown>(apiPath`/api/v1/role/${roleId}/permissions`, { permissionIds }),
}
