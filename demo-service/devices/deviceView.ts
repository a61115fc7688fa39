import { formatDateTime } from '../../src/core/lib/dates'
import { fromTable } from '../../src/core/records/common'
import { DEVICE_TYPES, PAPER_STATUS, type Device } from '../../src/core/records/devices'
import type { Scope } from '../core/world'
import { repairerOf } from '../repairs/staffBook'
import { devices, type DeviceRecord } from './deviceBook'
import { faultCatalog } from './faultCatalog'
import { openFaults } from './faults'
import { lineOf } from './versions'

/** A device counts as online this long after its last heartbeat. */
export const ONLINE_MS = 90_000

const HEARTBEAT_MS = 30_000
const REPORT_MS = 60_000

/** Devices that report by themselves did so at the last full interval. */
const lastSign = ({ reporting }: DeviceRecord, last = 0, everyMs: number, now: number): number =>
  reporting ? Math.max(last, now - (now % everyMs)) : last

const DAY_MS = 24 * 3600_000

/** Percent of the last day, as far as the last heartbeat tells. */
const onlineRate = (silentMs: number): number =>
  Math.round(1000 * (1 - Math.min(silentMs, DAY_MS) / DAY_MS)) / 10

const timeOf = (moment?: number) => (moment ? formatDateTime(moment) : undefined)

/** A device as every console reads it. */
export function deviceView(device: DeviceRecord, scope: Scope): Device {
  const { reporting: _, lastReport, ...kept } = device
  const now = scope.now()
  const heartbeat = lastSign(device, device.lastHeartbeat, HEARTBEAT_MS, now)
  const report = lastSign(device, lastReport, REPORT_MS, now)
  const online = now - heartbeat <= ONLINE_MS
  const fault = openFaults(scope, device.deviceId).at(-1)
  return {
    ...kept,
    maintainerPhone: repairerOf(scope, device)?.phone,
    typeDesc: fromTable(DEVICE_TYPES, device.type) ?? device.type,
    lastHeartbeat: timeOf(heartbeat),
    online,
    statusDesc: online ? '在线' : '离线',
    onlineRate: online ? 100 : onlineRate(now - heartbeat),
    moduleCount: device.modules.length,
    productLine: lineOf(device.type),
    paperStatusDesc: PAPER_STATUS[device.paperStatus],
    lastReportTime: timeOf(report),
    faultCode: fault?.faultCode,
    faultName: fault && faultCatalog.get(fault.faultCode)?.name,
    lastFaultTime: timeOf(fault?.reportTime),
  }
}

export const deviceViews = (scope: Scope): Device[] =>
  devices(scope)
    .all()
    .map((device) => deviceView(device, scope))
