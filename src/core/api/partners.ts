/*
 * Loosely typed calls for travel agencies, OTA channels and team bookings. Replies are `unknown`,
 * so callers must narrow them first. Ids are put into paths through the `at` template tag.
 */
import { at, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { Id } from '@/core/records/common'

export const agencyApi = {
  list: (query?: object) => http.get<unknown>('/api/v1/agency/list', query),
  detail: (agencyId: Id) => http.get<unknown>(at`/api/v1/agency/${agencyId}`),
  save: (body: object) => http.post<unknown>('/api/v1/agency', body),
  setStatus: (agencyId: Id, status: number) =>
    http.post<unknown>(at`/api/v1/agency/${agencyId}/status`, undefined, { params: { status } }),
  // The upload passes through `formOf` under the field name `file`, not as a JSON body.
  uploadLicense: (agencyId: Id, file: File) =>
    http.post<unknown>(at`/api/v1/agency/${agencyId}/license`, formOf({ file })),
  // Uses the DELETE method on the agency's own path, whereas `otaApi.remove` posts to a `/remove`
  // path.
  remove: (agencyId: Id) => http.del<unknown>(at`/api/v1/agency/${agencyId}`),
}

/**
 * Reaches the same paths as the typed `otaApi` in `otaChannels.ts`, so keep the two in step when a
 * path changes.
 */
export const otaApi = {
  list: (query?: object) => http.get<unknown>('/api/v1/ota/list', query),
  detail: (otaId: Id) => http.get<unknown>(at`/api/v1/ota/${otaId}`),
  save: (body: object) => http.post<unknown>('/api/v1/ota', body),
  setStatus: (otaId: Id, status: number) =>
    http.post<unknown>(at`/api/v1/ota/${otaId}/status`, undefined, { params: { status } }),
  remove: (otaId: Id) => http.post<unknown>(at`/api/v1/ota/${otaId}/remove`),
}

export const teamBookingApi = {
  adminList: (query?: object) => http.get<unknown>('/api/v1/team/booking/list', query),
  detail: (bookingId: Id) => http.get<unknown>(at`/api/v1/team/booking/${bookingId}`),
  // An omitted or empty remark becomes null. JSON drops undefined fields, so this keeps `remark`
  // in the body: an empty string is sent as `{"remark":null}`.
  confirm: (bookingId: Id, remark?: string) =>
    http.post<unknown>(at`/api/v1/team/booking/${bookingId}/confirm`, { remark: remark || null }),
  reject: (bookingId: Id, reason: string) =>
    http.post<unknown>(at`/api/v1/team/booking/${bookingId}/reject`, { reason }),
  submit: (body: object) => http.post<unknown>('/api/v1/team/booking/submit', body),
  mine: (query?: object) => http.get<unknown>('/api/v1/team/booking/mine', query),
  cancel: (bookingId: Id) => http.post<unknown>(at`/api/v1/team/booking/${bookingId}/cancel`),
}
