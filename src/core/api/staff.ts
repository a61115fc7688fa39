/*
 * Manages staff accounts, their roles and passwords, and the operation manuals, which are uploaded
 * as files and listed per tenant.
 */
import { apiPath, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type {
  AssignableRoles,
  OperationManual,
  StaffAccount,
  StaffAccountWrite,
} from '@/core/records/accounts'
import type { Id } from '@/core/records/common'

/** These calls are not in `accounts.ts`, because every visitor's phone loads that file. */
export const userManageApi = {
  roles: () => http.get<AssignableRoles | null>('/api/v1/user/manage/roles'),
  list: http.pageOf<StaffAccount, { tenantId?: Id; keyword?: string; roleCode?: string; status?: number }>(
    '/api/v1/user/manage/list',
  ),
  create: (body: StaffAccountWrite) => http.post<unknown>('/api/v1/user/manage/create', body),
  // The path has no id, so the body must tell which account to change.
  update: (body: StaffAccountWrite) => http.put<unknown>('/api/v1/user/manage/update', body),
  setStatus: (userId: Id, status: number) =>
    http.put<unknown>('/api/v1/user/manage/status', { userId, status }),
  resetPwd: (userId: Id, password: string) =>
    http.post<unknown>('/api/v1/user/manage/resetPwd', { userId, password }),
  // The body is form data that holds just the file, so the tenant goes in the query string. It is
  // joined by hand and therefore encoded here: "a&b" becomes `?tenantId=a%26b`. Without a tenant
  // the path has no query.
  manualUpload: (file: File, tenantId?: Id) =>
    http.post<unknown>(
      '/api/v1/user/manage/manual/upload' + (tenantId ? `?tenantId=${encodeURIComponent(tenantId)}` : ''),
      formOf({ file }),
    ),
  manualList: (tenantId?: Id) =>
    http.list<OperationManual>('/api/v1/user/manage/manual/list', { tenantId: tenantId || undefined }),
  // Deletes by POST with an empty object as the body; the id stands in the middle of the path.
  manualDelete: (fileId: Id) => http.post<unknown>(apiPath`/api/v1/user/manage/manual/${fileId}/delete`, {}),
}
