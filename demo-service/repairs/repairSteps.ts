/*
 * Defines the stored repair order and the steps that move it: waiting, confirmed, repairing,
 * verifying, then closed, or back to repairing after a rejection. Each step stores its own fields
 * and calls `addStep`, which writes the log and sets the status. No step checks the status it
 * starts from, so callers must keep the order. The codes must stay ascending, because `repairBook`
 * compares them with `<` to tell open orders from ended ones.
 */
import {
  REPAIR_ORDER_STATUS,
  type RepairEvaluation,
  type RepairLogEntry,
  type RepairOrder,
  type RepairOrderStatus,
  type RepairResult,
  type RepairReview,
} from '../../src/core/records/repairs'

type DerivedField =
  | 'level'
  | 'levelDesc'
  | 'statusDesc'
  | 'faultName'
  | 'deviceSn'
  | 'deviceTypeDesc'
  | 'deviceLocation'
  | 'repairResultDesc'

/** A stored repair order. `repairView` adds the texts and the data of the device. */
export interface RepairRecord extends Omit<RepairOrder, DerivedField> {
  orderId: number
  deviceId: number
  urgeCount: number
  repairResult?: RepairResult
  /** Whether a review has rejected the repair at least once. */
  rejected?: boolean
  evaluation?: RepairEvaluation
  logs: RepairLogEntry[]
}

/** Codes of `REPAIR_ORDER_STATUS`. */
export const REPAIR_STATUS = {
  waiting: 0,
  confirmed: 1,
  repairing: 2,
  verifying: 3,
  closed: 4,
  cancelled: 5,
} as const

/**
 * False for any other result, and also while there is none.
 */
export const isRepaired = ({ repairResult }: RepairRecord): boolean =>
  repairResult === 'FIXED' || repairResult === 'REPLACED'

export interface Actor {
  name: string
  role: 'MAINTAINER' | 'SYSTEM' | 'OFFICE'
}

/** "JX20270131001" */
export const orderNumber = (day: string, number: number): string =>
  `JX${day.replace(/-/g, '')}${String(number).padStart(3, '0')}`

type Start = Pick<
  RepairRecord,
  'orderNo' | 'deviceId' | 'faultCode' | 'maintainerName' | 'maintainerPhone' | 'maintainerNo'
>

/**
 * Returns an order without `orderId`; `pastRepairs` sets one itself.
 */
export function newOrder(time: string, by: Actor, remark: string | undefined, start: Start) {
  // The first entry has no `fromStatusDesc`, since no status came before. An empty remark also
  // gets the default text here, while the later steps replace only a missing one.
  const log: RepairLogEntry = {
    createTime: time,
    operatorName: by.name,
    operatorRole: by.role,
    content: remark || '派单',
    toStatusDesc: REPAIR_ORDER_STATUS[REPAIR_STATUS.waiting],
  }
  return {
    ...start,
    status: REPAIR_STATUS.waiting,
    dispatchTime: time,
    dispatchBy: by.name,
    urgeCount: 0,
    logs: [log],
  }
}

/** Adds a step to the log of an order, and sets the status that follows from it. */
export function addStep(
  order: RepairRecord,
  createTime: string,
  by: Actor,
  content: string,
  to: RepairOrderStatus = order.status,
): void {
  // Must come before the status is set, because the entry reads the old status from the order.
  // Without `to`, both texts are the same and only the log grows.
  order.logs.push({
    createTime,
    operatorName: by.name,
    operatorRole: by.role,
    content,
    fromStatusDesc: REPAIR_ORDER_STATUS[order.status],
    toStatusDesc: REPAIR_ORDER_STATUS[to],
  })
  order.status = to
}

export function confirmOrder(order: RepairRecord, time: string, by: Actor, remark?: string): void {
  Object.assign(order, { confirmTime: time, confirmRemark: remark })
  addStep(order, time, by, remark ?? '确认收到', REPAIR_STATUS.confirmed)
}

export function startRepair(
  order: RepairRecord,
  time: string,
  by: Actor,
  content = '已到场，开始检修',
): void {
  order.startTime = time
  addStep(order, time, by, content, REPAIR_STATUS.repairing)
}

export function finishRepair(
  order: RepairRecord,
  time: string,
  by: Actor,
  result: RepairResult,
  content?: string,
): void {
  // A repeated repair overwrites time, result and remark of the first; the log keeps both.
  Object.assign(order, { finishTime: time, repairResult: result, repairRemark: content })
  addStep(order, time, by, content ?? '完工，提交复核', REPAIR_STATUS.verifying)
}

export function reviewOrder(
  order: RepairRecord,
  time: string,
  by: Actor,
  { pass, remark }: Partial<RepairReview>,
): void {
  Object.assign(order, { verifierName: by.name, verifyRemark: remark })
  // Once true, it stays true, even when a later review passes. A missing `pass` counts as a
  // rejection.
  order.rejected ||= !pass
  if (pass) addStep(order, time, by, remark ?? '复核通过', REPAIR_STATUS.closed)
  else addStep(order, time, by, remark ?? '驳回重修', REPAIR_STATUS.repairing)
}
