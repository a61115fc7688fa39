/*
 * Reads and changes the sale modes of one park, by month or by date.
 */
import { http } from '@/core/http'
import type { SaleModeDay, SaleModeWrite } from '@/core/records/saleModes'

export const saleModeApi = {
  calendar: (query: { scenicId: number; month: string }) =>
    http.list<SaleModeDay>('/api/v1/sale-mode/calendar', query),
  // The reply can be null, so check it before reading a field.
  current: (query: { scenicId: number; date: string }) =>
    http.get<SaleModeDay | null>('/api/v1/sale-mode/current', query),
  set: (body: SaleModeWrite) => http.post<{ affected?: number } | null>('/api/v1/sale-mode/set', body),
  // Several dates go in one request, in its body.
  remove: (body: { scenicId: number; dates: string[] }) =>
    http.post<unknown>('/api/v1/sale-mode/remove', body),
}
