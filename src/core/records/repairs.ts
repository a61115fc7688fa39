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

/** Results that a repairer can report. */
export const REPAIR_RESULTS = {
  FIXED: '已修复',
  REPLACED: '已换配件',
  PENDING: '待配件',
  UNSOLVED: '未解决',
} as const

export type RepairResult = keyof typeof REPAIR_RESULTS

/** Reports from the site: arrival, progress and completion. */
export const REPAIR_STAGES = ['START', 'PROGRESS', 'FINISH'] as const

/** One step of an order. */
export interface RepairLogEntry {
  createTime: string
  operatorName: string
  /** "MAINTAINER", "SYSTEM", or another value for office staff. */
  operatorRole: string
  content: string
  fromStatusDesc?: string
  toStatusDesc?: string
}

/** A repair order for a device. */
export interface RepairOrder {
  orderId: Id
  orderNo: string
  /** From 1 to 3, the most urgent. */
  level: number
  levelDesc: string
  deviceId: Id
  deviceSn?: string
  deviceTypeDesc?: string
  deviceLocation?: string
  /** Missing if a person reported the problem. */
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

/** Missing counts are 0. */
export interface RepairBoard {
  waitAccept?: number
  confirmed?: number
  repairing?: number
  verifying?: number
  closed?: number
  unclosed?: number
}

/** Without a name, the service assigns the repairer who is registered for the device. */
export interface RepairDispatchRequest {
  deviceId: Id
  faultCode: string | null
  /** The alarm that the order is about. */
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
  /** False if no SMS was sent. */
  urged: boolean
  skippedReason?: string
  urgeCount?: number
}

/** The customer's rating of a repair order. Scores are from 1 to 5. */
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
  /** Identifies the person in orders and statistics, because names repeat and phone numbers change. */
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
  /** In percent. */
  finishRate?: number
  evaluateCount?: number
  avgScore?: number
  grade?: string
  avgResponseMin?: number
}

/** Statistics of a period. Rates are in percent, `…Min` are average minutes. */
export interface RepairFigures {
  totalCount?: number
  closedCount?: number
  finishRate?: number
  /** Share of the closed orders that were repaired at the first attempt. */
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
  /** False if the person had orders, but isn't in the staff list. */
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

/** A month like "2027-01", or a first and last day like "2027-01-31". */
export type RepairPeriod = { month: string } | { from: string; to: string }

export interface RepairCsv {
  csv?: string
  fileName?: string
  rowCount?: number
  rangeFrom?: string
  rangeTo?: string
}
