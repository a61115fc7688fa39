import { at, http } from '@/core/http'
import type { PartnerQuery } from '@/core/records/agencies'
import type { Id } from '@/core/records/common'
import type { OtaChannel, OtaChannelWrite } from '@/core/records/otaChannels'

export const otaApi = {
  list: http.listOf<OtaChannel, PartnerQuery>('/api/v1/ota/list'),
  detail: (otaId: Id) => http.get<OtaChannel>(at`/api/v1/ota/${otaId}`),
  /** Without an id it adds a channel. */
  save: (body: OtaChannelWrite & { id?: Id }) => http.post<unknown>('/api/v1/ota', body),
  setStatus: (otaId: Id, status: number) =>
    http.post<unknown>(at`/api/v1/ota/${otaId}/status`, undefined, { params: { status } }),
  remove: (otaId: Id) => http.post<unknown>(at`/api/v1/ota/${otaId}/remove`),
}
