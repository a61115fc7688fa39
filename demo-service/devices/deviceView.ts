import { formatDateTime } from '../../src/core/lib/dates'
import { fromTable } from '../../src/core/records/common'
import { DEVICE_TYPES, PAPER_STATUS, type Device } from '../../src/core/records/devices'
import type { Scope } from '../core/world'
import { repairerOf } from '../repairs/staffBook'
import { devices, type DeviceRecord } from './deviceBook'
import { faultCatalog } from './faultCatalog'
import { openFaults } from './faults'
import { productLineOf } from './versions'

/** A device counts as online this long after its last heartbeat. */
export const ONLINE_MS = 90_000

const HEARTBEAT_MS = 30_000
const REPORT_MS = 60_000

/** The time of the last signal. Simulated devices send one in every interval. */
const lastSignal = ({ reporting }: DeviceRecord, last = 0, everyMs: number, now: number): number =>
  reporting ? Math.max(last, now - (now % everyMs)) : last

const DAY_MS = 24 * 3600_000

/** The share of the last 24 hours in which an offline device was online, in percent. */
const onlineRate = (silentMs: number): number =>
  Math.round(1000 * (1 - Math.min(silentMs, DAY_MS) / DAY_MS)) / 10

const timeOf = (moment?: number) => (moment ? formatDateTime(moment) : undefined)

/** A device with its current state, as all consoles show it. */
export function deviceView(device: DeviceRecord, scope: Scope): Device {
  const { reporting: _, lastReport, ...stored } = device
  const now = scope.now()
  const heartbeat = lastSignal(device, device.lastHeartbeat, HEARTBEAT_MS, now)
  const report = lastSignal(device, lastReport, REPORT_MS, now)
  const online = now - heartbeat <= ONLINE_MS
  const fault = openFaults(scope, device.deviceId).at(-1)
  return {
    ...stored,
    maintainerPhone: repairerOf(scope, device)?.phone,
    typeDesc: fromTable(DEVICE_TYPES, device.type) ?? device.type,
    lastHeartbeat: timeOf(heartbeat),
    online,
    statusDesc: online ? '在线' : '离线',
    onlineRate: online ? 100 : onlineRate(now - heartbeat),
    moduleCount: device.modules.length,
    productLine: productLineOf(device.type),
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
