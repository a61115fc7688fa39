/*
 * Turns the overview of reviews and the list of work orders into cards for display. Both functions
 * accept undefined for data that has not arrived, and then return cards with labels but without
 * figures.
 */
import type { SentimentOverview, SentimentWorkOrder } from '@/core/records/sentiment'
import type { FigureCard } from '@/core/ui/FigureCards.vue'
import { isOpen } from './workOrders'

/** Placeholder that keeps the height of a card. */
const BLANK_HINT = '\u00a0'

/** Missing counts are shown as 0. Before the first reply, the cards show no figures. */
export function commentFigures(overview: SentimentOverview | undefined): FigureCard[] {
  const { total, positive, neutral, negative, negRatio, avgScore, rangeFrom, rangeTo } = overview ?? {}
  // Gives undefined while there is no overview, but 0 for a field that is missing from a loaded
  // one.
  const count = (value: number | undefined) => overview && (value ?? 0)
  const hint = (text: string) => (overview ? text : BLANK_HINT)
  return [
    { label: '评论总数', value: count(total), hint: hint(`${rangeFrom ?? ''} ~ ${rangeTo ?? ''}`) },
    { label: '好评', value: count(positive), hint: hint(`中性 ${neutral ?? 0}`), tone: 'good' },
    { label: '差评', value: count(negative), hint: hint(`差评率 ${negRatio ?? 0}%`), tone: 'bad' },
    { label: '平均情感分', value: avgScore, hint: '区间 -1 ~ 1' },
  ]
}

/**
 * The value counts the open orders and the hint counts all of them: 5 orders with 2 open give 2
 * and "共 5 个工单".
 */
export const workFigure = (orders: SentimentWorkOrder[] | undefined): FigureCard => ({
  label: '待处置工单',
  value: orders?.filter(isOpen).length,
  hint: orders ? `共 ${orders.length} 个工单` : BLANK_HINT,
  tone: 'warn',
})
