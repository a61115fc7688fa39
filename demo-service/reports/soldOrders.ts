/* The orders and refunds behind all reports: ticket orders, annual passes, and free entries with passes and cards. */
import { passSales } from '../annualPasses/passSales'
import type { Scope } from '../core/world'
import { orderBook, type Order } from '../orders/orderBook'
import { refunds, type RefundRecord } from '../refunds/refundBook'
import { freeEntries } from './freeEntries'

export const soldOrders = (scope: Scope): Order[] => [
  ...orderBook(scope).orders,
  ...passSales(scope).map(({ order }) => order),
  ...freeEntries(scope),
]

export type CountedRefund = Pick<RefundRecord, 'time' | 'ticketQty' | 'amountCent'> & { order: Order }

/**
 * Ticket refunds and pass refunds end up in one shape. A pass counts as one ticket and takes its
 * amount from the order itself, and it is listed only once its `refundTime` is set.
 */
export const countedRefunds = (scope: Scope): CountedRefund[] => [
  ...refunds(scope)
    .all()
    .flatMap(({ orderNo, time, ticketQty, amountCent }) => {
      // A refund whose order number isn't in the order book is left out: the empty array vanishes
      // in `flatMap`, so each result has an order.
      const order = orderBook(scope).find(orderNo)
      return order ? [{ order, time, ticketQty, amountCent }] : []
    }),
  ...passSales(scope).flatMap(({ order, refundTime: time }) =>
    time ? [{ order, time, ticketQty: 1, amountCent: order.refundedCent }] : [],
  ),
]
