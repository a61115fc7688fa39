import { fromTable } from '@/core/records/common'
import type { DeviceCountsReply } from '@/core/records/devices'

/** Shorter than the registry's names, and for the types that stand in the park. */
const SHORT_LABELS = {
  gate: '闸机',
  handheld: '手持机',
  pc: '售票电脑',
  self: '自助机',
  reader: '读卡器',
  printer: '打印机',
  qr_reader: '二维码阅读器',
  camera: '摄像头',
  doc_cam: '高拍仪',
}

export interface DeviceCount {
  label: string
  total: number
  online: number
}

/** One count for each kind of device, in whichever form a service counts them. */
export function deviceCounts(reply: DeviceCountsReply): DeviceCount[] {
  if (Array.isArray(reply)) {
    return reply.map(({ label, name, type, total, count, online }, at) => ({
      label: label || name || type || `设备 ${at + 1}`,
      total: total ?? count ?? 0,
      online: online ?? 0,
    }))
  }
  const byType = reply?.byType ?? reply?.totalByType
  if (!byType && reply?.total !== undefined) {
    return [{ label: '全部设备', total: reply.total, online: reply.online ?? 0 }]
  }
  return Object.entries(byType ?? {}).map(([type, total]) => ({
    label: fromTable(SHORT_LABELS, type) ?? type,
    total: total ?? 0,
    online: reply?.onlineByType?.[type] ?? 0,
  }))
}

/** Percent. */
export const onlineShare = ({ online, total }: DeviceCount): number => (total ? (online / total) * 100 : 0)
