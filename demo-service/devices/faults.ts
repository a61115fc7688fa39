import type { DeviceFaultReport, FaultCatalogEntry } from '../../src/core/records/devices'
import type { RepairOrderStatus } from '../../src/core/records/repairs'
import { records, type Scope } from '../core/world'
import { dispatchRepair, repairOrders, URGENCY, type Urgency } from '../repairs/repairBook'
import { devices } from './deviceBook'

interface FaultKind extends Pick<FaultCatalogEntry, 'code' | 'name' | 'advice'> {
  level: Urgency
}

const KINDS: FaultKind[] = [
  { code: 'P001', name: '缺纸', level: 3, advice: '打开纸仓装入新纸卷，合盖后试打一张' },
  { code: 'P002', name: '少纸', level: 1, advice: '备好纸卷，趁客流少时更换' },
  { code: 'P003', name: '卡纸', level: 2, advice: '断电后打开机头，顺出纸方向取出卡住的纸' },
  { code: 'S001', name: '扫码窗无响应', level: 2, advice: '擦净扫码窗并重启应用；仍无红光请走人工通道' },
  { code: 'S002', name: '身份证读卡失败', level: 2, advice: '请游客重新放置证件；仍失败请手动输入证件号' },
  { code: 'G001', name: '闸门无法开合', level: 3, advice: '切换为常开，安排人员值守并引导游客' },
  { code: 'D001', name: '屏幕无显示或触摸失灵', level: 2, advice: '检查电源后重启设备' },
  { code: 'N001', name: '网络中断', level: 3, advice: '检查网线与交换机；检票可先离线进行' },
]

/** By code, in the order in which they are offered. */
export const faultCatalog = new Map(KINDS.map((kind) => [kind.code, kind]))

export const faultEntries = (): FaultCatalogEntry[] =>
  KINDS.map(({ level, ...kind }) => ({ ...kind, levelDesc: URGENCY[level] }))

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
  { deviceId: 10, faultCode: 'P001', source: 'DEVICE', reportTime: scope.now() - 5.2 * 3600_000, orderId: 1 },
  { deviceId: 12, faultCode: 'P002', source: 'DEVICE', reportTime: scope.now() - 40 * 60_000 },
])

const OVER = 3

/** A fault follows its repair: 0 open, 1 dispatched, 2 being repaired, 3 over. */
const STATUS_WITH_ORDER: Record<RepairOrderStatus, number> = { 0: 1, 1: 1, 2: 2, 3: 2, 4: OVER, 5: 0 }

export function faultStatus(scope: Scope, { recovered, orderId }: Fault): number {
  if (recovered) return OVER
  const order = orderId && repairOrders(scope).find(orderId)
  return order ? STATUS_WITH_ORDER[order.status] : 0
}

export const openFaults = (scope: Scope, deviceId: number): Fault[] =>
  faults(scope).where((fault) => fault.deviceId === deviceId && faultStatus(scope, fault) !== OVER)

type Report = Pick<DeviceFaultReport, 'faultCode' | 'paperStatus'> & {
  deviceId: number
  detail?: string
  autoDispatch: boolean
}

/** Gives the sentence for whoever reported it. */
export function reportFault(scope: Scope, { paperStatus, autoDispatch, ...report }: Report): string {
  const device = devices(scope).get(report.deviceId)
  if (paperStatus !== null) device.paperStatus = paperStatus
  const known = openFaults(scope, device.deviceId).find((fault) => fault.faultCode === report.faultCode)
  const fault = known ?? faults(scope).add({ ...report, source: 'DEVICE' })
  Object.assign(fault, { reportTime: scope.now(), detail: report.detail ?? fault.detail })
  if (!autoDispatch) return '故障已上报'

  const { name, level } = faultCatalog.get(fault.faultCode)!
  const { order, isNew } = dispatchRepair(scope, {
    device,
    fault: { code: fault.faultCode, name, level },
    dispatchBy: '系统自动派单',
    detail: fault.detail,
  })
  fault.orderId = order.orderId
  return isNew
    ? `故障已上报，工单 ${order.orderNo} 已派给${order.maintainerName ?? '检修组'}`
    : `故障已上报，工单 ${order.orderNo} 正在处理中`
}
