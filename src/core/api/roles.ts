import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const roleApi = {
  list: (query?: object) => http.get<unknown>('/api/v1/role/list', query),
  create: (body: object) => http.post<unknown>('/api/v1/role/create', body),
  permissionCatalog: () => http.get<unknown>('/api/v1/permission/catalog'),
  rolePerms: (roleId: Id) => http.get<unknown>(at`/api/v1/role/${roleId}/permissions`),
  assignPerms: (roleId: Id, permissionIds: Id[]) =>
    http.put<unknown>(at`/api/v1/role/${roleId}/permissions`, { permissionIds }),
}
