import { http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const memberAccountApi = {
  open: (body: object) => http.post<unknown>('/api/v1/member/account/open', body),
  view: (userId: Id) => http.get<unknown>('/api/v1/member/account/view', { userId }),
  recharge: (body: object) => http.post<unknown>('/api/v1/member/account/recharge', body),
  pay: (body: object) => http.post<unknown>('/api/v1/member/account/pay', body),
  rollback: (body: object) => http.post<unknown>('/api/v1/member/account/pay/rollback', body),
  points: (body: object) => http.post<unknown>('/api/v1/member/account/points', body),
  adjust: (body: object) => http.post<unknown>('/api/v1/member/account/adjust', body),
  status: (body: object) => http.post<unknown>('/api/v1/member/account/status', body),
  page: (query?: object) => http.get<unknown>('/api/v1/member/account/page', query),
  ledger: (query?: object) => http.get<unknown>('/api/v1/member/account/ledger', query),
  summary: () => http.get<unknown>('/api/v1/member/account/summary'),
}
