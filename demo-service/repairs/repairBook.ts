import { formatDateTime } from '../../src/core/lib/dates'
import { fromTable } from '../../src/core/records/common'
import { DEVICE_TYPES } from '../../src/core/records/devices'
import { REPAIR_ORDER_STATUS, type RepairLogEntry, type RepairOrder } from '../../src/core/records/repairs'
import { records, type Scope } from '../core/world'
import { devices, type DeviceRecord } from '../devices/deviceBook'

/** How much a fault hurts, and so how soon somebody must come. */
export const URGENCY = { 1: '一般', 2: '重要', 3: '紧急' } as const

export type Urgency = keyof typeof URGENCY

/** An order as it is kept; what the device and the codes tell is added when it is read. */
export interface RepairRecord extends Omit<
  RepairOrder,
  'levelDesc' | 'statusDesc' | 'deviceSn' | 'deviceTypeDesc' | 'deviceLocation'
> {
  orderId: number
  deviceId: number
  level: Urgency
  urgeCount: number
  logs: RepairLogEntry[]
}

const CLOSED = [4, 5]

const logOfDispatch = (createTime: string, operatorName: string, content: string): RepairLogEntry => ({
  createTime,
  operatorName,
  operatorRole: 'SYSTEM',
  content,
  toStatusDesc: REPAIR_ORDER_STATUS[0],
})

export const repairOrders = records<RepairRecord>(
  'orderId',
  (scope) => {
    const dispatchTime = scope.time(-5.2 * 3600_000)
    return [
      {
        orderId: 1,
        orderNo: `JX${scope.day().replace(/-/g, '')}001`,
        level: 3,
        deviceId: 10,
        faultCode: 'P001',
        faultName: '缺纸',
        maintainerName: '石敢当',
        maintainerPhone: '13900010010',
        status: 0,
        dispatchTime,
        dispatchBy: '系统自动派单',
        urgeCount: 0,
        logs: [logOfDispatch(dispatchTime, '系统自动派单', '自助机纸仓已空，请补纸')],
      },
    ]
  },
  '工单不存在',
)

/** An order as the consoles read it. */
export function repairView(scope: Scope, order: RepairRecord): RepairOrder {
  const device = devices(scope).find(order.deviceId)
  return {
    ...order,
    levelDesc: URGENCY[order.level],
    statusDesc: REPAIR_ORDER_STATUS[order.status],
    deviceSn: device?.sn,
    deviceTypeDesc: device && (fromTable(DEVICE_TYPES, device.type) ?? device.type),
    deviceLocation: device?.location,
  }
}

interface Dispatch {
  device: DeviceRecord
  /** None for a repair that somebody asks for. */
  fault?: { code: string; name: string; level: Urgency }
  dispatchBy: string
  detail?: string
}

/** Sends the device's repairer. One order is enough for a device and its fault, until it is closed. */
export function dispatchRepair(scope: Scope, { device, fault, dispatchBy, detail = '' }: Dispatch) {
  const { deviceId, maintainer, maintainerPhone, sn, location } = device
  const [open] = repairOrders(scope).where(
    (one) => one.deviceId === deviceId && one.faultCode === fault?.code && !CLOSED.includes(one.status),
  )
  if (open) return { order: open, isNew: false }

  const dispatchTime = formatDateTime(scope.now())
  const today = `JX${scope.day().replace(/-/g, '')}`
  const number = repairOrders(scope).where(({ orderNo }) => orderNo.startsWith(today)).length + 1
  const order = repairOrders(scope).add({
    orderNo: today + String(number).padStart(3, '0'),
    level: fault?.level ?? 1,
    deviceId,
    faultCode: fault?.code,
    faultName: fault?.name,
    maintainerName: maintainer,
    maintainerPhone,
    status: 0,
    dispatchTime,
    dispatchBy,
    urgeCount: 0,
    logs: [logOfDispatch(dispatchTime, dispatchBy, detail || '派单')],
  })
  scope.world.tell(
    `短信 → ${maintainerPhone}：检修工单 ${order.orderNo}，${location} ${sn} ${fault?.name ?? '人工报修'}`,
  )
  return { order, isNew: true }
}
