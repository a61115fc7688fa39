/* What every report counts as tickets: the ticket orders, and the annual passes sold beside them with their entries. */
import { passEntries, passSales } from '../annualPasses/passSales'
import type { Scope } from '../core/world'
import { orderBook, type Order } from '../orders/orderBook'
import { refunds, type RefundRecord } from '../refunds/refundBook'

export const soldOrders = (scope: Scope): Order[] => [
  ...orderBook(scope).orders,
  ...passSales(scope).map(({ order }) => order),
  ...passEntries(scope),
]

export type PaidBack = Pick<RefundRecord, 'time' | 'ticketQty' | 'amountCent'> & { order: Order }

export const paidBack = (scope: Scope): PaidBack[] => [
  ...refunds(scope)
    .all()
    .flatMap(({ orderNo, time, ticketQty, amountCent }) => {
      const order = orderBook(scope).find(orderNo)
      return order ? [{ order, time, ticketQty, amountCent }] : []
    }),
  ...passSales(scope).flatMap(({ order, refundTime: time }) =>
    time ? [{ order, time, ticketQty: 1, amountCent: order.refundedCent }] : [],
  ),
]
