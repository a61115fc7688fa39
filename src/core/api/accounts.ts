import { at, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type {
  AssignableRoles,
  LoginResult,
  OperationManual,
  PasswordLogin,
  PasswordRecovery,
  SessionUser,
  SmsLogin,
  StaffAccount,
  StaffAccountWrite,
} from '@/core/records/accounts'
import type { Id, Page } from '@/core/records/common'

export const healthApi = {
  check: () => http.get<{ status: string }>('/api/v1/health'),
}

export const authApi = {
  login: (body: PasswordLogin) => http.post<LoginResult>('/api/v1/auth/login', body),
  loginBySms: (body: SmsLogin) => http.post<LoginResult>('/api/v1/auth/loginBySms', body),
  smsCode: (phone: string) =>
    http.post<{ tip?: string; phone?: string } | null>('/api/v1/auth/smsCode', undefined, {
      params: { phone },
    }),
  /** Nobody waits long to be signed out; a late end must not touch the next user's session. */
  logout: () => http.post<unknown>('/api/v1/auth/logout', {}, { timeout: 3000, renews: false }),
  me: () => http.get<SessionUser>('/api/v1/user/me'),
  changePassword: (body: object) => http.put<unknown>('/api/v1/user/password', body),
  recoverPassword: (body: PasswordRecovery) =>
    http.post<{ username?: string } | null>('/api/v1/auth/recover-password', body),
}

export const userManageApi = {
  roles: () => http.get<AssignableRoles | null>('/api/v1/user/manage/roles'),
  list: (query?: object) => http.get<Page<StaffAccount>>('/api/v1/user/manage/list', query),
  create: (body: StaffAccountWrite) => http.post<unknown>('/api/v1/user/manage/create', body),
  update: (body: StaffAccountWrite) => http.put<unknown>('/api/v1/user/manage/update', body),
  setStatus: (userId: Id, status: number) =>
    http.put<unknown>('/api/v1/user/manage/status', { userId, status }),
  resetPwd: (userId: Id, password: string) =>
    http.post<unknown>('/api/v1/user/manage/resetPwd', { userId, password }),
  manualUpload: (file: File, tenantId?: Id) =>
    http.post<unknown>(
      '/api/v1/user/manage/manual/upload' + (tenantId ? `?tenantId=${encodeURIComponent(tenantId)}` : ''),
      formOf({ file }),
    ),
  manualList: (tenantId?: Id) =>
    http.list<OperationManual>('/api/v1/user/manage/manual/list', { tenantId: tenantId || undefined }),
  manualDelete: (fileId: Id) => http.post<unknown>(at`/api/v1/user/manage/manual/${fileId}/delete`, {}),
}
