import { apiPath, http, withRequestKey } from '@/core/http'
import type { Id, PageQuery } from '@/core/records/common'
import type {
  Device,
  DeviceActivateRequest,
  DeviceBindRequest,
  DeviceCommandAck,
  DeviceCommandRequest,
  DeviceFaultReport,
  DeviceHeartbeat,
  DeviceImportResult,
  DeviceImportRow,
  DeviceModule,
  DeviceModuleState,
  DeviceModuleSwitchRequest,
  DeviceMonitorSummary,
  DeviceOnlineStat,
  DeviceSaveRequest,
  DeviceStatusReport,
  FaultCatalogEntry,
  FaultQuery,
  FaultRecord,
  FaultRecoverRequest,
  HeartbeatReply,
  IdCardInfo,
  VersionCheck,
  VersionCheckReply,
  VersionLine,
  VersionPublishRequest,
} from '@/core/records/devices'

export const deviceApi = {
  list: http.listOf<Device, { type?: string } & Partial<PageQuery>>('/api/v1/device/list'),
  detail: (deviceId: Id) => http.get<unknown>(apiPath`/api/v1/device/${deviceId}`),
  bind: (body: DeviceBindRequest) => http.post<unknown>('/api/v1/device/bind', body),
  heartbeat: (body: DeviceHeartbeat) => http.post<HeartbeatReply | null>('/api/v1/device/heartbeat', body),
  cmd: (body: DeviceCommandRequest, key?: string) =>
    http.post<{ cmdId: Id; tip?: string }>('/api/v1/device/cmd', body, withRequestKey(key)),
  ack: (body: DeviceCommandAck) => http.post<unknown>('/api/v1/device/cmd/ack', body),
  onlineStat: () => http.get<DeviceOnlineStat | null>('/api/v1/device/onlineStat'),
  activate: (body: DeviceActivateRequest) =>
    http.post<{ tip?: string } | null>('/api/v1/device/activate', body),
  moduleOpen: (body: DeviceModuleSwitchRequest) => http.post<unknown>('/api/v1/device/module/open', body),
  moduleList: (deviceId: Id) =>
    http.get<DeviceModuleState | null>('/api/v1/device/module/list', { deviceId }),
  moduleCatalog: () => http.list<DeviceModule>('/api/v1/device/module/catalog'),
  types: () => http.list<{ code: string; name: string }>('/api/v1/device/types'),
  save: (record: DeviceSaveRequest) =>
    record.id
      ? http.put<unknown>(apiPath`/api/v1/device/${record.id}`, record)
      : http.post<unknown>('/api/v1/device', record),
  remove: (deviceId: Id) => http.del<unknown>(apiPath`/api/v1/device/${deviceId}`),
  importBatch: (rows: DeviceImportRow[]) =>
    http.post<Partial<DeviceImportResult> | null>('/api/v1/device/import', rows),
  /** Times out early: a form is waiting for the card, and the user can fill it in by hand instead. */
  readIdCard: (body: { idNo: string }) =>
    http.post<IdCardInfo>('/api/v1/device/idcard/read', body, { timeout: 15_000 }),
  statusReport: (body: DeviceStatusReport) => http.post<unknown>('/api/v1/device/status/report', body),
  faultReport: (body: DeviceFaultReport) =>
    http.post<{ tip?: string } | null>('/api/v1/device/fault/report', body),
  faultRecover: (body: FaultRecoverRequest) => http.post<unknown>('/api/v1/device/fault/recover', body),
  faultCatalog: () => http.list<FaultCatalogEntry>('/api/v1/device/fault/catalog'),
  faultList: http.listOf<FaultRecord, FaultQuery>('/api/v1/device/fault/list'),
  monitor: () => http.get<DeviceMonitorSummary | null>('/api/v1/device/monitor'),
  scanOffline: () => http.post<unknown>('/api/v1/device/scan-offline', {}),
  versionLines: () => http.list<VersionLine>('/api/v1/device/version/lines'),
  versionCheck: (query: VersionCheck) => http.get<VersionCheckReply>('/api/v1/device/version/check', query),
  versionPublish: (body: VersionPublishRequest) => http.post<unknown>('/api/v1/device/version/publish', body),
}
