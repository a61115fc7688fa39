import { fromTable } from '../../src/core/records/common'
import { DEVICE_TYPES } from '../../src/core/records/devices'
import { REPAIR_ORDER_STATUS, REPAIR_RESULTS, type RepairOrder } from '../../src/core/records/repairs'
import { records, type Scope } from '../core/world'
import { devices, type DeviceRecord } from '../devices/deviceBook'
import { faultCatalog, URGENCY } from '../devices/faultCatalog'
import { pastRepairs } from './pastRepairs'
import { newOrder, orderNumber, step, type Actor, type RepairRecord } from './repairSteps'
import { memberWithPhone, repairerOf } from './staffBook'

export const repairOrders = records<RepairRecord>('orderId', pastRepairs, '工单不存在')

export const isCancelled = ({ status }: Pick<RepairRecord, 'status'>): boolean => status === 5
export const isOpen = ({ status }: Pick<RepairRecord, 'status'>): boolean => status < 4
/** Its repairer still has something to do; then the office reviews it. */
const isUnfinished = ({ status }: RepairRecord): boolean => status < 3

/** An order as the consoles read it. */
export function repairView(scope: Scope, order: RepairRecord): RepairOrder {
  const { repairResult, rejected: _, evaluation: __, ...kept } = order
  const device = devices(scope).find(order.deviceId)
  const fault = faultCatalog.get(order.faultCode ?? '')
  const level = fault?.level ?? 1
  return {
    ...kept,
    level,
    levelDesc: URGENCY[level],
    statusDesc: REPAIR_ORDER_STATUS[order.status],
    faultName: fault?.name,
    deviceSn: device?.sn,
    deviceTypeDesc: device && (fromTable(DEVICE_TYPES, device.type) ?? device.type),
    deviceLocation: device?.location,
    repairResultDesc: repairResult && REPAIR_RESULTS[repairResult],
  }
}

export function tellRepairer(scope: Scope, order: RepairRecord, news: string): void {
  const { deviceSn, deviceLocation, faultName = '人工报修' } = repairView(scope, order)
  const about = `${deviceLocation} ${deviceSn} ${faultName}`
  scope.world.tell(`短信 → ${order.maintainerPhone}：${news} ${order.orderNo}，${about}`)
}

export function cancelRepair(scope: Scope, order: RepairRecord, name: string, remark: string): void {
  step(order, scope.time(), { name, role: 'OFFICE' }, remark, 5)
  tellRepairer(scope, order, '检修工单已取消')
}

interface Dispatch {
  device: DeviceRecord
  /** None for a repair that somebody asks for. */
  faultCode?: string
  by: Actor
  remark?: string
  /** Who is sent in place of the device's own repairer. */
  name?: string
  phone?: string
}

/**
 * One order is enough for a device and its fault, until it is closed; what a device reports after its repair needs
 * another one. There is none when nobody can be sent: no repairer of that name works here, and no phone was given.
 */
export function dispatchRepair(scope: Scope, { device, faultCode, by, remark, name, phone }: Dispatch) {
  const { deviceId } = device
  const isEnough = by.role === 'SYSTEM' ? isUnfinished : isOpen
  const [open] = repairOrders(scope).where(
    (one) => one.deviceId === deviceId && one.faultCode === faultCode && isEnough(one),
  )
  if (open) return { order: open, isNew: false }

  const member = phone
    ? memberWithPhone(scope, phone)
    : repairerOf(scope, name ? { maintainer: name } : device)
  if (!phone && !member) return undefined
  const order = repairOrders(scope).add(
    newOrder(scope.time(), by, remark, {
      orderNo: orderNumber(scope.day(), repairOrders(scope).all().length + 1),
      deviceId,
      faultCode,
      maintainerName: name ?? member?.name,
      maintainerPhone: phone ?? member?.phone,
      maintainerNo: member?.staffNo,
    }),
  )
  tellRepairer(scope, order, '新的检修工单')
  return { order, isNew: true }
}
