import { FAULT_STATUS, type DeviceMonitorSummary, type FaultRecord } from '../../src/core/records/devices'
import type { Call } from '../core/call'
import { oneOf, optional, text, whole, yesNo } from '../core/input'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { cancelRepair, isOpen, repairOrders } from '../repairs/repairBook'
import { deviceViews, ONLINE_MS } from './deviceView'
import { isPaperFault } from './faultCatalog'
import {
  allOpenFaults,
  faults,
  faultStatus,
  faultView,
  noteFault,
  openFaults,
  restoreDevice,
  type Fault,
} from './faults'

const OFFLINE = 'N001'

export function monitorSummary(scope: Scope): DeviceMonitorSummary {
  const views = deviceViews(scope)
  const offlineList = views.filter(({ online }) => !online)
  const alarms = allOpenFaults(scope)
  const paperAlarms = alarms.filter(({ faultCode }) => isPaperFault(faultCode))
  const behind = (some: typeof alarms) =>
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
    faultList: behind(alarms),
    paperList: behind(paperAlarms),
  }
}

export function faultList(call: Call): FaultRecord[] {
  const { scope, read } = call
  const wanted = read({
    status: optional(oneOf(FAULT_STATUS)),
    paperOnly: optional(yesNo),
    limit: optional(whole(1), 500),
  })
  const fits = (fault: Fault) =>
    (wanted.status === undefined || faultStatus(scope, fault) === wanted.status) &&
    (!wanted.paperOnly || isPaperFault(fault.faultCode))
  return faults(scope)
    .where(fits)
    .sort((a, b) => b.reportTime - a.reportTime)
    .slice(0, wanted.limit)
    .map((fault) => faultView(fault, scope))
}

/** Silent devices get an alarm; the alarm of one that is heard again is over, unless somebody is on the way. */
export function scanOffline({ scope }: Call): void {
  for (const { deviceId, online } of deviceViews(scope)) {
    const alarm = openFaults(scope, deviceId as number).find(
      ({ faultCode, source }) => faultCode === OFFLINE && source === 'SYSTEM',
    )
    if (online && alarm && !alarm.orderId) alarm.recovered = true
    if (online || alarm) continue
    noteFault(scope, {
      deviceId: deviceId as number,
      faultCode: OFFLINE,
      source: 'SYSTEM',
      detail: `超过 ${ONLINE_MS / 1000} 秒没有心跳`,
    })
  }
}

/** A repairer who hasn't begun needn't come any more. */
export function endFault(scope: Scope, fault: Fault, name: string, note: string): void {
  const order = fault.orderId && repairOrders(scope).find(fault.orderId)
  if (order && order.status < 2) cancelRepair(scope, order, name, note)
  fault.recovered = true
}

/** Somebody in the office says that it is over. */
export function recoverFault({ scope, user, input, read }: Call): void {
  const { faultCode, note } = read({ faultCode: text(20), note: text(200) })
  const open = openFaults(scope, Number(input.deviceId)).filter((fault) => fault.faultCode === faultCode)
  if (!open.length) refuse('该故障已恢复，请刷新')
  for (const fault of open) {
    endFault(scope, fault, user.realName, note)
    restoreDevice(scope, fault.deviceId, faultCode)
  }
}
