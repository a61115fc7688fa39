import { http } from '@/core/http'

export const deviceOfflineApi = {
  ticketSync: (query?: object) => http.get<unknown>('/api/v1/device/offline/ticket-sync', query),
  quota: (query?: object) => http.get<unknown>('/api/v1/device/offline/quota', query),
  upload: (body: object) => http.post<unknown>('/api/v1/device/offline/upload', body),
  assignQuota: (body: object) => http.post<unknown>('/api/v1/device/offline/quota/assign', body),
  pending: (query?: object) => http.get<unknown>('/api/v1/device/offline/pending', query),
  resolve: (body: object) => http.post<unknown>('/api/v1/device/offline/resolve', body),
}
