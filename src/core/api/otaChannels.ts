import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const otaApi = {
  list: (query?: object) => http.get<unknown>('/api/v1/ota/list', query),
  detail: (otaId: Id) => http.get<unknown>(at`/api/v1/ota/${otaId}`),
  save: (body: object) => http.post<unknown>('/api/v1/ota', body),
  setStatus: (otaId: Id, status: number) =>
    http.post<unknown>(at`/api/v1/ota/${otaId}/status`, undefined, { params: { status } }),
  remove: (otaId: Id) => http.post<unknown>(at`/api/v1/ota/${otaId}/remove`),
}
