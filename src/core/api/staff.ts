import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type { ScheduleToday } from '@/core/records/staff'

export const shiftApi = {
  open: (body: object = {}) => http.post<unknown>('/api/v1/shift/open', body),
  current: (operatorId?: Id) => http.get<unknown>('/api/v1/shift/current', { operatorId }),
  close: (body: object = {}) => http.post<unknown>('/api/v1/shift/close', body),
  history: (query?: object) => http.get<unknown>('/api/v1/shift/history', query),
}

export const scheduleApi = {
  list: (query?: object) => http.get<unknown>('/api/v1/schedule/list', query),
  range: (query?: object) => http.get<unknown>('/api/v1/schedule/range', query),
  staff: (scenicId?: Id) => http.get<unknown>('/api/v1/schedule/staff', { scenicId: scenicId || undefined }),
  ticketTypes: () => http.get<unknown>('/api/v1/schedule/ticketTypes'),
  myToday: () => http.get<ScheduleToday | null>('/api/v1/schedule/my-today'),
  save: <T extends object & { id?: Id | null }>(record: T) =>
    record.id
      ? http.put<unknown>(at`/api/v1/schedule/${record.id}`, record)
      : http.post<unknown>('/api/v1/schedule', record),
  remove: (scheduleId: Id) => http.del<unknown>(at`/api/v1/schedule/${scheduleId}`),
}
