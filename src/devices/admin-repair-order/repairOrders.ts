/*
 * Gives the repair order page its tag colours by status and turns the counts of a board into five
 * summary cards. Both are plain data for shared UI components.
 */
import type { RepairBoard } from '@/core/records/repairs'
import type { FigureCard } from '@/core/ui/FigureCards.vue'
import type { StatusTable } from '@/core/ui/statusTable'

export const STATUS_TAGS: StatusTable = {
  0: { type: 'danger' },
  1: { type: 'primary' },
  2: { type: 'warning' },
  3: { type: 'warning' },
  4: { type: 'success' },
}

/** `board` is undefined until it is loaded. The cards then show "—" instead of 0. */
export const figuresOf = (board?: RepairBoard | null): FigureCard[] => {
  // Only undefined counts as not loaded: with null, `board?.[field]` is undefined and the card
  // gets 0.
  const count = (field: keyof RepairBoard) => (board === undefined ? undefined : (board?.[field] ?? 0))
  return [
    { label: '待接单', value: count('waitAccept'), hint: '已派单，等检修员签收' },
    { label: '已确认', value: count('confirmed'), hint: '检修员已收到，尚未到场' },
    { label: '检修中', value: count('repairing'), hint: '含被复核驳回的单' },
    { label: '待复核', value: count('verifying'), hint: '检修员已完工，等你确认' },
    { label: '已关闭', value: count('closed'), hint: `未闭环 ${count('unclosed') ?? '—'} 单` },
  ]
}
