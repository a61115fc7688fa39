import type { SentimentOverview, SentimentWorkOrder } from '@/core/records/sentiment'
import type { Figure } from '@/core/ui/FigureCards.vue'
import { isOpen } from './workOrders'

/** Keeps a card as high as it will be. */
const NOT_YET = '\u00a0'

/** What the service doesn't count is 0; before it has answered, nothing is known. */
export function commentFigures(overview: SentimentOverview | undefined): Figure[] {
  const { total, positive, neutral, negative, negRatio, avgScore, rangeFrom, rangeTo } = overview ?? {}
  const count = (value: number | undefined) => overview && (value ?? 0)
  const hint = (text: string) => (overview ? text : NOT_YET)
  return [
    { label: '评论总数', value: count(total), hint: hint(`${rangeFrom ?? ''} ~ ${rangeTo ?? ''}`) },
    { label: '好评', value: count(positive), hint: hint(`中性 ${neutral ?? 0}`), tone: 'good' },
    { label: '差评', value: count(negative), hint: hint(`差评率 ${negRatio ?? 0}%`), tone: 'bad' },
    { label: '平均情感分', value: avgScore, hint: '区间 -1 ~ 1' },
  ]
}

export const workFigure = (orders: SentimentWorkOrder[] | undefined): Figure => ({
  label: '待处置工单',
  value: orders?.filter(isOpen).length,
  hint: orders ? `共 ${orders.length} 个工单` : NOT_YET,
  tone: 'warn',
})
