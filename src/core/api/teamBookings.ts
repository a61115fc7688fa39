import { at, http, keyed } from '@/core/http'
import type { Id, Page } from '@/core/records/common'
import type {
  TeamBookingDetail,
  TeamBookingQuery,
  TeamBookingRecord,
  TeamBookingSubmitRequest,
} from '@/core/records/teamBookings'

export const teamBookingApi = {
  adminList: (query: TeamBookingQuery) =>
    http.get<Page<TeamBookingRecord>>('/api/v1/team/booking/list', query),
  detail: (bookingId: Id) => http.get<TeamBookingDetail>(at`/api/v1/team/booking/${bookingId}`),
  confirm: (bookingId: Id, remark?: string) =>
    http.post<unknown>(at`/api/v1/team/booking/${bookingId}/confirm`, { remark: remark || null }),
  reject: (bookingId: Id, reason: string) =>
    http.post<unknown>(at`/api/v1/team/booking/${bookingId}/reject`, { reason }),
  submit: (body: TeamBookingSubmitRequest, key?: string) =>
    http.post<unknown>('/api/v1/team/booking/submit', body, keyed(key)),
  mine: (query: TeamBookingQuery) => http.get<Page<TeamBookingRecord>>('/api/v1/team/booking/mine', query),
  cancel: (bookingId: Id) => http.post<unknown>(at`/api/v1/team/booking/${bookingId}/cancel`),
}
