import type { Id } from './common'

export const REPAIR_ORDER_STATUS = {
  0: '待接单',
  1: '已确认',
  2: '检修中',
  3: '待复核',
  4: '已关闭',
  5: '已取消',
} as const

export type RepairOrderStatus = keyof typeof REPAIR_ORDER_STATUS

/** One step of an order. */
export interface RepairLogEntry {
  createTime: string
  operatorName: string
  /** "MAINTAINER", "SYSTEM", or somebody in the office. */
  operatorRole: string
  content: string
  fromStatusDesc?: string
  toStatusDesc?: string
}

/** A device's fault or outage, from dispatch to closure. */
export interface RepairOrder {
  orderId: Id
  orderNo: string
  /** 1 to 3, the most urgent. */
  level: number
  levelDesc: string
  deviceId: Id
  deviceSn?: string
  deviceTypeDesc?: string
  deviceLocation?: string
  /** Without them somebody asked for a repair. */
  faultCode?: string
  faultName?: string
  maintainerName?: string
  maintainerPhone?: string
  maintainerNo?: string
  status: RepairOrderStatus
  statusDesc: string
  dispatchTime: string
  dispatchBy?: string
  confirmTime?: string
  confirmRemark?: string
  startTime?: string
  finishTime?: string
  repairResultDesc?: string
  repairRemark?: string
  verifierName?: string
  verifyRemark?: string
  urgeCount?: number
  lastUrgeTime?: string
  logs?: RepairLogEntry[]
}
