/*
 * Turns the device statistics into rows with a label, a total and an online count, and computes a
 * row's online percentage.
 */
import { fromTable } from '@/core/records/common'
import type { DeviceOnlineStat } from '@/core/records/devices'

/** Shorter than the registry's names, and for the types that stand in the park. */
const DASHBOARD_DEVICE_LABELS = {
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

/**
 * The rows follow byType, so a type that occurs only in onlineByType gets none. Without statistics
 * the list is empty.
 */
export const deviceCounts = (stat: DeviceOnlineStat | null | undefined): DeviceCount[] =>
  Object.entries(stat?.byType ?? {}).map(([type, total]) => ({
    label: fromTable(DASHBOARD_DEVICE_LABELS, type) ?? type,
    total: total ?? 0,
    online: stat?.onlineByType?.[type] ?? 0,
  }))

/** Percent. */
export const onlineShare = ({ online, total }: DeviceCount): number => (total ? (online / total) * 100 : 0)
