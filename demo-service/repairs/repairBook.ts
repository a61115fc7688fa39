import { fromTable } from '../../src/core/records/common'
import { DEVICE_TYPES } from '../../src/core/records/devices'
import { REPAIR_ORDER_STATUS, REPAIR_RESULTS, type RepairOrder } from '../../src/core/records/repairs'
import { records, type Scope } from '../core/world'
import { devices, type DeviceRecord } from '../devices/deviceBook'
import { faultCatalog, URGENCY } from '../devices/faultCatalog'
import { pastRepairs } from './pastRepairs'
import { newOrder, orderNumber, REPAIR_STATUS, addStep, type Actor, type RepairRecord } from './repairSteps'
import { memberWithPhone, repairerOf } from './staffBook'

export const repairOrders = records<RepairRecord>('orderId', pastRepairs, '工单不存在')

type WithStatus = Pick<RepairRecord, 'status'>

export const isCancelled = ({ status }: WithStatus): boolean => status === REPAIR_STATUS.cancelled
export const isOpen = ({ status }: WithStatus): boolean => status < REPAIR_STATUS.closed
/** The repairer hasn't finished yet. After that, the order waits for its review. */
const isUnfinished = ({ status }: WithStatus): boolean => status < REPAIR_STATUS.verifying

/** A repair order as the consoles show it. */
export function repairView(scope: Scope, order: RepairRecord): RepairOrder {
  const { repairResult, rejected: _, evaluation: __, ...stored } = order
  const device = devices(scope).find(order.deviceId)
  const fault = faultCatalog.get(order.faultCode ?? '')
  const level = fault?.level ?? 1
  return {
    ...stored,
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

export function notifyRepairer(scope: Scope, order: RepairRecord, news: string): void {
  const { deviceSn, deviceLocation, faultName = '人工报修' } = repairView(scope, order)
  const about = `${deviceLocation} ${deviceSn} ${faultName}`
  scope.world.sendSms(`短信 → ${order.maintainerPhone}：${news} ${order.orderNo}，${about}`)
}

export function cancelRepair(scope: Scope, order: RepairRecord, name: string, remark: string): void {
  addStep(order, scope.time(), { name, role: 'OFFICE' }, remark, REPAIR_STATUS.cancelled)
  notifyRepairer(scope, order, '检修工单已取消')
}

interface Dispatch {
  device: DeviceRecord
  /** Undefined for a repair that staff order without a known fault. */
  faultCode?: string
  by: Actor
  remark?: string
  /** The repairer to send instead of the one who is responsible for the device. */
  name?: string
  phone?: string
}

/**
 * Orders a repair, or returns the open order for the same device and fault. A device that reports the fault again
 * after its repair gets a new order. Returns undefined when no repairer is found and no phone number is given.
 */
export function dispatchRepair(scope: Scope, { device, faultCode, by, remark, name, phone }: Dispatch) {
  const { deviceId } = device
  const isStillValid = by.role === 'SYSTEM' ? isUnfinished : isOpen
  const [open] = repairOrders(scope).where(
    (one) => one.deviceId === deviceId && one.faultCode === faultCode && isStillValid(one),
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
  notifyRepairer(scope, order, '新的检修工单')
  return { order, isNew: true }
}
