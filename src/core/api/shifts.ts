/*
 * Opens and closes shifts, and reads the current and past ones.
 */
import { http, withRequestKey } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  ShiftCloseRequest,
  ShiftCloseResult,
  ShiftOpenRequest,
  ShiftSummary,
} from '@/core/records/shifts'

export const shiftApi = {
  open: (body: ShiftOpenRequest = {}) => http.post<unknown>('/api/v1/shift/open', body),
  current: (operatorId?: Id) => http.get<ShiftSummary | null>('/api/v1/shift/current', { operatorId }),
  // To repeat a close after a lost reply, pass the same `key`, so that it isn't carried out twice.
  // Without a key no such header is sent.
  close: (body: ShiftCloseRequest = {}, key?: string) =>
    http.post<ShiftCloseResult>('/api/v1/shift/close', body, withRequestKey(key)),
  history: http.listOf<ShiftSummary, { date?: string }>('/api/v1/shift/history'),
}
