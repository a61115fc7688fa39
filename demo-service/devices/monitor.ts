/*
 * Sums up devices and faults for monitoring, records devices that went offline and lets staff end
 * faults. The status of a fault isn't stored but follows from its `recovered` flag and its repair
 * order, so ending a fault may have to change both.
 */
import { FAULT_STATUS, type DeviceMonitorSummary, type FaultRecord } from '../../src/core/records/devices'
import type { Call } from '../core/call'
import { oneOf, optional, text, integer, yesNo } from '../core/input'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { cancelRepair, isOpen, repairOrders } from '../repairs/repairBook'
import { REPAIR_STATUS } from '../repairs/repairSteps'
import { deviceViews, ONLINE_MS } from './deviceView'
import { isPaperFault } from './faultCatalog'
import {
  allOpenFaults,
  faults,
  faultStatus,
  faultView,
  recordFault,
  openFaults,
  restoreDevice,
  type Fault,
} from './faults'

/**
 * Must be a code in `faultCatalog`, because `faultView` expects to find an entry for it.
 */
const OFFLINE_FAULT = 'N001'

/**
 * The numbers count faults, while the lists hold devices. A device with open faults P001 and S001
 * adds 2 to `fault` but appears once in `faultList`.
 */
export function monitorSummary(scope: Scope): DeviceMonitorSummary {
  const views = deviceViews(scope)
  const offlineList = views.filter(({ online }) => !online)
  const alarms = allOpenFaults(scope)
  const paperAlarms = alarms.filter(({ faultCode }) => isPaperFault(faultCode))
  const devicesWith = (some: typeof alarms) =>
    views.filter((device) => some.some(({ deviceId }) => deviceId === device.deviceId))
  return {
    total: views.length,
    online: views.length - offlineList.length,
    offline: offlineList.length,
    offlineThresholdSeconds: ONLINE_MS / 1000,
    fault: alarms.length,
    paperAlarm: paperAlarms.length,
    repairing: repairOrders(scope).where(isOpen).length,
    offlineList,
    faultList: devicesWith(alarms),
    paperList: devicesWith(paperAlarms),
  }
}

export function faultList(call: Call): FaultRecord[] {
  const { scope, read } = call
  // Status 0 is a valid filter, so the check below compares with undefined instead of testing for
  // a falsy value.
  const filter = read({
    status: optional(oneOf(FAULT_STATUS)),
    paperOnly: optional(yesNo),
    limit: optional(integer(1), 500),
  })
  const fits = (fault: Fault) =>
    (filter.status === undefined || faultStatus(scope, fault) === filter.status) &&
    (!filter.paperOnly || isPaperFault(fault.faultCode))
  // Sorting comes before the cut, so the limit drops the oldest faults.
  return faults(scope)
    .where(fits)
    .sort((a, b) => b.reportTime - a.reportTime)
    .slice(0, filter.limit)
    .map((fault) => faultView(fault, scope))
}

/** Adds a fault for each offline device, and ends it when the device is online again, unless a repair was ordered. */
export function scanOffline({ scope }: Call): void {
  for (const { deviceId, online } of deviceViews(scope)) {
    // Only alarms from an earlier scan count here. If a device is offline with an open N001 from
    // another source, `recordFault` refreshes that fault instead of adding a second.
    const alarm = openFaults(scope, deviceId as number).find(
      ({ faultCode, source }) => faultCode === OFFLINE_FAULT && source === 'SYSTEM',
    )
    if (online && alarm && !alarm.orderId) alarm.recovered = true
    // An online device needs no alarm, and an offline one that has its alarm keeps it with the
    // original time.
    if (online || alarm) continue
    recordFault(scope, {
      deviceId: deviceId as number,
      faultCode: OFFLINE_FAULT,
      source: 'SYSTEM',
      detail: `超过 ${ONLINE_MS / 1000} 秒没有心跳`,
    })
  }
}

/** Ends a fault, and cancels its repair order if the work hasn't begun. */
export function endFault(scope: Scope, fault: Fault, name: string, note: string): void {
  const order = fault.orderId && repairOrders(scope).find(fault.orderId)
  // The comparison relies on the status codes rising with the repair steps. An order already being
  // repaired stays open.
  if (order && order.status < REPAIR_STATUS.repairing) cancelRepair(scope, order, name, note)
  // Needed even after a cancellation: a fault with a cancelled order counts as open again unless
  // this flag is set.
  fault.recovered = true
}

/** Marks a fault as recovered by staff. */
export function recoverFault({ scope, user, input, read }: Call): void {
  const { faultCode, note } = read({ faultCode: text(20), note: text(200) })
  // An ID that isn't a number or has no such fault gives an empty list, and thus the refusal
  // below.
  const open = openFaults(scope, Number(input.deviceId)).filter((fault) => fault.faultCode === faultCode)
  if (!open.length) refuse('该故障已恢复，请刷新')
  for (const fault of open) {
    endFault(scope, fault, user.realName, note)
    // Resets paper and printer only for a paper fault. If P001 and P002 are both open, ending P002
    // normally leaves the paper status alone until P001 ends as well.
    restoreDevice(scope, fault.deviceId, faultCode)
  }
}
