import type { SentimentOverview, SentimentTopicStat } from '../../src/core/records/sentiment'
import type { Scope } from '../core/world'
import { commentsOf, commentView, isNegative, isPositive, type CommentRecord } from './comments'

const WINDOW_DAYS = 30
const LATEST = 20
const STARS = [1, 2, 3, 4, 5]

/** The share of negative comments in percent, with one decimal. */
export const negativeShare = (found: CommentRecord[]): number =>
  found.length ? Math.round((found.filter(isNegative).length / found.length) * 1000) / 10 : 0

const averageScore = (found: CommentRecord[]): number | null =>
  found.length
    ? Math.round((found.reduce((sum, { score }) => sum + score, 0) / found.length) * 100) / 100
    : null

export function overviewOf(scope: Scope): SentimentOverview {
  const { from, to, found } = commentsOf(scope, WINDOW_DAYS)
  const positive = found.filter(isPositive).length
  const negative = found.filter(isNegative).length
  return {
    total: found.length,
    positive,
    neutral: found.length - positive - negative,
    negative,
    negRatio: negativeShare(found),
    avgScore: averageScore(found),
    rangeFrom: from,
    rangeTo: to,
    complianceTip: '仅采集公开发布的评论，作者只以脱敏标识显示，不得用于识别个人',
    ratingDistribution: Object.fromEntries(
      STARS.map((stars) => [`${stars}星`, found.filter(({ rating }) => rating === stars).length]),
    ),
    recentComments: found.slice(0, LATEST).map(commentView),
  }
}

/** The topics of the comments, the most frequent first. */
export function topicStats(found: CommentRecord[]): SentimentTopicStat[] {
  const topics = [...new Set(found.flatMap((comment) => comment.topics))]
  return topics
    .map((topic) => {
      const about = found.filter((comment) => comment.topics.includes(topic))
      return { topic, count: about.length, negRatio: negativeShare(about) }
    })
    .sort((a, b) => b.count - a.count)
}

export const topicsOf = (scope: Scope) => ({ topics: topicStats(commentsOf(scope, WINDOW_DAYS).found) })
