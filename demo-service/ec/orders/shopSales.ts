/* Sales of the shop, however they were paid. */
import type { Scope } from '../../core/world'
import { orderBook, type Order } from '../../orders/orderBook'
import type { Product } from '../products/productBook'
import {
  EC_ORDER_STATUS_CODES,
  shopOrders,
  ticketNumbersOf,
  type ShopLine,
  type ShopOrder,
} from './shopOrders'

export const isSold = ({ payTime, status }: ShopOrder): boolean =>
  !!payTime && status !== EC_ORDER_STATUS_CODES.refunded

export const paidCentOf = (lines: ShopLine[]): number =>
  lines.reduce((sum, { paidCent }) => sum + paidCent, 0)

export const ticketsOf = (scope: Scope, lines: ShopLine[]): Order[] =>
  ticketNumbersOf(lines).map((orderNo) => orderBook(scope).find(orderNo)!)

/** Lines other than tickets, refunded or not. Tickets are counted by their ticket orders. */
export const nonTicketLinesOf = (lines: ShopLine[]): ShopLine[] =>
  lines.filter(({ ticketOrder }) => !ticketOrder)

/** The amount paid, less refunds. The ticket window may have refunded or exchanged single tickets. */
export const netCentOf = (scope: Scope, lines: ShopLine[]): number =>
  ticketsOf(scope, lines).reduce(
    (sum, { amountCent, refundedCent }) => sum + amountCent - refundedCent,
    paidCentOf(nonTicketLinesOf(lines).filter(({ refundTime }) => !refundTime)),
  )

/** The quantity sold, less refunds. Tickets are counted over all channels. */
export function soldOf(scope: Scope, { productId, ticketTypeId }: Product): number {
  const quantities = ticketTypeId
    ? orderBook(scope)
        .orders.filter((order) => order.ticketTypeId === ticketTypeId && order.payTime)
        .map(({ tickets }) => tickets.filter(({ refunded }) => !refunded).length)
    : shopOrders(scope)
        .where(({ payTime }) => !!payTime)
        .flatMap(({ lines }) => lines.filter((line) => line.productId === productId && !line.refundTime))
        .map(({ quantity }) => quantity)
  return quantities.reduce((sum, quantity) => sum + quantity, 0)
}

export interface OtherSale {
  order: ShopOrder
  productName: string
  time: number
  /** Negative for a refund. */
  cent: number
  kind: 'sale' | 'refund'
}

/** Sales and refunds of everything but tickets, each at its own time. */
export const otherSales = (scope: Scope): OtherSale[] =>
  shopOrders(scope)
    .where(({ payTime }) => !!payTime)
    .flatMap((order) =>
      nonTicketLinesOf(order.lines).flatMap(({ productName, paidCent, refundTime }): OtherSale[] => [
        { order, productName, time: order.payTime!, cent: paidCent, kind: 'sale' },
        ...(refundTime
          ? [{ order, productName, time: refundTime, cent: -paidCent, kind: 'refund' as const }]
          : []),
      ]),
    )
