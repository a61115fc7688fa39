/*
 * Maps the sentiment routes to the overview, topic and report calculations, and handles the work
 * orders made from reviews. The figures are computed from the comments on each request, while work
 * orders are stored in their own book. A new order is checked against that book before it is
 * added.
 */
import {
  SENTIMENT_WORK_STATUS,
  type SentimentWorkCreate,
  type SentimentWorkUpdate,
} from '../../src/core/records/sentiment'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { idIn, oneOf, optional, withMessage, text, type Fields } from '../core/input'
import { changeIn, listOf } from '../core/lists'
import { refuse } from '../core/refusal'
import { comments } from './comments'
import { overviewOf, topicsOf } from './sentimentSums'
import { weeklyReport } from './weeklyReport'
import { nextNumber, workOrders } from './workOrders'

const dept = withMessage('请填写责任部门', text(40))

const newOrder: Fields<SentimentWorkCreate> = {
  commentId: idIn(comments),
  topic: optional(text(30)),
  dept,
  content: text(2000),
}

/**
 * Has no commentId or content, so handling an order can't move it to another review.
 */
const handling: Fields<SentimentWorkUpdate> = {
  dept,
  status: oneOf(SENTIMENT_WORK_STATUS),
  reply: optional(text(1000)),
}

/** Creates a work order. Each review can have only one, even if two users send it at the same time. */
function createOrder({ scope, read }: Call): void {
  // There is no await from here to the `add` below, so no other request can run between the check
  // and the write. An await in between would let two orders for one review through.
  const order = read(newOrder)
  const existing = workOrders(scope).where(({ commentId }) => commentId === order.commentId)[0]
  if (existing) refuse(`该评论已转为工单 ${existing.workNo}`)
  workOrders(scope).add({
    ...order,
    commentId: Number(order.commentId),
    workNo: nextNumber(scope),
    status: 0,
    createTime: scope.time(),
  })
}

export const sentimentArea: Area = allow('menu:sentiment', {
  'GET /api/v1/sentiment/overview': ({ scope }) => overviewOf(scope),
  'GET /api/v1/sentiment/topics': ({ scope }) => topicsOf(scope),
  'GET /api/v1/sentiment/weeklyReport': ({ scope }) => weeklyReport(scope),
  'GET /api/v1/sentiment/workflow/list': listOf(workOrders, {
    filterBy: ['status'],
    // The stored status is a code, so the label is added only for display.
    view: (order) => ({ ...order, statusDesc: SENTIMENT_WORK_STATUS[order.status] }),
  }),
  'POST /api/v1/sentiment/workflow/create': createOrder,
  'PUT /api/v1/sentiment/workflow/{workId}': changeIn(workOrders, handling),
})
