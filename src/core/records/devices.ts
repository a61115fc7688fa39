import type { Id } from './common'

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
  productLine?: string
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

/** Over all devices of the tenant; the maps lead from a type code to its devices. */
export interface DeviceOnlineStat {
  total?: number
  online?: number
  offline?: number
  byType?: Record<string, number>
  onlineByType?: Record<string, number>
}

/** What a reader finds on an ID card. */
export interface IdCardInfo {
  name: string
  idNo: string
  gender?: string
  age?: number
}
