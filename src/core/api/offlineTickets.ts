/*
 * Calls for devices that sell or check tickets while offline: they fetch tickets and quota
 * beforehand, upload the collected transactions, and let pending ones be listed and resolved.
 * `pending` is a function built once by `http.pageOf` when the module loads.
 */
import { http, withRequestKey, type RequestOptions } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  OfflineDecision,
  OfflineQuota,
  OfflineQuotaAssignRequest,
  OfflineTicket,
  OfflineTx,
  OfflineUploadReply,
  PendingOfflineTx,
} from '@/core/records/offlineTickets'

export const deviceOfflineApi = {
  // `isLarge` comes after the spread, so a caller's options cannot switch it off; leaving
  // `options` out is fine, because spreading undefined adds nothing.
  ticketSync: (query: { deviceId?: Id; days: number }, options?: RequestOptions) =>
    http.list<OfflineTicket>('/api/v1/device/offline/ticket-sync', query, { ...options, isLarge: true }),
  quota: (query: { deviceId?: Id }, options?: RequestOptions) =>
    http.list<OfflineQuota>('/api/v1/device/offline/quota', query, options),
  upload: (body: { deviceId?: Id; items: readonly OfflineTx[] }) =>
    http.post<OfflineUploadReply>('/api/v1/device/offline/upload', body),
  // Replies with the total and the remaining quantity. Pass the same `key` again when repeating an
  // assignment, since none is made here.
  assignQuota: (body: OfflineQuotaAssignRequest, key?: string) =>
    http.post<{ totalQty: number; remainQty: number }>(
      '/api/v1/device/offline/quota/assign',
      body,
      withRequestKey(key),
    ),
  pending: http.pageOf<PendingOfflineTx>('/api/v1/device/offline/pending'),
  resolve: (body: OfflineDecision) => http.post<unknown>('/api/v1/device/offline/resolve', body),
}
