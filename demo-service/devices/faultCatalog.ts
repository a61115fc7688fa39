/*
 * Defines the known device faults in one list, from which both the lookup by code and the entries
 * for selection are built.
 */
import type { FaultCatalogEntry } from '../../src/core/records/devices'

/** How urgently a fault must be repaired. */
export const URGENCY = { 1: '一般', 2: '重要', 3: '紧急' } as const

interface FaultKind extends Pick<FaultCatalogEntry, 'code' | 'name' | 'advice'> {
  level: keyof typeof URGENCY
}

/**
 * The first letter of a code has a meaning: `isPaperFault` treats each code with P as a paper
 * fault. The scan for offline devices uses N001, so that entry must stay.
 */
const KINDS: FaultKind[] = [
  { code: 'P001', name: '缺纸', level: 3, advice: '打开纸仓装入新纸卷，合盖后试打一张' },
  { code: 'P002', name: '少纸', level: 1, advice: '备好纸卷，趁客流少时更换' },
  { code: 'P003', name: '卡纸', level: 2, advice: '断电后打开机头，顺出纸方向取出卡住的纸' },
  { code: 'S001', name: '扫码窗无响应', level: 2, advice: '擦净扫码窗并重启应用；仍无红光请走人工通道' },
  { code: 'S002', name: '身份证读卡失败', level: 2, advice: '请游客重新放置证件；仍失败请手动输入证件号' },
  { code: 'G001', name: '闸门无法开合', level: 3, advice: '切换为常开，安排人员值守并引导游客' },
  { code: 'D001', name: '屏幕无显示或触摸失灵', level: 2, advice: '检查电源后重启设备' },
  { code: 'N001', name: '网络中断', level: 3, advice: '检查网线与交换机；检票可先离线进行' },
]

/** By fault code, in the order of the selection list. */
export const faultCatalog = new Map(KINDS.map((kind) => [kind.code, kind]))

/**
 * Replaces the numeric level with its text, so level 3 is sent as 紧急.
 */
export const faultEntries = (): FaultCatalogEntry[] =>
  KINDS.map(({ level, ...kind }) => ({ ...kind, levelDesc: URGENCY[level] }))

/**
 * Without a code the answer is false.
 */
export const isPaperFault = (code?: string): boolean => !!code?.startsWith('P')
