/*
 * Reads the rota by filter, by date range or for today, loads the staff and ticket types to choose
 * from, and saves or removes entries.
 */
import { apiPath, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  RotaEntry,
  RotaEntryWrite,
  RotaRange,
  RotaStaffOption,
  RotaTicketTypeOption,
  ScheduleToday,
} from '@/core/records/rota'

export const scheduleApi = {
  list: http.listOf<RotaEntry, { date?: string; staffName?: string }>('/api/v1/schedule/list'),
  range: (query: { from: string; to: string }) => http.get<RotaRange>('/api/v1/schedule/range', query),
  // `||` also turns an empty string or 0 into undefined, so neither is passed on as a park.
  staff: (scenicId?: Id) =>
    http.list<RotaStaffOption>('/api/v1/schedule/staff', { scenicId: scenicId || undefined }),
  ticketTypes: () => http.list<RotaTicketTypeOption>('/api/v1/schedule/ticketTypes'),
  myToday: () => http.get<ScheduleToday | null>('/api/v1/schedule/my-today'),
  // An entry with id 7 is sent by PUT to `/api/v1/schedule/7`; one with a missing, empty or 0 id
  // counts as new and is posted.
  save: (record: RotaEntryWrite) =>
    record.id
      ? http.put<unknown>(apiPath`/api/v1/schedule/${record.id}`, record)
      : http.post<unknown>('/api/v1/schedule', record),
  remove: (scheduleId: Id) => http.del<unknown>(apiPath`/api/v1/schedule/${scheduleId}`),
}
