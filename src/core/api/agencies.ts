import { at, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { Id } from '@/core/records/common'

export const agencyApi = {
  list: (query?: object) => http.get<unknown>('/api/v1/agency/list', query),
  detail: (agencyId: Id) => http.get<unknown>(at`/api/v1/agency/${agencyId}`),
  save: (body: object) => http.post<unknown>('/api/v1/agency', body),
  setStatus: (agencyId: Id, status: number) =>
    http.post<unknown>(at`/api/v1/agency/${agencyId}/status`, undefined, { params: { status } }),
  uploadLicense: (agencyId: Id, file: File) =>
    http.post<unknown>(at`/api/v1/agency/${agencyId}/license`, formOf({ file })),
  remove: (agencyId: Id) => http.del<unknown>(at`/api/v1/agency/${agencyId}`),
}
