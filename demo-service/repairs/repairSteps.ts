import {
  REPAIR_ORDER_STATUS,
  type RepairEvaluation,
  type RepairLogEntry,
  type RepairOrder,
  type RepairOrderStatus,
  type RepairResult,
  type RepairReview,
} from '../../src/core/records/repairs'

type ToldWhenRead =
  | 'level'
  | 'levelDesc'
  | 'statusDesc'
  | 'faultName'
  | 'deviceSn'
  | 'deviceTypeDesc'
  | 'deviceLocation'
  | 'repairResultDesc'

/** An order as it is kept; what the device and the codes tell is added when it is read. */
export interface RepairRecord extends Omit<RepairOrder, ToldWhenRead> {
  orderId: number
  deviceId: number
  urgeCount: number
  repairResult?: RepairResult
  /** The office has sent the repairer back at least once. */
  rejected?: boolean
  evaluation?: RepairEvaluation
  logs: RepairLogEntry[]
}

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

export function newOrder(time: string, by: Actor, remark: string | undefined, start: Start) {
  const log: RepairLogEntry = {
    createTime: time,
    operatorName: by.name,
    operatorRole: by.role,
    content: remark || '派单',
    toStatusDesc: REPAIR_ORDER_STATUS[0],
  }
  return { ...start, status: 0 as const, dispatchTime: time, dispatchBy: by.name, urgeCount: 0, logs: [log] }
}

/** Notes a step in the order's log, and takes it. */
export function step(
  order: RepairRecord,
  createTime: string,
  by: Actor,
  content: string,
  to: RepairOrderStatus = order.status,
): void {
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
  step(order, time, by, remark ?? '确认收到', 1)
}

export function startRepair(
  order: RepairRecord,
  time: string,
  by: Actor,
  content = '已到场，开始检修',
): void {
  order.startTime = time
  step(order, time, by, content, 2)
}

export function finishRepair(
  order: RepairRecord,
  time: string,
  by: Actor,
  result: RepairResult,
  content?: string,
): void {
  Object.assign(order, { finishTime: time, repairResult: result, repairRemark: content })
  step(order, time, by, content ?? '完工，提交复核', 3)
}

export function reviewOrder(
  order: RepairRecord,
  time: string,
  by: Actor,
  { pass, remark }: Partial<RepairReview>,
): void {
  Object.assign(order, { verifierName: by.name, verifyRemark: remark })
  order.rejected ||= !pass
  step(order, time, by, remark ?? (pass ? '复核通过' : '驳回重修'), pass ? 4 : 2)
}
