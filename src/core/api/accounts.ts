import { http, type RequestOptions } from '@/core/http'
import type {
  LoginResult,
  PasswordLogin,
  PasswordRecovery,
  SessionUser,
  SmsLogin,
} from '@/core/records/accounts'

export const healthApi = {
  check: (options?: RequestOptions) => http.get<{ status: string }>('/api/v1/health', undefined, options),
}

export const authApi = {
  login: (body: PasswordLogin) => http.post<LoginResult>('/api/v1/auth/login', body),
  loginBySms: (body: SmsLogin) => http.post<LoginResult>('/api/v1/auth/loginBySms', body),
  smsCode: (phone: string) =>
    http.post<{ tip?: string; phone?: string } | null>('/api/v1/auth/smsCode', undefined, {
      params: { phone },
    }),
  /**
   * Gives up after 3 s, so that signing out stays quick. Neither renews nor ends the session, because the next
   * user may have signed in meanwhile.
   */
  logout: () => http.post<unknown>('/api/v1/auth/logout', {}, { timeout: 3000, affectsSession: false }),
  me: () => http.get<SessionUser>('/api/v1/user/me'),
  changePassword: (body: object) => http.put<unknown>('/api/v1/user/password', body),
  recoverPassword: (body: PasswordRecovery) =>
    http.post<{ username?: string } | null>('/api/v1/auth/recover-password', body),
}
