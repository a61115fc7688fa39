/*
 * Computes the figures shown for a set of comments: totals, shares, averages and topics. The
 * overview and the topic list use the same 30-day window, today included. `negativeShare` and
 * `topicStats` take a plain list, so the weekly report can use them for its own days.
 */
import type { SentimentOverview, SentimentTopicStat } from '../../src/core/records/sentiment'
import type { Scope } from '../core/world'
import { commentsOf, commentView, isNegative, isPositive, type CommentRecord } from './comments'

const WINDOW_DAYS = 30
const LATEST = 20
const STARS = [1, 2, 3, 4, 5]

/** The share of negative comments in percent, with one decimal. */
export const negativeShare = (comments: CommentRecord[]): number =>
  comments.length ? Math.round((comments.filter(isNegative).length / comments.length) * 1000) / 10 : 0

/**
 * Gives null for an empty list, because 0 would read as a real neutral average. Otherwise it
 * rounds to two decimals: scores 0.5, 0.2 and 0.1 average 0.2666…, which becomes 0.27.
 */
const averageScore = (comments: CommentRecord[]): number | null =>
  comments.length
    ? Math.round((comments.reduce((sum, { score }) => sum + score, 0) / comments.length) * 100) / 100
    : null

/**
 * No score can be both positive and negative, so the neutral count is what remains and the three
 * parts add up to the total.
 */
export function overviewOf(scope: Scope): SentimentOverview {
  const { from, to, comments } = commentsOf(scope, WINDOW_DAYS)
  const positive = comments.filter(isPositive).length
  const negative = comments.filter(isNegative).length
  return {
    total: comments.length,
    positive,
    neutral: comments.length - positive - negative,
    negative,
    negRatio: negativeShare(comments),
    avgScore: averageScore(comments),
    rangeFrom: from,
    rangeTo: to,
    complianceTip: '仅采集公开发布的评论，作者只以脱敏标识显示，不得用于识别个人',
    ratingDistribution: Object.fromEntries(
      STARS.map((stars) => [`${stars}星`, comments.filter(({ rating }) => rating === stars).length]),
    ),
    recentComments: comments.slice(0, LATEST).map(commentView),
  }
}

/** The topics of the comments, the most frequent first. */
export function topicStats(comments: CommentRecord[]): SentimentTopicStat[] {
  const topics = [...new Set(comments.flatMap((comment) => comment.topics))]
  return topics
    .map((topic) => {
      // A comment with two topics counts under both, so the counts can add up to more than the
      // number of comments. The share is of this topic's comments only: one negative in three
      // gives 33.3.
      const about = comments.filter((comment) => comment.topics.includes(topic))
      return { topic, count: about.length, negRatio: negativeShare(about) }
    })
    .sort((a, b) => b.count - a.count)
}

export const topicsOf = (scope: Scope) => ({ topics: topicStats(commentsOf(scope, WINDOW_DAYS).comments) })
