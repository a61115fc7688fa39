import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const repairOrderApi = {
  dispatch: (body: object) => http.post<unknown>('/api/v1/device/repair/dispatch', body),
  list: (query?: object) => http.get<unknown>('/api/v1/device/repair/list', query),
  board: () => http.get<unknown>('/api/v1/device/repair/board'),
  detail: (orderId: Id) => http.get<unknown>(at`/api/v1/device/repair/${orderId}`),
  logs: (orderId: Id) => http.get<unknown>(at`/api/v1/device/repair/${orderId}/logs`),
  verify: (orderId: Id, body: object) =>
    http.post<unknown>(at`/api/v1/device/repair/${orderId}/verify`, body),
  cancel: (orderId: Id, body: object = {}) =>
    http.post<unknown>(at`/api/v1/device/repair/${orderId}/cancel`, body),
  mine: (query?: object) => http.get<unknown>('/api/v1/device/repair/mine', query),
  confirm: (orderId: Id, body: object = {}) =>
    http.post<unknown>(at`/api/v1/device/repair/${orderId}/confirm`, body),
  report: (orderId: Id, body: object) =>
    http.post<unknown>(at`/api/v1/device/repair/${orderId}/report`, body),
}

export const repairStaffApi = {
  staffList: () => http.get<unknown>('/api/v1/repair/staff/list'),
  staffSave: (body: object) => http.post<unknown>('/api/v1/repair/staff/save', body),
  staffDelete: (staffId: Id) => http.post<unknown>(at`/api/v1/repair/staff/${staffId}/delete`),
  urge: (orderId: Id, body: object = {}) =>
    http.post<unknown>(at`/api/v1/repair/order/${orderId}/urge`, body),
  evaluateOf: (orderId: Id) => http.get<unknown>(at`/api/v1/repair/order/${orderId}/evaluate`),
  evaluate: (orderId: Id, body: object) =>
    http.post<unknown>(at`/api/v1/repair/order/${orderId}/evaluate`, body),
  stats: (query?: object) => http.get<unknown>('/api/v1/repair/report/staff', query),
  exportCsv: (query?: object) => http.get<unknown>('/api/v1/repair/report/staff/export', query),
}
