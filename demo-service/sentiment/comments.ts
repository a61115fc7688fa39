import { OTA_CHANNEL_CODES, type OtaChannelCode } from '../../src/core/records/otaChannels'
import type { SentimentComment } from '../../src/core/records/sentiment'
import { records, type Scope } from '../core/world'
import { commentSeeds } from './commentSeeds'

export interface CommentRecord {
  commentId: number
  platform: OtaChannelCode
  rating: number
  postTime: string
  content: string
  topics: string[]
  score: number
  authorHash: string
}

export const comments = records<CommentRecord>('commentId', commentSeeds, '评论不存在或已删除')

/** Comments from this score on are positive, those from its negative value down are negative. */
const CLEAR_SCORE = 0.25

export const isNegative = ({ score }: CommentRecord): boolean => score <= -CLEAR_SCORE
export const isPositive = ({ score }: CommentRecord): boolean => score >= CLEAR_SCORE

function labelOf(comment: CommentRecord) {
  if (isPositive(comment)) return { label: 'pos', labelDesc: '正面' }
  if (isNegative(comment)) return { label: 'neg', labelDesc: '负面' }
  return { label: 'neu', labelDesc: '中性' }
}

export const commentView = (comment: CommentRecord): SentimentComment => ({
  ...comment,
  ...labelOf(comment),
  platformName: OTA_CHANNEL_CODES[comment.platform],
})

/** The comments of some days, the newest first. The last day is today, or `until` days from it (a negative number). */
export function commentsOf(scope: Scope, days: number, until = 0) {
  const from = scope.day(until - days + 1)
  const to = scope.day(until)
  const isWithin = ({ postTime }: CommentRecord) =>
    postTime.slice(0, 10) >= from && postTime.slice(0, 10) <= to
  const matching = comments(scope)
    .where(isWithin)
    .sort((a, b) => (a.postTime < b.postTime ? 1 : -1))
  return { from, to, comments: matching }
}
