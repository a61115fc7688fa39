import type { Id } from '@/core/records/common'
import type { Device, DeviceMonitorSummary, FaultRecord } from '@/core/records/devices'
import type { Figure } from '@/core/ui/FigureCards.vue'

const USUAL_THRESHOLD_SECONDS = 90

/** Without counts nothing is known yet: the cards then show no figures. */
export const figuresOf = (summary?: DeviceMonitorSummary): Figure[] => {
  const count = (field: 'online' | 'offline' | 'fault' | 'paperAlarm' | 'repairing') =>
    summary && (summary[field] ?? 0)
  const threshold = summary?.offlineThresholdSeconds ?? USUAL_THRESHOLD_SECONDS
  return [
    { label: '在线', value: count('online'), hint: `共 ${summary?.total ?? 0} 台设备`, tone: 'good' },
    { label: '离线', value: count('offline'), hint: `心跳超过 ${threshold} 秒未上报` },
    {
      ...{ label: '故障报警', value: count('fault'), hint: '含设备自报与系统检测' },
      tone: count('fault') ? 'bad' : undefined,
    },
    {
      ...{ label: '缺纸报警', value: count('paperAlarm'), hint: '少纸 / 缺纸 / 卡纸合计' },
      tone: count('paperAlarm') ? 'warn' : undefined,
    },
    { label: '检修中', value: count('repairing'), hint: '已派单待闭环' },
  ]
}

/** Stands in for the device list: whatever the counts name, each device once. */
export function devicesBehind(summary: DeviceMonitorSummary): Device[] {
  const { offlineList = [], faultList = [], paperList = [] } = summary
  const seen = new Map<string, Device>()
  for (const device of [...offlineList, ...faultList, ...paperList]) {
    const id = String(device.deviceId)
    if (!seen.has(id)) seen.set(id, device)
  }
  return [...seen.values()]
}

export const isAbnormal = ({ online, faultCode, paperStatus = 0 }: Device): boolean =>
  online === false || !!faultCode || paperStatus > 0

/** What a dispatch begins with. */
export interface DispatchStart {
  device: Pick<Device, 'deviceId' | 'sn' | 'maintainerPhone'>
  faultCode: string
  faultId: Id | null
  remark: string
}

export const dispatchOfDevice = (device: Device): DispatchStart => ({
  device,
  faultCode: device.faultCode ?? '',
  faultId: null,
  remark: '',
})

/** An alarm doesn't tell who looks after its device. */
export const dispatchOfAlarm = (alarm: FaultRecord): DispatchStart => ({
  device: { deviceId: alarm.deviceId, sn: alarm.deviceSn },
  faultCode: alarm.faultCode,
  faultId: alarm.faultId,
  remark: alarm.detail ?? '',
})
