/*
 * Builds the seeded repair orders by replaying short entries through the step functions of
 * `repairSteps`, so that status, times and log agree. `pastRepairs` turns an entry into a waiting
 * order with a start time, and `applySteps` then carries it as far as the entry has data. Times
 * are relative to 17:00 yesterday, so the seeds move along with the current day.
 */
import { formatDate, formatDateTime } from '../../src/core/lib/dates'
import type { RepairResult } from '../../src/core/records/repairs'
import { yesterdayAt } from '../core/days'
import type { Scope } from '../core/world'
import {
  confirmOrder,
  finishRepair,
  newOrder,
  orderNumber,
  reviewOrder,
  startRepair,
  type Actor,
  type RepairRecord,
} from './repairSteps'
import { repairStaff } from './staffBook'

interface Repair {
  /** When it was ordered: the number of hours before 17:00 yesterday. */
  hoursAgo: number
  deviceId: number
  faultCode?: string
  remark?: string
  /** The repairer's index in the staff list. */
  member?: number
  /** Minutes until the repairer confirmed the order. Undefined while it is waiting. */
  answered?: number
  /** Minutes on site. */
  worked?: number
  result?: RepairResult
  /** Whether the first repair was rejected and had to be repeated. */
  wasRejected?: boolean
  closed?: boolean
  /** The customer's scores for quality and service. */
  scores?: [number, number]
}

/**
 * One order for each of three stages: waiting, confirmed, and finished but not reviewed yet.
 */
const OPEN: Repair[] = [
  { hoursAgo: 1.2, deviceId: 10, faultCode: 'P001', remark: '自助机纸仓已空，请补纸' },
  { hoursAgo: 0.9, deviceId: 6, faultCode: 'N001', remark: '码头手持机离线，请到场查看', answered: 12 },
  { hoursAgo: 3.4, deviceId: 7, faultCode: 'S002', remark: '读卡器时好时坏', answered: 6, worked: 35 },
]

/**
 * These get `closed` in `pastRepairs`. They need `answered` and `worked`, because `applySteps`
 * stops before the review without them.
 */
const CLOSED: Repair[] = [
  { hoursAgo: 30, deviceId: 1, faultCode: 'G001', answered: 5, worked: 42, scores: [5, 5] },
  { hoursAgo: 52, deviceId: 9, faultCode: 'P003', member: 2, answered: 9, worked: 18, scores: [5, 4] },
  { hoursAgo: 77, deviceId: 14, faultCode: 'N001', member: 1, answered: 31, worked: 95, wasRejected: true },
  { hoursAgo: 121, deviceId: 13, faultCode: 'S001', answered: 8, worked: 26, scores: [4, 5] },
  { hoursAgo: 198, deviceId: 12, faultCode: 'P001', member: 2, answered: 14, worked: 12 },
  { hoursAgo: 290, deviceId: 4, remark: '栈道闸机外壳松动', answered: 22, worked: 48, scores: [4, 4] },
  {
    hoursAgo: 410,
    deviceId: 3,
    faultCode: 'G001',
    member: 1,
    answered: 26,
    worked: 130,
    result: 'REPLACED',
    scores: [3, 3],
  },
  { hoursAgo: 630, deviceId: 9, faultCode: 'D001', answered: 7, worked: 64, result: 'REPLACED' },
  { hoursAgo: 890, deviceId: 2, faultCode: 'S001', answered: 10, worked: 33, scores: [5, 5] },
]

const OFFICE: Actor = { name: '沈知远', role: 'OFFICE' }
const SYSTEM: Actor = { name: '系统自动派单', role: 'SYSTEM' }

/** Seeded repair orders, from which staff list and report get their figures. */
export function pastRepairs(scope: Scope): RepairRecord[] {
  const crew = repairStaff(scope).all()
  const all = [...OPEN, ...CLOSED.map((repair) => ({ ...repair, closed: true }))]
  return all.map((repair, index) => {
    // Entries without a member go to the first in the staff list. The list must hold at least
    // three people, because the entries use indexes up to 2.
    const { name, phone, staffNo } = crew[repair.member ?? 0]!
    // With `hoursAgo: 30` this is 11:00 on the day before yesterday.
    const start = yesterdayAt(scope, '17:00') - repair.hoursAgo * 3600_000
    const after = (minutes: number) => formatDateTime(start + minutes * 60_000)
    const order: RepairRecord = {
      orderId: index + 1,
      ...newOrder(after(0), repair.faultCode ? SYSTEM : OFFICE, repair.remark, {
        // The index runs over all days, so that every number is unique.
        orderNo: orderNumber(formatDate(start), index + 1),
        deviceId: repair.deviceId,
        faultCode: repair.faultCode,
        maintainerName: name,
        maintainerPhone: phone,
        maintainerNo: staffNo,
      }),
    }
    applySteps(order, repair, { name, role: 'MAINTAINER' }, after)
    return order
  })
}

function applySteps(
  order: RepairRecord,
  { answered, worked, result = 'FIXED', wasRejected, closed, scores }: Repair,
  repairer: Actor,
  after: (minutes: number) => string,
): void {
  // A missing value ends the replay, and the order keeps the status it has reached.
  if (answered === undefined) return
  confirmOrder(order, after(answered), repairer, '收到，尽快处理')
  if (worked === undefined) return
  // The repairer arrives 10 minutes after confirming. With 5 answered, 42 worked and a start at
  // 11:00: confirmed 11:05, on site 11:15, finished 11:57, reviewed 12:17, scored 12:22.
  const arrived = answered + 10
  startRepair(order, after(arrived), repairer)
  // The rejection falls 5 minutes after half of the work, so `worked` must be over 10 to keep the
  // log in order of time. The review sets the order back to repairing, so the second finish needs
  // no new start.
  if (wasRejected) {
    finishRepair(order, after(arrived + worked / 2), repairer, 'FIXED', '重启后恢复')
    reviewOrder(order, after(arrived + worked / 2 + 5), OFFICE, { remark: '过一会儿又断了，请重新处理' })
  }
  finishRepair(order, after(arrived + worked), repairer, result, '处理完毕，现场试过正常')
  if (!closed) return
  reviewOrder(order, after(arrived + worked + 20), OFFICE, { pass: true })
  if (scores)
    order.evaluation = {
      evaluatorName: '韩立秋',
      evaluatorDuty: '检票员',
      qualityScore: scores[0],
      serviceScore: scores[1],
      evaluateTime: after(arrived + worked + 25),
    }
}
