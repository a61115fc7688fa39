/*
 * Holds the book of work orders and makes their numbers. The seeds are derived from the negative
 * reviews: the first two are skipped and the next ones are paired with the entries of `HANDLED`.
 * Seeded and new orders share `numberOf`, so their numbers look alike.
 */
import type { SentimentWorkStatus } from '../../src/core/records/sentiment'
import { records, type Scope } from '../core/world'
import { comments, isNegative } from './comments'

export interface WorkOrderRecord {
  workId: number
  workNo: string
  commentId: number
  status: SentimentWorkStatus
  topic?: string
  dept: string
  content: string
  reply?: string
  createTime: string
}

/** Seeded work orders for the older negative reviews, the latest first. */
const HANDLED: Array<Pick<WorkOrderRecord, 'status' | 'dept' | 'reply'>> = [
  { status: 0, dept: '后勤部' },
  { status: 1, dept: '安全部', reply: '已与停车场核对余位数据，入口余位屏本周内恢复。' },
  { status: 2, dept: '运营部', reply: '码头已增设排队护栏和一名引导员，感谢您的提醒，欢迎再来。' },
  { status: 2, dept: '后勤部', reply: '沙滩沿线新增 12 个垃圾桶，清运改为每日三次。' },
  { status: 3, dept: '客服中心', reply: '退款已到账，并已向您电话致歉。' },
]

/** The number of negative reviews, the newest ones, that have no work order yet. */
const REVIEWS_WITHOUT_ORDER = 2
const HOUR_MS = 3_600_000

/**
 * The first ten characters of the time are the date: 2027-01-05 with count 3 gives YQ202701050003.
 */
const numberOf = (createTime: string, count: number) =>
  `YQ${createTime.slice(0, 10).replaceAll('-', '')}${String(count).padStart(4, '0')}`

/**
 * The count runs over the whole book and doesn't restart each day. With five orders stored, the
 * next number ends in 0006 whatever the date.
 */
export const nextNumber = (scope: Scope): string => numberOf(scope.time(), workOrders(scope).all().length + 1)

export const workOrders = records<WorkOrderRecord>(
  'workId',
  (scope) =>
    comments(scope)
      .where(isNegative)
      .slice(REVIEWS_WITHOUT_ORDER, REVIEWS_WITHOUT_ORDER + HANDLED.length)
      .map(({ commentId, topics, content, postTime }, index) => {
        // `scope.time` is given the distance from now, hence the subtraction. The order is dated
        // one hour after its review.
        const createTime = scope.time(Date.parse(postTime.replace(' ', 'T')) + HOUR_MS - scope.now())
        // Counts down, since the latest order comes first: with five orders, index 0 gets 5 and
        // index 4 gets 1. The reversal below then puts the lowest number first.
        const workNo = numberOf(createTime, HANDLED.length - index)
        return { commentId, topic: topics[0], content, createTime, workNo, ...HANDLED[index] }
      })
      .reverse(),
  '工单不存在或已删除',
)
