import { formatDate } from '@/core/lib/dates'
import type { RepairCsv, RepairFigures, RepairPeriod } from '@/core/records/repairs'
import type { FigureCard } from '@/core/ui/FigureCards.vue'
import type { StatusTable } from '@/core/ui/statusTable'

/** Colours of the grades that the service gives. */
export const STAFF_GRADES: StatusTable = {
  优秀: { type: 'success' },
  良好: { type: 'success' },
  合格: { type: 'warning' },
  待改进: { type: 'danger' },
}

const STARS = 5

/** For example "★★★★☆" for 3.5. */
export function starsOf(score = 0): string {
  const full = Math.min(STARS, Math.max(0, Math.round(score)))
  return '★'.repeat(full) + '☆'.repeat(STARS - full)
}

/** Selected period of the report. An empty field means the current month. */
export interface PeriodChoice {
  mode: 'month' | 'range'
  month?: string | null
  range?: [string, string] | null
}

/** From the first day of the month to today. */
export const thisMonth = (): [string, string] => {
  const today = formatDate()
  return [`${today.slice(0, 7)}-01`, today]
}

export function periodOf({ mode, month, range }: PeriodChoice): RepairPeriod {
  const [from, to] = range ?? thisMonth()
  return mode === 'month' ? { month: month || formatDate().slice(0, 7) } : { from, to }
}

export function figuresOf(summary: RepairFigures, { from = '', to = '' }): FigureCard[] {
  const figure = (field: keyof RepairFigures) => summary[field] ?? 0
  return [
    { label: '派单数', value: figure('totalCount'), hint: `${from} ~ ${to}` },
    { label: '完成度', value: `${figure('finishRate')}%`, hint: `已关闭 ${figure('closedCount')} 单` },
    { label: '一次修复率', value: `${figure('firstFixRate')}%`, hint: '已关闭单里直接修好的占比' },
    {
      label: '客户评价',
      value: `${figure('avgScore')} 分`,
      hint: `${figure('evaluateCount')} 条 · 质量 ${figure('avgQuality')} / 服务 ${figure('avgService')}`,
    },
    {
      label: '催办单数',
      value: figure('urgedCount'),
      hint: `响应 ${figure('avgResponseMin')} 分钟 / 检修 ${figure('avgRepairMin')} 分钟`,
    },
  ]
}

/** Turns the CSV report into text for a chat or an SMS, with wide spaces between the columns. */
export function messageText({ csv = '', rangeFrom = '', rangeTo = '' }: RepairCsv): string {
  const lines = csv
    .replace(/^\uFEFF/, '')
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => line.replace(/\r$/, '').replace(/,/g, '\u3000'))
  return [`检修统计 ${rangeFrom} ~ ${rangeTo}`, ...lines].join('\n')
}
