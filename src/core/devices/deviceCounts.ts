import { fromTable } from '@/core/records/common'
import type { DeviceCountsReply, DeviceOnlineStat } from '@/core/records/devices'

/** The types of devices in a park, with shorter names than in the list of devices. */
const SHORT_LABELS = {
  gate: '闸机',
  handheld: '手持机',
  pc: '售票电脑',
  self: '自助机',
  reader: '读卡器',
  qr_reader: '二维码阅读器',
  camera: '摄像头',
  doc_cam: '高拍仪',
}

export interface DeviceCount {
  label: string
  total: number
  online: number
}

/** The devices of one park, by type. */
export const countsByType = (
  { byType, onlineByType }: DeviceOnlineStat,
  labels: Record<string, string> = SHORT_LABELS,
): DeviceCount[] =>
  Object.entries(byType ?? {}).map(([type, total]) => ({
    label: fromTable(labels, type) ?? type,
    total: total ?? 0,
    online: onlineByType?.[type] ?? 0,
  }))

/** The devices of all parks. The service may send a list, counts by type, or only a total. */
export function deviceCounts(reply: DeviceCountsReply): DeviceCount[] {
  if (Array.isArray(reply)) {
    return reply.map(({ label, name, type, total, count, online }, index) => ({
      label: label || name || type || `设备 ${index + 1}`,
      total: total ?? count ?? 0,
      online: online ?? 0,
    }))
  }
  const { totalByType, byType = totalByType, onlineByType, total, online = 0 } = reply ?? {}
  const counts = countsByType({ byType, onlineByType }, { ...SHORT_LABELS, printer: '打印机' })
  const hasOnlyTotal = !counts.length && total !== undefined
  return hasOnlyTotal ? [{ label: '全部设备', total, online }] : counts
}

/** The share of the devices that are online, in percent. */
export const onlineShare = ({ online, total }: DeviceCount): number => (total ? (online / total) * 100 : 0)
