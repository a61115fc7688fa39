import { at, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { Id, PageQuery } from '@/core/records/common'
import type { Device, DeviceOnlineStat, IdCardInfo, Surface, SurfaceBackground } from '@/core/records/devices'

export const deviceApi = {
  list: (query?: { type?: string } & Partial<PageQuery>) =>
    http.get<Device[] | null>('/api/v1/device/list', query),
  detail: (deviceId: Id) => http.get<unknown>(at`/api/v1/device/${deviceId}`),
  bind: (body: object) => http.post<unknown>('/api/v1/device/bind', body),
  heartbeat: (body: object) => http.post<unknown>('/api/v1/device/heartbeat', body),
  cmd: (body: object) => http.post<unknown>('/api/v1/device/cmd', body),
  ack: (body: object) => http.post<unknown>('/api/v1/device/cmd/ack', body),
  onlineStat: () => http.get<DeviceOnlineStat | null>('/api/v1/device/onlineStat'),
  activate: (body: object) => http.post<unknown>('/api/v1/device/activate', body),
  moduleOpen: (body: object) => http.post<unknown>('/api/v1/device/module/open', body),
  moduleList: (deviceId: Id) => http.get<unknown>('/api/v1/device/module/list', { deviceId }),
  moduleCatalog: () => http.get<unknown>('/api/v1/device/module/catalog'),
  types: () => http.get<unknown>('/api/v1/device/types'),
  save: <T extends object & { id?: Id | null }>(record: T) =>
    record.id
      ? http.put<unknown>(at`/api/v1/device/${record.id}`, record)
      : http.post<unknown>('/api/v1/device', record),
  remove: (deviceId: Id) => http.del<unknown>(at`/api/v1/device/${deviceId}`),
  importBatch: (body: object) => http.post<unknown>('/api/v1/device/import', body),
  readIdCard: (body: { idNo: string }) => http.post<IdCardInfo>('/api/v1/device/idcard/read', body),
  statusReport: (body: object) => http.post<unknown>('/api/v1/device/status/report', body),
  faultReport: (body: object) => http.post<unknown>('/api/v1/device/fault/report', body),
  faultRecover: (body: object) => http.post<unknown>('/api/v1/device/fault/recover', body),
  faultCatalog: () => http.get<unknown>('/api/v1/device/fault/catalog'),
  faultList: (query?: object) => http.get<unknown>('/api/v1/device/fault/list', query),
  monitor: () => http.get<unknown>('/api/v1/device/monitor'),
  scanOffline: () => http.post<unknown>('/api/v1/device/scan-offline', {}),
  versionLines: () => http.get<unknown>('/api/v1/device/version/lines'),
  versionCheck: (query?: object) => http.get<unknown>('/api/v1/device/version/check', query),
  versionPublish: (body: object) => http.post<unknown>('/api/v1/device/version/publish', body),
}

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

export const uiBackgroundApi = {
  upload: (surface: string, file: File, opacity?: number) =>
    http.post<unknown>('/api/v1/ui/bg/upload', formOf({ file, surface, opacity })),
  get: (surface: Surface) => http.get<SurfaceBackground | null>('/api/v1/ui/bg/get', { surface }),
  list: () => http.get<unknown>('/api/v1/ui/bg/list'),
  update: (surface: string, opacity: number, enabled: boolean) =>
    http.post<unknown>('/api/v1/ui/bg/update', undefined, { params: { surface, opacity, enabled } }),
  reset: (surface: string) => http.post<unknown>('/api/v1/ui/bg/reset', undefined, { params: { surface } }),
}
