import { formatDateTime } from '../../src/core/lib/dates'
import { fromTable } from '../../src/core/records/common'
import {
  DEVICE_TYPES,
  FAULT_STATUS,
  type DeviceFaultReport,
  type FaultRecord,
} from '../../src/core/records/devices'
import type { RepairOrderStatus } from '../../src/core/records/repairs'
import { yesterdayAt } from '../core/days'
import { records, type Scope } from '../core/world'
import { dispatchRepair, repairOrders } from '../repairs/repairBook'
import { devices } from './deviceBook'
import { faultCatalog, isPaperFault, URGENCY } from './faultCatalog'

/** One alarm of a device, however often it is reported. */
export interface Fault {
  faultId: number
  deviceId: number
  faultCode: string
  detail?: string
  /** "DEVICE" reported it itself, "SYSTEM" noticed it, "MANUAL" is somebody in the office. */
  source: 'DEVICE' | 'SYSTEM' | 'MANUAL'
  reportTime: number
  orderId?: number
  /** Marked in the office as over. */
  recovered?: boolean
}

export const faults = records<Fault>('faultId', (scope) => [
  { deviceId: 7, faultCode: 'S002', source: 'DEVICE', reportTime: yesterdayAt(scope, '13:36'), orderId: 3 },
  { deviceId: 10, faultCode: 'P001', source: 'DEVICE', reportTime: yesterdayAt(scope, '15:48'), orderId: 1 },
  {
    ...{ deviceId: 6, faultCode: 'N001', source: 'SYSTEM', reportTime: yesterdayAt(scope, '16:06') },
    ...{ orderId: 2, detail: '心跳中断，设备离线' },
  },
  { deviceId: 12, faultCode: 'P002', source: 'DEVICE', reportTime: yesterdayAt(scope, '16:40') },
])

const OVER = 3

/** A fault follows its repair. */
const STATUS_WITH_ORDER: Record<RepairOrderStatus, keyof typeof FAULT_STATUS> = {
  ...{ 0: 1, 1: 1, 2: 2, 3: 2, 4: OVER },
  5: 0, // A repair that was called off leaves the fault as it was.
}

export function faultStatus(scope: Scope, { recovered, orderId }: Fault): keyof typeof FAULT_STATUS {
  if (recovered) return OVER
  const order = orderId && repairOrders(scope).find(orderId)
  return order ? STATUS_WITH_ORDER[order.status] : 0
}

export const allOpenFaults = (scope: Scope): Fault[] =>
  faults(scope).where((fault) => faultStatus(scope, fault) !== OVER)

export const openFaults = (scope: Scope, deviceId: number): Fault[] =>
  allOpenFaults(scope).filter((fault) => fault.deviceId === deviceId)

/** An alarm as the monitor reads it. */
export function faultView(fault: Fault, scope: Scope): FaultRecord {
  const { recovered: _, orderId: __, ...kept } = fault
  const { name, level } = faultCatalog.get(fault.faultCode)!
  const device = devices(scope).find(fault.deviceId)
  const status = faultStatus(scope, fault)
  return {
    ...kept,
    faultName: name,
    level,
    levelDesc: URGENCY[level],
    deviceSn: device?.sn,
    deviceTypeDesc: device && (fromTable(DEVICE_TYPES, device.type) ?? device.type),
    location: device?.location,
    reportTime: formatDateTime(fault.reportTime),
    status,
    statusDesc: FAULT_STATUS[status],
  }
}

type NewFault = Pick<Fault, 'deviceId' | 'faultCode' | 'source' | 'detail'>

/** The alarm that is open for this already, with the latest news, or a new one. */
export function noteFault(scope: Scope, news: NewFault): Fault {
  const known = openFaults(scope, news.deviceId).find(({ faultCode }) => faultCode === news.faultCode)
  const fault = known ?? faults(scope).add(news)
  return Object.assign(fault, { reportTime: scope.now(), detail: news.detail ?? fault.detail })
}

type Report = Pick<DeviceFaultReport, 'faultCode' | 'paperStatus'> & {
  deviceId: number
  detail?: string
}

/** Gives the sentence for whoever reported it. */
export function reportFault(scope: Scope, { paperStatus, ...report }: Report): string {
  const device = devices(scope).get(report.deviceId)
  if (paperStatus !== null) device.paperStatus = paperStatus
  const fault = noteFault(scope, { ...report, source: 'DEVICE' })
  const sent = dispatchRepair(scope, {
    device,
    faultCode: fault.faultCode,
    by: { name: '系统自动派单', role: 'SYSTEM' },
    remark: fault.detail,
  })
  if (!sent) return '故障已上报，没有找到在职的维护人员，请联系景区派单'
  const { order, isNew } = sent
  fault.orderId = order.orderId
  return isNew
    ? `故障已上报，工单 ${order.orderNo} 已派给${order.maintainerName ?? '检修组'}`
    : `故障已上报，工单 ${order.orderNo} 正在处理中`
}

/** What was repaired works again, until the device itself says otherwise. */
export function restoreDevice(scope: Scope, deviceId: number, faultCode?: string): void {
  const device = devices(scope).find(deviceId)
  const isInTheWay = ({ faultCode: other, orderId }: Fault) =>
    other !== faultCode && isPaperFault(other) && repairOrders(scope).find(orderId)?.status !== 3
  if (device && isPaperFault(faultCode) && !openFaults(scope, deviceId).some(isInTheWay))
    Object.assign(device, { paperStatus: 0, paperRemain: undefined, printerStatus: 1 })
}
