import { formatDate } from '@/core/lib/dates'
import type { RepairCsv, RepairFigures, RepairPeriod } from '@/core/records/repairs'
import type { Figure } from '@/core/ui/FigureCards.vue'
import type { StatusTable } from '@/core/ui/statusTable'

/** How the service grades an average score. */
export const STAFF_GRADES: StatusTable = {
  优秀: { type: 'success' },
  良好: { type: 'success' },
  合格: { type: 'warning' },
  待改进: { type: 'danger' },
}

const STARS = 5

/** 3.5 gives "★★★★☆". */
export function starsOf(score = 0): string {
  const full = Math.min(STARS, Math.max(0, Math.round(score)))
  return '★'.repeat(full) + '☆'.repeat(STARS - full)
}

/** What was chosen in the report's head. A field that was emptied means the current month. */
export interface Choice {
  mode: 'month' | 'range'
  month?: string | null
  range?: [string, string] | null
}

/** From the month's first day to today. */
export const thisMonth = (): [string, string] => {
  const today = formatDate()
  return [`${today.slice(0, 7)}-01`, today]
}

export function periodOf({ mode, month, range }: Choice): RepairPeriod {
  const [from, to] = range ?? thisMonth()
  return mode === 'month' ? { month: month || formatDate().slice(0, 7) } : { from, to }
}

export function figuresOf(summary: RepairFigures, { from = '', to = '' }): Figure[] {
  const of = (field: keyof RepairFigures) => summary[field] ?? 0
  return [
    { label: '派单数', value: of('totalCount'), hint: `${from} ~ ${to}` },
    { label: '完成度', value: `${of('finishRate')}%`, hint: `已关闭 ${of('closedCount')} 单` },
    { label: '一次修复率', value: `${of('firstFixRate')}%`, hint: '已关闭单里直接修好的占比' },
    {
      label: '客户评价',
      value: `${of('avgScore')} 分`,
      hint: `${of('evaluateCount')} 条 · 质量 ${of('avgQuality')} / 服务 ${of('avgService')}`,
    },
    {
      label: '催办单数',
      value: of('urgedCount'),
      hint: `响应 ${of('avgResponseMin')} 分钟 / 检修 ${of('avgRepairMin')} 分钟`,
    },
  ]
}

/** The report for a chat or a text message, where columns stand apart by a wide blank. */
export function messageText({ csv = '', rangeFrom = '', rangeTo = '' }: RepairCsv): string {
  const lines = csv
    .replace(/^\uFEFF/, '')
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => line.replace(/\r$/, '').replace(/,/g, '\u3000'))
  return [`检修统计 ${rangeFrom} ~ ${rangeTo}`, ...lines].join('\n')
}
