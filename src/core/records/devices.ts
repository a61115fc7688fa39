import { fromTable, type Id } from './common'

export const DEVICE_TYPES = {
  tripod: '三辊闸',
  flap: '翼闸',
  swing: '摆闸',
  simple_gate: '简易闸机',
  main_kiosk: '主机售取票机',
  handheld: '手持机',
  pc: '售票电脑',
  gate: '闸机',
  self: '自助售取票机',
  kiosk: '自助查询机',
  face: '人脸一体机',
  printer: '票据打印机',
  reader: '身份证阅读器',
  qr_reader: '二维码阅读器',
  camera: '摄像头',
  doc_cam: '高拍仪',
} as const

export type DeviceType = keyof typeof DEVICE_TYPES

/** Modules are the functions that can be turned on for a device. The service may have more. */
export const DEVICE_MODULE_CODES = [
  'sell',
  'print',
  'idcard',
  'shift',
  'pay',
  'report',
  'check',
  'face',
  'read',
] as const

export type DeviceModuleCode = (typeof DEVICE_MODULE_CODES)[number]

/** Modules that are preselected for a device type. */
export const DEFAULT_DEVICE_MODULES: Partial<Record<DeviceType, readonly DeviceModuleCode[]>> = {
  pc: ['sell', 'print', 'idcard', 'shift'],
  self: ['sell', 'pay', 'print', 'idcard'],
  main_kiosk: ['sell', 'pay', 'print', 'idcard'],
  kiosk: ['report'],
  handheld: ['check', 'idcard'],
  face: ['check', 'face'],
  reader: ['idcard', 'read'],
  printer: ['print'],
}

/** The preselected modules; "check" for types that aren't in the table, such as gates. */
export const defaultModulesOf = (type: string): DeviceModuleCode[] => [
  ...(fromTable(DEFAULT_DEVICE_MODULES, type) ?? (['check'] as const)),
]

export interface DeviceModule {
  moduleCode: string
  moduleName: string
}

/** The modules of an activated device. */
export interface DeviceModuleState {
  /** `status` is 1 if the module is on. */
  opened?: Array<{ moduleCode: string; status: number }>
}

/** State of the paper in a device's printer. */
export const PAPER_STATUS = { 0: '正常', 1: '少纸', 2: '缺纸', 3: '卡纸' } as const

export type PaperStatus = keyof typeof PAPER_STATUS

/** Apps that run on devices. Each has its own versions. */
export const VERSION_LINES = { checker: '检票端', kiosk: '售取票机', h5: '游客端' } as const

export type VersionLineCode = keyof typeof VERSION_LINES

/** Commands that the office can send to a device. This client's terminals only carry out "upgrade". */
export const DEVICE_COMMANDS = {
  restart: '重启',
  rebootApp: '重启应用',
  upgrade: '远程升级',
  sync: '同步数据',
  print: '测试打印',
} as const

export type DeviceCommandCode = keyof typeof DEVICE_COMMANDS

/** A registered device. */
export interface Device {
  deviceId: Id
  /** Serial number; screens show the device by it. */
  sn?: string
  deviceCode?: string
  /** Like "00:1A:2B:3C:4D:5E". */
  mac?: string
  /** A code of `DEVICE_TYPES`, or another one. */
  type: string
  typeDesc?: string
  location?: string
  /** The entrance at which the device stands; missing elsewhere. */
  gateId?: number
  /** When the device was put into service. */
  onlineTime?: string
  maintainer?: string
  maintainerPhone?: string
  brand?: string
  model?: string
  ip?: string
  fwVer?: string
  lastHeartbeat?: string
  online?: boolean
  statusDesc?: string
  /** In percent. */
  onlineRate?: number
  activated?: boolean
  macBound?: boolean
  moduleCount?: number
  /** Codes of the modules that are on. */
  modules?: string[]
  /** A code of `VERSION_LINES`. */
  productLine?: string
  /** A code of `PAPER_STATUS`. */
  paperStatus?: number
  paperStatusDesc?: string
  /** Sheets left, if known. */
  paperRemain?: number
  /** 1 if the printer works. */
  printerStatus?: number
  faultCode?: string
  faultName?: string
  lastFaultTime?: string
  lastReportTime?: string
}

/** Empty fields are left out. The service then clears them. */
export interface DeviceSaveRequest {
  /** Only for an existing device. */
  id?: Id
  type: string
  mac: string
  sn?: string
  location: string
  onlineTime?: string
  maintainer?: string
  brand?: string
  model?: string
  ip?: string
  fwVer?: string
}

/** A row of an import file. Missing values are empty texts. */
export type DeviceImportRow = Record<Exclude<keyof DeviceSaveRequest, 'id'>, string>

export interface DeviceImportResult {
  total: number
  success: number
  fail: number
  /** Refused rows; `line` is the row's number in the file. */
  failures: Array<{ line: number; type: string; mac: string; location: string; reason: string }>
}

/** Binds a MAC address to a device. No other device can then use it. */
export interface DeviceBindRequest {
  mac: string
  sn?: string
  type: string
  location?: string
}

export interface DeviceActivateRequest {
  deviceId: Id
  moduleCodes: string[]
}

export interface DeviceModuleSwitchRequest extends DeviceActivateRequest {
  enable: boolean
}

/** Sent by each device every 30 s, so that it counts as online. */
export interface DeviceHeartbeat {
  deviceId: Id
  fwVer?: string
  /**
   * Only the office sends it, even if empty, when it reports for a device. The response then has no commands,
   * so that the device itself gets them.
   */
  ip?: string
}

export interface HeartbeatReply {
  pendingCmds?: Array<{ cmdId?: Id; cmd: string; params?: string | null }>
}

export interface DeviceCommandRequest {
  deviceId: Id
  cmd: DeviceCommandCode
  /** JSON text. The client doesn't check it. */
  params?: string | null
}

/** Sent by a device after it has carried out a command. */
export interface DeviceCommandAck {
  cmdId: Id
  success: boolean
  resultMsg?: string
}

/** State of a device. Values that it can't measure are left out. */
export interface DeviceStatusReport {
  deviceId: Id
  paperStatus: PaperStatus
  /** Sheets left, if the device counts them. */
  paperRemain?: number
  /** 1 working, 0 faulty. */
  printerStatus: 0 | 1
  /** In percent, like the two below. */
  cpuRate?: number
  memRate?: number
  diskRate?: number
  /** In degrees Celsius. */
  temperature?: number
  /** Signal strength in dBm, like -60. */
  netRssi?: number
}

export interface DeviceFaultReport {
  deviceId: Id | null
  faultCode: string
  detail: string | null
  paperStatus: PaperStatus | null
  /** The service creates a repair order at once. */
  autoDispatch: true
}

export interface FaultCatalogEntry {
  code: string
  name: string
  levelDesc: string
  /** What staff on site should do. */
  advice: string
}

export const FAULT_STATUS = { 0: '未处理', 1: '已派单', 2: '处理中', 3: '已恢复' } as const

/** Who reported an alarm. Any other code means the device itself. */
export const FAULT_SOURCES = { SYSTEM: '系统检测', MANUAL: '人工登记' } as const

/** An alarm of a device. */
export interface FaultRecord {
  faultId: Id
  faultCode: string
  faultName: string
  /** From 1 to 3, the most severe. */
  level: number
  levelDesc: string
  deviceId: Id
  deviceSn?: string
  deviceTypeDesc?: string
  location?: string
  detail?: string
  /** A code of `FAULT_SOURCES`, or another one for the device itself. */
  source: string
  reportTime: string
  /** A code of `FAULT_STATUS`. */
  status: number
  statusDesc: string
}

export interface FaultQuery {
  status?: number
  paperOnly?: boolean
  limit?: number
}

export interface FaultRecoverRequest {
  deviceId: Id
  faultCode: string
  note: string
}

/** Missing counts are 0. */
export interface DeviceMonitorSummary {
  total?: number
  online?: number
  offline?: number
  /** A device without a heartbeat for this long is offline; 90 if missing. */
  offlineThresholdSeconds?: number
  fault?: number
  paperAlarm?: number
  /** Repair orders that aren't closed yet. */
  repairing?: number
  offlineList?: Device[]
  faultList?: Device[]
  paperList?: Device[]
}

export interface VersionCheck {
  line: VersionLineCode
  /** Version code of the installed app. */
  versionCode: number
}

/** The newest version of an app. Any field may be missing. */
export interface VersionCheckReply {
  latestVersion?: string
  apkUrl?: string
  /** True if the update can't be postponed. */
  force?: boolean
  hasUpdate?: boolean
}

/** The current version of an app. */
export interface VersionLine {
  line: VersionLineCode
  lineName: string
  version?: string
  versionCode?: number
  force?: boolean
  releasedAt?: string
  apkUrl?: string
}

export interface VersionPublishRequest {
  line: VersionLineCode
  version: string
  versionCode: number
  apkUrl: string | null
  force: boolean
  remark: string | null
}

/** All devices of the tenant. The keys of the maps are type codes. */
export interface DeviceOnlineStat {
  total?: number
  online?: number
  offline?: number
  byType?: Record<string, number>
  onlineByType?: Record<string, number>
}

/** The devices of one type. */
export interface DeviceKindCount {
  label?: string
  /** If `label` is missing, `name` replaces it, else `type`. */
  name?: string
  type?: string
  total?: number
  /** Replaces a missing `total`. */
  count?: number
  online?: number
}

/** Services send device counts as a list of types, or as maps by type. */
export type DeviceCountsReply =
  DeviceKindCount[] | (DeviceOnlineStat & { totalByType?: Record<string, number> }) | null | undefined

/** Data that a reader gets from an ID card. */
export interface IdCardInfo {
  name: string
  idNo: string
  gender?: string
  age?: number
}
