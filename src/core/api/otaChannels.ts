/*
 * Typed calls that list, read, save, enable or disable, and remove OTA channels, each a single
 * request without state.
 */
import { apiPath, http } from '@/core/http'
import type { PartnerQuery } from '@/core/records/agencies'
import type { Id } from '@/core/records/common'
import type { OtaChannel, OtaChannelWrite } from '@/core/records/otaChannels'

export const otaApi = {
  list: http.listOf<OtaChannel, PartnerQuery>('/api/v1/ota/list'),
  detail: (otaId: Id) => http.get<OtaChannel>(apiPath`/api/v1/ota/${otaId}`),
  /** Creates a channel if there is no `id`. */
  save: (body: OtaChannelWrite & { id?: Id }) => http.post<unknown>('/api/v1/ota', body),
  // The status goes in the query string, and the explicit undefined keeps the body empty so that
  // `params` lands in the options argument.
  setStatus: (otaId: Id, status: number) =>
    http.post<unknown>(apiPath`/api/v1/ota/${otaId}/status`, undefined, { params: { status } }),
  remove: (otaId: Id) => http.post<unknown>(apiPath`/api/v1/ota/${otaId}/remove`),
}
