/*
 * Handles team bookings from both sides: a visitor submits, lists and cancels their own, while an
 * administrator lists them and confirms or rejects one.
 */
import { apiPath, http, withRequestKey } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  TeamBookingDetail,
  TeamBookingQuery,
  TeamBookingRecord,
  TeamBookingSubmitRequest,
} from '@/core/records/teamBookings'

export const teamBookingApi = {
  adminList: http.pageOf<TeamBookingRecord, TeamBookingQuery>('/api/v1/team/booking/list'),
  detail: (bookingId: Id) => http.get<TeamBookingDetail>(apiPath`/api/v1/team/booking/${bookingId}`),
  // An empty remark becomes null rather than undefined, because JSON leaves out undefined fields
  // and the service would get no `remark` at all.
  confirm: (bookingId: Id, remark?: string) =>
    http.post<unknown>(apiPath`/api/v1/team/booking/${bookingId}/confirm`, { remark: remark || null }),
  reject: (bookingId: Id, reason: string) =>
    http.post<unknown>(apiPath`/api/v1/team/booking/${bookingId}/reject`, { reason }),
  // Keep the key for a repeated submit, so that a lost reply doesn't lead to a second booking.
  submit: (body: TeamBookingSubmitRequest, key?: string) =>
    http.post<unknown>('/api/v1/team/booking/submit', body, withRequestKey(key)),
  mine: http.pageOf<TeamBookingRecord, TeamBookingQuery>('/api/v1/team/booking/mine'),
  cancel: (bookingId: Id) => http.post<unknown>(apiPath`/api/v1/team/booking/${bookingId}/cancel`),
}
