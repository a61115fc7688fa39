import type { RefundType } from '../../src/core/records/refunds'
import { cards, isRefundable, refundCard } from '../cards/cardBook'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { centOf, orderBook, STATUS, type Order, type Ticket } from '../orders/orderBook'
import { announce } from '../orders/orderNews'
import { openShiftOf } from '../shifts/shiftBook'

export interface RefundRecord {
  refundNo: string
  orderNo: string
  amountCent: number
  /** How many tickets it voided; none when only a part of a ticket's price went back. */
  ticketQty: number
  type: RefundType
  reason: string
  payMethod: string
  shiftNo?: string
  expired: boolean
  /** 1: the money went back at once, as it always does here. */
  status: number
  time: number
}

const REASONS = ['行程有变', '天气原因', '同行人身体不适', '选错日期', '重复购买']

/** Soon enough for the window that sold the ticket to be open still. */
const QUARTER_HOUR_MS = 15 * 60_000

/** The refunds behind the seeded orders that were given back. */
const seededRefunds = (scope: Scope): Array<Partial<RefundRecord>> =>
  orderBook(scope)
    .orders.filter((order) => order.status === STATUS.refunded)
    .map((order, index) => ({
      refundNo: `R${order.orderNo}`,
      orderNo: order.orderNo,
      amountCent: order.amountCent,
      ticketQty: order.tickets.length,
      type: 'FULL',
      reason: REASONS[index % REASONS.length],
      payMethod: order.payMethod!,
      shiftNo: order.shiftNo,
      expired: false,
      status: 1,
      time: Math.min(order.payTime! + QUARTER_HOUR_MS, scope.now()),
    }))

export const refunds = records<RefundRecord>('refundNo', seededRefunds, '退款记录不存在')

export const refundsOfShift = (scope: Scope, shiftNo: string): RefundRecord[] =>
  refunds(scope).where((refund) => refund.shiftNo === shiftNo)

/** Used at the gate; a member card is spent once it is activated, or was given back by itself. */
export function isSpent(scope: Scope, ticket: Ticket): boolean {
  const card = cards(scope).find(ticket.ticketNo)
  return ticket.usedCount > 0 || (!!card && !isRefundable(card))
}

/** What can still be given back: the tickets that are not spent, less what went back already. */
export function refundableCent(scope: Scope, order: Order): number {
  if (!order.payTime || order.status === STATUS.refunded || order.status === STATUS.cancelled) return 0
  const kept = order.tickets.filter((ticket) => !ticket.refunded)
  const spent = kept.filter((ticket) => isSpent(scope, ticket))
  // A typed amount can have left some cents of a ticket that it voided.
  if (spent.length === kept.length) return 0
  const spentCent = spent.reduce((sum, ticket) => sum + centOf(order, ticket), 0)
  return Math.max(0, order.amountCent - spentCent - order.refundedCent)
}

/** The shift of whoever gives money back; cash can only come out of a drawer that somebody answers for. */
export function shiftOfRefund(scope: Scope, order: Order, caller: Caller): string | undefined {
  const shift = openShiftOf(scope, caller.userId)
  if (!shift && order.payMethod === 'cash') refuse('当前未开班，请先开班再退现金')
  return shift?.shiftNo
}

type Return = Pick<RefundRecord, 'amountCent' | 'type' | 'reason' | 'shiftNo'> & { payMethod?: string }

/** What goes back for one of an order's tickets. */
export function ticketRefundCent(scope: Scope, order: Order, ticketNo: string): number {
  const ticket = order.tickets.find((one) => one.ticketNo === ticketNo)!
  return Math.min(centOf(order, ticket), refundableCent(scope, order))
}

/**
 * Gives money back, the way it came if nothing else is said, and voids as many unused tickets as it pays
 * for, or the one that is named.
 */
export function giveBack(scope: Scope, order: Order, given: Return, ticketNo?: string): RefundRecord {
  const { amountCent } = given
  // Before the order changes: the seeds follow from the orders.
  const book = refunds(scope)
  const unused = order.tickets.filter(
    (ticket) => !ticket.refunded && !isSpent(scope, ticket) && (!ticketNo || ticket.ticketNo === ticketNo),
  )
  const everything = amountCent >= refundableCent(scope, order)
  // What went back bit by bit adds up to whole tickets.
  const paidBack = Math.floor((order.refundedCent + amountCent) / Math.max(1, order.priceCent))
  const voided = everything ? unused.length : paidBack - order.tickets.filter((one) => one.refunded).length
  const returned = unused.slice(0, Math.max(0, voided))
  for (const ticket of returned) {
    ticket.refunded = true
    const card = cards(scope).find(ticket.ticketNo)
    if (card) refundCard(scope, card, given.reason || '订单退款')
  }
  order.refundedCent += amountCent
  order.status = order.tickets.every((ticket) => ticket.refunded) ? STATUS.refunded : STATUS.partlyRefunded

  const refund = book.add({
    refundNo: `R${order.orderNo}${order.refundedCent === amountCent ? '' : `-${order.refundedCent}`}`,
    orderNo: order.orderNo,
    payMethod: order.payMethod!,
    ticketQty: returned.length,
    ...given,
    expired: order.bookDate < scope.day(),
    status: 1,
    time: scope.now(),
  })
  if (!order.exchangedFor) announce('refunded', scope, order, amountCent)
  return refund
}
