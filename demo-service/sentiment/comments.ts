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

/** From this score on, or below its negative, a comment takes sides. */
const CLEAR_SCORE = 0.25

export const isNegative = ({ score }: CommentRecord): boolean => score <= -CLEAR_SCORE
export const isPositive = ({ score }: CommentRecord): boolean => score >= CLEAR_SCORE

const labelOf = (comment: CommentRecord) =>
  isPositive(comment)
    ? { label: 'pos', labelDesc: '正面' }
    : isNegative(comment)
      ? { label: 'neg', labelDesc: '负面' }
      : { label: 'neu', labelDesc: '中性' }

export const commentView = (comment: CommentRecord): SentimentComment => ({
  ...comment,
  ...labelOf(comment),
  platformName: OTA_CHANNEL_CODES[comment.platform],
})

/** The comments of the days up to today, or up to an earlier one; the newest first. */
export function commentsOf(scope: Scope, days: number, until = 0) {
  const [from, to] = [scope.day(until - days + 1), scope.day(until)]
  const isWithin = ({ postTime }: CommentRecord) =>
    postTime.slice(0, 10) >= from && postTime.slice(0, 10) <= to
  const found = comments(scope)
    .where(isWithin)
    .sort((a, b) => (a.postTime < b.postTime ? 1 : -1))
  return { from, to, found }
}
