/* Refunds of paid orders: everything at once in the shop, or ticket by ticket at the ticket window. */
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { accountOf, bookPayment, type Deduction } from '../../memberAccounts/memberBook'
import { STATUS as TICKET_STATUS, type Order } from '../../orders/orderBook'
import type { OrderListener } from '../../orders/orderEvents'
import { refundOrder, isSpent, refundableCent } from '../../refunds/refundBook'
import { linesFor } from './orderState'
import {
  changeStock,
  releaseReserved,
  EC_ORDER_STATUS_CODES,
  shopOrders,
  ticketNumbersOf,
  type ShopOrder,
} from './shopOrders'
import { nonTicketLinesOf, paidCentOf, ticketsOf } from './shopSales'

/** Exchanged tickets were settled in cash at the ticket window, and are refunded there. */
const wasExchanged = ({ payMethod }: Order): boolean => payMethod === 'cash'

const isReturnable = (scope: Scope, ticket: Order): boolean =>
  ticket.bookDate >= scope.day() &&
  !wasExchanged(ticket) &&
  ticket.tickets.some((one) => !one.refunded && !isSpent(scope, one))

/** The amount that a refund would return now. */
export const returnableCent = (scope: Scope, order: ShopOrder): number =>
  ticketsOf(scope, order.lines)
    .filter((ticket) => isReturnable(scope, ticket))
    .reduce((sum, ticket) => sum + refundableCent(scope, ticket), paidCentOf(linesFor(order, 'refund')))

/** An order with only tickets is refunded here as a whole, or otherwise at the ticket window. */
function requireAllRefundable(scope: Scope, tickets: Order[]): void {
  if (tickets.some((ticket) => refundableCent(scope, ticket) < ticket.amountCent)) {
    refuse('部分门票已使用或已退，其余的请到售票窗口退')
  }
  if (tickets.some((ticket) => ticket.bookDate < scope.day())) refuse('游玩日期已过，不能退票')
  if (tickets.some(wasExchanged)) refuse('该票已在窗口换票，请到售票窗口退')
}

/** Refunds everything that is unused. The rest of the order stays valid. */
export function refundShopOrder(scope: Scope, order: ShopOrder, reason: string, time = scope.now()): void {
  const goods = linesFor(order, 'refund')
  const tickets = ticketsOf(scope, order.lines)
  if (!goods.length) requireAllRefundable(scope, tickets)
  returnToMember(scope, order, paidCentOf(goods))
  for (const line of goods) {
    changeStock(scope, line, line.quantity)
    line.refundTime = time
  }
  order.status = EC_ORDER_STATUS_CODES.toUse
  for (const ticket of tickets.filter((one) => isReturnable(scope, one))) {
    refundOrder(scope, ticket, { amountCent: refundableCent(scope, ticket), type: 'FULL', reason })
  }
  closeIfAllRefunded(scope, order)
}

/** Closes the order once everything is refunded. Until then its coupon stays used. */
function closeIfAllRefunded(scope: Scope, order: ShopOrder): void {
  const isOver =
    nonTicketLinesOf(order.lines).every(({ refundTime }) => refundTime) &&
    ticketsOf(scope, order.lines).every(({ status }) => status === TICKET_STATUS.refunded)
  if (order.status === EC_ORDER_STATUS_CODES.refunded || !isOver) return
  releaseReserved(scope, order)
  order.status = EC_ORDER_STATUS_CODES.refunded
}

/** Takes an amount out of `order.deduction`, the part that the member account paid: points first, gift money last. */
function splitDeduction(order: ShopOrder, amountCent: number): Deduction | undefined {
  const { deduction } = order
  if (!deduction) return undefined
  const pointUsed = Math.min(deduction.pointUsed, amountCent)
  const principalCent = Math.min(deduction.principalCent, amountCent - pointUsed)
  const giftCent = Math.min(deduction.giftCent, amountCent - pointUsed - principalCent)
  order.deduction = {
    pointUsed: deduction.pointUsed - pointUsed,
    principalCent: deduction.principalCent - principalCent,
    giftCent: deduction.giftCent - giftCent,
  }
  return { pointUsed, principalCent, giftCent }
}

/** Returns the member account's part of the payment. The payment provider returns the rest. */
function returnToMember(scope: Scope, order: ShopOrder, amountCent: number): void {
  const account = accountOf(scope, order.userId)
  const part = splitDeduction(order, amountCent)
  if (account && part) bookPayment(scope, account, part, order.orderNo, -1)
}

const shopOrderOf = (scope: Scope, ticket: Order) =>
  shopOrders(scope).where(({ lines }) => ticketNumbersOf(lines).includes(ticket.orderNo))[0]

/** Applies refunds and exchanges at the ticket window to the shop order as well. */
export const shopOrderListener: OrderListener = {
  /** From now on, the visitor's order and code page show the new ticket. */
  exchanged(scope, oldOrder, newOrder) {
    const order = shopOrderOf(scope, oldOrder)
    if (!order) return
    const line = order.lines.find(({ ticketOrder }) => ticketOrder === oldOrder.orderNo)!
    Object.assign(line, {
      ticketOrder: newOrder.orderNo,
      productName: `${newOrder.ticketTypeName}（窗口换票）`,
    })
    // Money settled in another way at the window must not go back to the member account as well.
    if (newOrder.payMethod !== oldOrder.payMethod) splitDeduction(order, oldOrder.amountCent)
  },

  /** Returns the member account's money, and the coupon once everything is refunded. */
  refunded(scope, ticket, amountCent) {
    const order = shopOrderOf(scope, ticket)
    if (!order || order.status === EC_ORDER_STATUS_CODES.refunded) return
    if (ticket.payMethod !== 'cash') returnToMember(scope, order, amountCent)
    closeIfAllRefunded(scope, order)
  },
}
