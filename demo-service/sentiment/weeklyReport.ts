/*
 * Writes the weekly report as one plain text from the comments and work orders of the last seven
 * days, today included. The shares and topics come from sentimentSums.ts, so they follow the same
 * rules as the overview. The previous week serves only for comparison.
 */
import { SENTIMENT_WORK_STATUS } from '../../src/core/records/sentiment'
import type { Scope } from '../core/world'
import { commentsOf, isNegative, isPositive } from './comments'
import { negativeShare, topicStats } from './sentimentSums'
import { workOrders } from './workOrders'

const WEEK = 7

/**
 * An empty section shows 无 instead of nothing under its heading.
 */
const numbered = (lines: string[]) =>
  lines.length ? lines.map((line, index) => `${index + 1}. ${line}`) : ['无']

export function weeklyReport(scope: Scope): { reportText: string } {
  const { from, to, comments } = commentsOf(scope, WEEK)
  // Ends seven days ago and so covers days -13 to -7. This week covers -6 to 0, so no day is
  // counted twice.
  const previousWeek = commentsOf(scope, WEEK, -WEEK).comments
  // Dates written year first compare correctly as strings.
  const orders = workOrders(scope).where(({ createTime }) => createTime.slice(0, 10) >= from)
  // `Object.entries` gives the codes as strings, so the status is converted before comparing.
  // States without orders are still listed, with 0.
  const states = Object.entries(SENTIMENT_WORK_STATUS).map(
    ([code, name]) => `${name} ${orders.filter(({ status }) => String(status) === code).length}`,
  )
  const lines = [
    `舆情周报（${from} ~ ${to}）`,
    '',
    '一、总体情况',
    `本周采集公开评论 ${comments.length} 条（上周 ${previousWeek.length} 条），其中好评 ${comments.filter(isPositive).length} 条，差评 ${comments.filter(isNegative).length} 条。`,
    `差评率 ${negativeShare(comments)}%，上周 ${negativeShare(previousWeek)}%。`,
    '',
    '二、主题分布',
    ...numbered(
      topicStats(comments).map(
        ({ topic, count, negRatio }) => `${topic}：${count} 条，负面占比 ${negRatio}%`,
      ),
    ),
    '',
    '三、差评摘录',
    ...numbered(comments.filter(isNegative).map(({ content }) => content)),
    '',
    '四、工单处置',
    `本周新建工单 ${orders.length} 个：${states.join('，')}。`,
  ]
  return { reportText: lines.join('\n') }
}
