import type { RefundType } from '../../src/core/records/refunds'
import { cards, isRefundable, refundCard } from '../cards/cardBook'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { ticketCentOf, orderBook, STATUS, type Order, type Ticket } from '../orders/orderBook'
import { notifyOrderListeners } from '../orders/orderEvents'
import { openShiftOf } from '../shifts/shiftBook'

export interface RefundRecord {
  refundNo: string
  orderNo: string
  amountCent: number
  /** The number of voided tickets; 0 when only a part of a ticket's price was refunded. */
  ticketQty: number
  type: RefundType
  reason: string
  payMethod: string
  shiftNo?: string
  expired: boolean
  /** Always 1 (refunded): the demo service refunds at once. */
  status: number
  time: number
}

const REASONS = ['行程有变', '天气原因', '同行人身体不适', '选错日期', '重复购买']

/** The time between seeded sales and their refunds; short, so that both belong to the same shift. */
const QUARTER_HOUR_MS = 15 * 60_000

/** A refund for each seeded order that has the status "refunded". */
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

/** Whether a ticket can't be refunded any more: it was used, or its member card was activated or refunded. */
export function isSpent(scope: Scope, ticket: Ticket): boolean {
  const card = cards(scope).find(ticket.ticketNo)
  return ticket.usedCount > 0 || (!!card && !isRefundable(card))
}

/** The amount that can still be refunded: the price of all tickets that aren't spent, minus earlier refunds. */
export function refundableCent(scope: Scope, order: Order): number {
  if (!order.payTime || order.status === STATUS.refunded || order.status === STATUS.cancelled) return 0
  const valid = order.tickets.filter((ticket) => !ticket.refunded)
  const spent = valid.filter((ticket) => isSpent(scope, ticket))
  // Custom amounts can leave some cents of a ticket that is already void. They can't be refunded.
  if (spent.length === valid.length) return 0
  const spentCent = spent.reduce((sum, ticket) => sum + ticketCentOf(order, ticket), 0)
  return Math.max(0, order.amountCent - spentCent - order.refundedCent)
}

/** The caller's open shift. Cash can't be refunded without one, because it is taken from the shift's drawer. */
export function shiftOfRefund(scope: Scope, order: Order, caller: Caller): string | undefined {
  const shift = openShiftOf(scope, caller.userId)
  if (!shift && order.payMethod === 'cash') refuse('当前未开班，请先开班再退现金')
  return shift?.shiftNo
}

type RefundRequest = Pick<RefundRecord, 'amountCent' | 'type' | 'reason' | 'shiftNo'> & { payMethod?: string }

/** The amount to refund for one ticket of an order. */
export function ticketRefundCent(scope: Scope, order: Order, ticketNo: string): number {
  const ticket = order.tickets.find((one) => one.ticketNo === ticketNo)!
  return Math.min(ticketCentOf(order, ticket), refundableCent(scope, order))
}

/**
 * Refunds an amount, by default with the payment method of the order. Voids as many unused tickets as the amount
 * pays for, or only the given ticket.
 */
export function refundOrder(
  scope: Scope,
  order: Order,
  request: RefundRequest,
  ticketNo?: string,
): RefundRecord {
  const { amountCent } = request
  // Must come before the order changes, because seeded refunds are derived from the orders.
  const book = refunds(scope)
  const unused = order.tickets.filter(
    (ticket) => !ticket.refunded && !isSpent(scope, ticket) && (!ticketNo || ticket.ticketNo === ticketNo),
  )
  const isFullRefund = amountCent >= refundableCent(scope, order)
  // Several partial refunds can add up to a whole ticket.
  const refundedTicketCount = Math.floor((order.refundedCent + amountCent) / Math.max(1, order.priceCent))
  const voidedCount = isFullRefund
    ? unused.length
    : refundedTicketCount - order.tickets.filter((one) => one.refunded).length
  const returned = unused.slice(0, Math.max(0, voidedCount))
  for (const ticket of returned) {
    ticket.refunded = true
    const card = cards(scope).find(ticket.ticketNo)
    if (card) refundCard(scope, card, request.reason || '订单退款')
  }
  order.refundedCent += amountCent
  order.status = order.tickets.every((ticket) => ticket.refunded) ? STATUS.refunded : STATUS.partlyRefunded

  const refund = book.add({
    refundNo: `R${order.orderNo}${order.refundedCent === amountCent ? '' : `-${order.refundedCent}`}`,
    orderNo: order.orderNo,
    payMethod: order.payMethod!,
    ticketQty: returned.length,
    ...request,
    expired: order.bookDate < scope.day(),
    status: 1,
    time: scope.now(),
  })
  if (!order.exchangedFor) notifyOrderListeners('refunded', scope, order, amountCent)
  return refund
}
