import type { Id } from '@/core/records/common'
import type { Device, DeviceMonitorSummary, FaultRecord } from '@/core/records/devices'
import type { FigureCard } from '@/core/ui/FigureCards.vue'

const DEFAULT_THRESHOLD_SECONDS = 90

/** `summary` is undefined until it is loaded. The cards then show "—" instead of 0. */
export const figuresOf = (summary?: DeviceMonitorSummary): FigureCard[] => {
  const count = (field: 'online' | 'offline' | 'fault' | 'paperAlarm' | 'repairing') =>
    summary && (summary[field] ?? 0)
  const threshold = summary?.offlineThresholdSeconds ?? DEFAULT_THRESHOLD_SECONDS
  return [
    { label: '在线', value: count('online'), hint: `共 ${summary?.total ?? 0} 台设备`, tone: 'good' },
    { label: '离线', value: count('offline'), hint: `心跳超过 ${threshold} 秒未上报` },
    {
      label: '故障报警',
      value: count('fault'),
      hint: '含设备自报与系统检测',
      tone: count('fault') ? 'bad' : undefined,
    },
    {
      label: '缺纸报警',
      value: count('paperAlarm'),
      hint: '少纸 / 缺纸 / 卡纸合计',
      tone: count('paperAlarm') ? 'warn' : undefined,
    },
    { label: '检修中', value: count('repairing'), hint: '已派单待闭环' },
  ]
}

/** Replaces the device list if that could not be loaded: all devices named in the summary, each once. */
export function devicesIn(summary: DeviceMonitorSummary): Device[] {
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

export const isRecovered = ({ status }: FaultRecord): boolean => status === 3

/** Initial values of the dispatch dialog. */
export interface DispatchFormValues {
  device: Pick<Device, 'deviceId' | 'sn' | 'maintainerPhone'>
  faultCode: string
  faultId: Id | null
  remark: string
}

export const dispatchOfDevice = (device: Device): DispatchFormValues => ({
  device,
  faultCode: device.faultCode ?? '',
  faultId: null,
  remark: '',
})

/** An alarm doesn't contain the phone number of the maintainer. */
export const dispatchOfAlarm = (alarm: FaultRecord): DispatchFormValues => ({
  device: { deviceId: alarm.deviceId, sn: alarm.deviceSn },
  faultCode: alarm.faultCode,
  faultId: alarm.faultId,
  remark: alarm.detail ?? '',
})
