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

/** How a repairer reports from the site. */
export const REPAIR_RESULTS = {
  FIXED: '已修复',
  REPLACED: '已换配件',
  PENDING: '待配件',
  UNSOLVED: '未解决',
} as const

export type RepairResult = keyof typeof REPAIR_RESULTS

/** Arrival, a word in between, and completion. */
export const REPAIR_STAGES = ['START', 'PROGRESS', 'FINISH'] as const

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

/** A missing count means none. */
export interface RepairBoard {
  waitAccept?: number
  confirmed?: number
  repairing?: number
  verifying?: number
  closed?: number
  unclosed?: number
}

/** Without a person the one who is registered for the device is sent. */
export interface RepairDispatchRequest {
  deviceId: Id
  faultCode: string | null
  /** The alarm that it answers. */
  faultId: Id | null
  maintainerName: string | null
  maintainerPhone: string | null
  remark: string | null
}

export interface RepairReport {
  stage: (typeof REPAIR_STAGES)[number]
  content: string | null
  repairResult?: RepairResult | null
}

export interface RepairReview {
  pass: boolean
  remark: string | null
}

export interface UrgeReply {
  /** False when no message was sent. */
  urged: boolean
  skippedReason?: string
  urgeCount?: number
}

/** What the customer on site says of the repair: one word an order, scores from 1 to 5. */
export interface RepairEvaluation {
  evaluatorName: string
  evaluatorDuty?: string | null
  evaluatorPhone?: string | null
  qualityScore: number
  serviceScore: number
  content?: string | null
  evaluateTime?: string
}

export interface RepairStaffWrite {
  /** Null for a new member. */
  id: Id | null
  /** Names the member in orders and figures: names are shared, and phone numbers change. */
  staffNo: string
  name: string
  duty: string
  phone: string
  remark: string
  /** 1 active, 0 disabled. */
  status: number
}

export interface RepairStaffMember extends Partial<RepairStaffWrite> {
  id: Id
  name: string
  statusDesc?: string
  totalCount?: number
  activeOrderCount?: number
  closedCount?: number
  /** Percent. */
  finishRate?: number
  evaluateCount?: number
  avgScore?: number
  grade?: string
  avgResponseMin?: number
}

/** Percentages, average scores and minutes over the orders of a period. */
export interface RepairFigures {
  totalCount?: number
  closedCount?: number
  finishRate?: number
  /** Of the closed orders, those repaired at the first attempt. */
  firstFixRate?: number
  evaluateCount?: number
  avgScore?: number
  avgQuality?: number
  avgService?: number
  urgedCount?: number
  avgResponseMin?: number
  avgRepairMin?: number
}

export interface RepairStaffFigures extends RepairFigures {
  staffNo?: string
  /** False for somebody who had orders but doesn't stand in the roster. */
  registered?: boolean
  name: string
  duty?: string
  grade?: string
}

export interface RepairStaffStats {
  rangeFrom?: string
  rangeTo?: string
  summary?: RepairFigures | null
  rows?: RepairStaffFigures[]
}

/** A month ("2027-01"), or the days from and to. */
export type RepairPeriod = { month: string } | { from: string; to: string }

export interface RepairCsv {
  csv?: string
  fileName?: string
  rowCount?: number
  rangeFrom?: string
  rangeTo?: string
}
