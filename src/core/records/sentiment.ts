import type { Id } from './common'

export const SENTIMENT_WORK_STATUS = { 0: '待处理', 1: '处理中', 2: '已回复', 3: '已关闭' } as const

export type SentimentWorkStatus = keyof typeof SENTIMENT_WORK_STATUS

/** Who usually answers a bad review; others can be named, too. The first one is asked unless somebody chooses. */
export const SENTIMENT_DEPARTMENTS = ['运营部', '后勤部', '市场部', '安全部', '客服中心'] as const

export interface SentimentComment {
  commentId: Id
  /** "pos", "neg"; anything else is neutral. */
  label: string
  labelDesc: string
  platform: string
  platformName?: string
  /** Stars. */
  rating?: Id | null
  postTime?: string
  content: string
  topics?: string[]
  /** From -1 to 1. */
  score?: number
  /** All that is known of the author. */
  authorHash?: string
}

/** The ratios are percentages. */
export interface SentimentOverview {
  total?: number
  positive?: number
  neutral?: number
  negative?: number
  negRatio?: number
  avgScore?: number | null
  rangeFrom?: string
  rangeTo?: string
  complianceTip?: string
  /** How many comments gave so many stars. The key begins with their number. */
  ratingDistribution?: Record<string, number>
  recentComments?: SentimentComment[]
}

export interface SentimentTopicStat {
  topic: string
  count: number
  negRatio: number
}

export interface SentimentWorkOrder {
  workId: Id
  workNo: string
  /** The review behind it. */
  commentId?: Id
  status: SentimentWorkStatus
  statusDesc?: string
  topic?: string
  dept?: string
  /** The review. */
  content: string
  /** What was done, and what the visitor was told. */
  reply?: string
  createTime?: string
}

export interface SentimentWorkCreate {
  commentId: Id
  topic?: string
  dept: string
  content: string
}

/** Without a reply, a former one is taken back. */
export interface SentimentWorkUpdate {
  dept: string
  status: SentimentWorkStatus
  reply?: string
}
