import type { Id } from './common'

export const SENTIMENT_WORK_STATUS = { 0: '待处理', 1: '处理中', 2: '已回复', 3: '已关闭' } as const

export type SentimentWorkStatus = keyof typeof SENTIMENT_WORK_STATUS

/** Suggested departments for answering a bad review; the first one is preselected. Others can be typed. */
export const SENTIMENT_DEPARTMENTS = ['运营部', '后勤部', '市场部', '安全部', '客服中心'] as const

export interface SentimentComment {
  commentId: Id
  /** "pos" or "neg"; any other value is neutral. */
  label: string
  labelDesc: string
  platform: string
  platformName?: string
  /** Number of stars. */
  rating?: Id | null
  postTime?: string
  content: string
  topics?: string[]
  /** From -1 (negative) to 1 (positive). */
  score?: number
  /** Identifies the author, whose name isn't known. */
  authorHash?: string
}

/** Ratios are in percent. */
export interface SentimentOverview {
  total?: number
  positive?: number
  neutral?: number
  negative?: number
  negRatio?: number
  /** From -1 (negative) to 1 (positive). */
  avgScore?: number | null
  rangeFrom?: string
  rangeTo?: string
  complianceTip?: string
  /** Number of comments by rating. Each key begins with the number of stars. */
  ratingDistribution?: Record<string, number>
  recentComments?: SentimentComment[]
}

export interface SentimentTopicStat {
  topic: string
  count: number
  /** In percent. */
  negRatio: number
}

export interface SentimentWorkOrder {
  workId: Id
  workNo: string
  /** The review that the order is about. */
  commentId?: Id
  status: SentimentWorkStatus
  statusDesc?: string
  topic?: string
  dept?: string
  /** Text of the review. */
  content: string
  /** What was done, and the answer to the visitor. */
  reply?: string
  createTime?: string
}

export interface SentimentWorkCreate {
  commentId: Id
  topic?: string
  dept: string
  content: string
}

/** Without `reply`, the service deletes an existing reply. */
export interface SentimentWorkUpdate {
  dept: string
  status: SentimentWorkStatus
  reply?: string
}
