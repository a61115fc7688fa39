import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const teamBookingApi = {
  adminList: (query?: object) => http.get<unknown>('/api/v1/team/booking/list', query),
  detail: (bookingId: Id) => http.get<unknown>(at`/api/v1/team/booking/${bookingId}`),
  confirm: (bookingId: Id, remark?: string) =>
    http.post<unknown>(at`/api/v1/team/booking/${bookingId}/confirm`, { remark: remark || null }),
  reject: (bookingId: Id, reason: string) =>
    http.post<unknown>(at`/api/v1/team/booking/${bookingId}/reject`, { reason }),
  submit: (body: object) => http.post<unknown>('/api/v1/team/booking/submit', body),
  mine: (query?: object) => http.get<unknown>('/api/v1/team/booking/mine', query),
  cancel: (bookingId: Id) => http.post<unknown>(at`/api/v1/team/booking/${bookingId}/cancel`),
}
