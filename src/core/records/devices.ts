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

/** What a device can be allowed to do. The service names them, and may know more. */
export const DEVICE_MODULE_CODES = [
  ...(['sell', 'print', 'idcard', 'shift', 'pay', 'report', 'check', 'face', 'read'] as const),
]

export type DeviceModuleCode = (typeof DEVICE_MODULE_CODES)[number]

/** What a device of a type usually does. */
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

/** For a type that the table doesn't name, gates among them, it is checking. */
export const usualModules = (type: string): DeviceModuleCode[] => [
  ...(fromTable(DEFAULT_DEVICE_MODULES, type) ?? (['check'] as const)),
]

export interface DeviceModule {
  moduleCode: string
  moduleName: string
}

/** The modules of an activated device. */
export interface DeviceModuleState {
  /** On with status 1. */
  opened?: Array<{ moduleCode: string; status: number }>
}

/** Whether a device has paper left to print on. */
export const PAPER_STATUS = { 0: '正常', 1: '少纸', 2: '缺纸', 3: '卡纸' } as const

export type PaperStatus = keyof typeof PAPER_STATUS

/** The applications that devices run, each with versions of its own. */
export const VERSION_LINES = { checker: '检票端', kiosk: '售取票机', h5: '游客端' } as const

export type VersionLineCode = keyof typeof VERSION_LINES

/** What the office can ask of a device. This client's terminals act on "upgrade" alone. */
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
  /** The name under which screens show the device. */
  sn?: string
  deviceCode?: string
  /** Upper case, with colons. */
  mac?: string
  /** The service may know more types than `DEVICE_TYPES`. */
  type: string
  typeDesc?: string
  location?: string
  /** The entrance of the scenic area at which the device stands. */
  gateId?: number
  /** When it was put into service. */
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
  /** Percent. */
  onlineRate?: number
  activated?: boolean
  macBound?: boolean
  moduleCount?: number
  modules?: string[]
  /** A code of `VERSION_LINES`. */
  productLine?: string
  /** A code of `PAPER_STATUS`. */
  paperStatus?: number
  paperStatusDesc?: string
  /** Sheets left, when known. */
  paperRemain?: number
  /** 1 when the printer is in order. */
  printerStatus?: number
  faultCode?: string
  faultName?: string
  lastFaultTime?: string
  lastReportTime?: string
}

/** An empty field is left out, and cleared. */
export interface DeviceSaveRequest {
  /** Of a device that exists already. */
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

/** A line of a sheet with devices; what the sheet doesn't say is empty. */
export type DeviceImportRow = Record<Exclude<keyof DeviceSaveRequest, 'id'>, string>

export interface DeviceImportResult {
  total: number
  success: number
  fail: number
  /** The refused rows by their lines in the sheet. */
  failures: Array<{ line: number; type: string; mac: string; location: string; reason: string }>
}

/** Ties a device to its hardware: no other device of the platform can have the address then. */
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

/** The sign of life that a device gives every 30 s. */
export interface DeviceHeartbeat {
  deviceId: Id
  fwVer?: string
  /**
   * Sent, even if empty, by the office alone when it reports in the device's name. Such a heartbeat leaves the
   * commands to the device.
   */
  ip?: string
}

export interface HeartbeatReply {
  pendingCmds?: Array<{ cmdId?: Id; cmd: string; params?: string | null }>
}

export interface DeviceCommandRequest {
  deviceId: Id
  cmd: DeviceCommandCode
  /** Meant to hold JSON. */
  params?: string | null
}

/** The receipt of a device that carries commands out. */
export interface DeviceCommandAck {
  cmdId: Id
  success: boolean
  resultMsg?: string
}

/** How a device is doing. What a machine can't measure is left out. */
export interface DeviceStatusReport {
  deviceId: Id
  paperStatus: PaperStatus
  /** Sheets left, where they are counted. */
  paperRemain?: number
  /** 1 in order, 0 not. */
  printerStatus: 0 | 1
  /** These three in percent. */
  cpuRate?: number
  memRate?: number
  diskRate?: number
  /** Degrees Celsius. */
  temperature?: number
  /** dBm. */
  netRssi?: number
}

export interface DeviceFaultReport {
  deviceId: Id | null
  faultCode: string
  detail: string | null
  paperStatus: PaperStatus | null
  /** Sends a repairer at once. */
  autoDispatch: true
}

export interface FaultCatalogEntry {
  code: string
  name: string
  levelDesc: string
  /** What to do on site. */
  advice: string
}

/** Where an alarm stands. */
export const FAULT_STATUS = { 0: '未处理', 1: '已派单', 2: '处理中', 3: '已恢复' } as const

/** Who noticed an alarm; any other code is the device itself. */
export const FAULT_SOURCES = { SYSTEM: '系统检测', MANUAL: '人工登记' } as const

/** One alarm of a device. */
export interface FaultRecord {
  faultId: Id
  faultCode: string
  faultName: string
  /** 1 to 3, the most severe. */
  level: number
  levelDesc: string
  deviceId: Id
  deviceSn?: string
  deviceTypeDesc?: string
  location?: string
  detail?: string
  /** A code of `FAULT_SOURCES`, or of the device itself. */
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

/** A missing count means none. */
export interface DeviceMonitorSummary {
  total?: number
  online?: number
  offline?: number
  offlineThresholdSeconds?: number
  fault?: number
  paperAlarm?: number
  /** Dispatched and not yet closed. */
  repairing?: number
  offlineList?: Device[]
  faultList?: Device[]
  paperList?: Device[]
}

export interface VersionCheck {
  line: VersionLineCode
  /** Of the app that asks. */
  versionCode: number
}

/** The newest version of a line. Any field may be missing. */
export interface VersionCheckReply {
  latestVersion?: string
  apkUrl?: string
  /** The update may not be put off. */
  force?: boolean
  hasUpdate?: boolean
}

/** A line's current version. */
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

/** Over all devices of the tenant; the maps lead from a type code to its devices. */
export interface DeviceOnlineStat {
  total?: number
  online?: number
  offline?: number
  byType?: Record<string, number>
  onlineByType?: Record<string, number>
}

/** How many devices of a kind there are, and how many are online. */
export interface DeviceKindCount {
  label?: string
  /** Stand for `label`, in this order, where it is missing. */
  name?: string
  type?: string
  total?: number
  /** Stands for `total` where that is missing. */
  count?: number
  online?: number
}

/** Services count devices in two forms: kind by kind, or in tables by type. */
export type DeviceCountsReply =
  DeviceKindCount[] | (DeviceOnlineStat & { totalByType?: Record<string, number> }) | null | undefined

/** What a reader finds on an ID card. */
export interface IdCardInfo {
  name: string
  idNo: string
  gender?: string
  age?: number
}
