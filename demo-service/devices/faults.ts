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
import { REPAIR_STATUS } from '../repairs/repairSteps'
import { devices } from './deviceBook'
import { faultCatalog, isPaperFault, URGENCY } from './faultCatalog'

/** A fault of a device. It is one record, however often it is reported. */
export interface Fault {
  faultId: number
  deviceId: number
  faultCode: string
  detail?: string
  /** "DEVICE": reported by the device. "SYSTEM": found by the scan for offline devices. "MANUAL": entered by staff. */
  source: 'DEVICE' | 'SYSTEM' | 'MANUAL'
  reportTime: number
  orderId?: number
  /** Ended by staff or by the scan for offline devices, not by a repair. */
  recovered?: boolean
}

export const faults = records<Fault>('faultId', (scope) => [
  { deviceId: 7, faultCode: 'S002', source: 'DEVICE', reportTime: yesterdayAt(scope, '13:36'), orderId: 3 },
  { deviceId: 10, faultCode: 'P001', source: 'DEVICE', reportTime: yesterdayAt(scope, '15:48'), orderId: 1 },
  {
    deviceId: 6,
    faultCode: 'N001',
    source: 'SYSTEM',
    reportTime: yesterdayAt(scope, '16:06'),
    orderId: 2,
    detail: '心跳中断，设备离线',
  },
  { deviceId: 12, faultCode: 'P002', source: 'DEVICE', reportTime: yesterdayAt(scope, '16:40') },
])

/** Codes of `FAULT_STATUS`. */
const OPEN = 0
const DISPATCHED = 1
const REPAIRING = 2
const RECOVERED = 3

/** The status of a fault for each status of its repair order. */
const STATUS_WITH_ORDER: Record<RepairOrderStatus, keyof typeof FAULT_STATUS> = {
  [REPAIR_STATUS.waiting]: DISPATCHED,
  [REPAIR_STATUS.confirmed]: DISPATCHED,
  [REPAIR_STATUS.repairing]: REPAIRING,
  [REPAIR_STATUS.verifying]: REPAIRING,
  [REPAIR_STATUS.closed]: RECOVERED,
  [REPAIR_STATUS.cancelled]: OPEN,
}

export function faultStatus(scope: Scope, { recovered, orderId }: Fault): keyof typeof FAULT_STATUS {
  if (recovered) return RECOVERED
  const order = orderId && repairOrders(scope).find(orderId)
  return order ? STATUS_WITH_ORDER[order.status] : OPEN
}

export const allOpenFaults = (scope: Scope): Fault[] =>
  faults(scope).where((fault) => faultStatus(scope, fault) !== RECOVERED)

export const openFaults = (scope: Scope, deviceId: number): Fault[] =>
  allOpenFaults(scope).filter((fault) => fault.deviceId === deviceId)

/** A fault as the device monitor shows it. */
export function faultView(fault: Fault, scope: Scope): FaultRecord {
  const { recovered: _, orderId: __, ...shown } = fault
  const { name, level } = faultCatalog.get(fault.faultCode)!
  const device = devices(scope).find(fault.deviceId)
  const status = faultStatus(scope, fault)
  return {
    ...shown,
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

/** Updates the open fault with this device and code, or adds a new one. */
export function recordFault(scope: Scope, newFault: NewFault): Fault {
  const { deviceId, faultCode, detail } = newFault
  const existing = openFaults(scope, deviceId).find((fault) => fault.faultCode === faultCode)
  const fault = existing ?? faults(scope).add(newFault)
  return Object.assign(fault, { reportTime: scope.now(), detail: detail ?? fault.detail })
}

type Report = Pick<DeviceFaultReport, 'faultCode' | 'paperStatus'> & {
  deviceId: number
  detail?: string
}

/** Records a fault and dispatches a repairer. Returns the message for the terminal's user. */
export function reportFault(scope: Scope, { paperStatus, ...report }: Report): string {
  const device = devices(scope).get(report.deviceId)
  if (paperStatus !== null) device.paperStatus = paperStatus
  const fault = recordFault(scope, { ...report, source: 'DEVICE' })
  const dispatched = dispatchRepair(scope, {
    device,
    faultCode: fault.faultCode,
    by: { name: '系统自动派单', role: 'SYSTEM' },
    remark: fault.detail,
  })
  if (!dispatched) return '故障已上报，没有找到在职的维护人员，请联系景区派单'
  const { order, isNew } = dispatched
  fault.orderId = order.orderId
  return isNew
    ? `故障已上报，工单 ${order.orderNo} 已派给${order.maintainerName ?? '检修组'}`
    : `故障已上报，工单 ${order.orderNo} 正在处理中`
}

/** Resets paper and printer after the repair of a paper fault, unless another paper fault still has to be repaired. */
export function restoreDevice(scope: Scope, deviceId: number, faultCode?: string): void {
  const device = devices(scope).find(deviceId)
  const isOtherPaperFault = ({ faultCode: other, orderId }: Fault) =>
    other !== faultCode &&
    isPaperFault(other) &&
    repairOrders(scope).find(orderId)?.status !== REPAIR_STATUS.verifying
  if (device && isPaperFault(faultCode) && !openFaults(scope, deviceId).some(isOtherPaperFault))
    Object.assign(device, { paperStatus: 0, paperRemain: undefined, printerStatus: 1 })
}
