/*
 * Sends the requests for travel agencies. Apart from listing and saving, each call needs the id of
 * an existing agency. The reply to `save` may be null or lack the id, so callers must allow for
 * that.
 */
import { apiPath, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { AgencyWrite, PartnerQuery, TravelAgency } from '@/core/records/agencies'
import type { Id } from '@/core/records/common'

export const agencyApi = {
  list: http.listOf<TravelAgency, PartnerQuery>('/api/v1/agency/list'),
  detail: (agencyId: Id) => http.get<TravelAgency>(apiPath`/api/v1/agency/${agencyId}`),
  /** Creates an agency if there is no `id`. */
  save: (body: AgencyWrite & { id?: Id }) => http.post<{ id?: Id } | null>('/api/v1/agency', body),
  // The status is a request parameter; there is no body.
  setStatus: (agencyId: Id, status: number) =>
    http.post<unknown>(apiPath`/api/v1/agency/${agencyId}/status`, undefined, { params: { status } }),
  // Sent as a form, separately from the data in `save`.
  uploadLicense: (agencyId: Id, file: File) =>
    http.post<unknown>(apiPath`/api/v1/agency/${agencyId}/license`, formOf({ file })),
  remove: (agencyId: Id) => http.del<unknown>(apiPath`/api/v1/agency/${agencyId}`),
}
