/* What the shop has taken, from the member account, through a third party, or both. */
import type { Scope } from '../../core/world'
import { orderBook, type Order } from '../../orders/orderBook'
import { isForGate, SHOP_STATUS, shopOrders, type ShopLine, type ShopOrder } from './shopOrders'

export const isSold = ({ payTime, status }: ShopOrder): boolean =>
  !!payTime && status !== SHOP_STATUS.refunded

export const paidCentOf = (lines: ShopLine[]): number =>
  lines.reduce((sum, { paidCent }) => sum + paidCent, 0)

/** The ticket orders that an order has made. */
export const ticketsOf = (scope: Scope, { ticketOrders }: ShopOrder): Order[] =>
  ticketOrders.map((orderNo) => orderBook(scope).find(orderNo)!)

/** What its tickets have brought in: the counter takes them back one by one, or exchanges them for others. */
export const ticketCentOf = (scope: Scope, order: ShopOrder): number =>
  ticketsOf(scope, order).reduce((sum, { amountCent, refundedCent }) => sum + amountCent - refundedCent, 0)

/** What was bought besides tickets, given back or not: tickets are ticket orders, and count there. */
export const extrasOf = (order: ShopOrder): ShopLine[] =>
  order.lines.filter((line) => !isForGate(line, order))

export interface ExtraMove {
  order: ShopOrder
  productName: string
  time: number
  /** Below zero when it went back. */
  cent: number
  kind: 'sale' | 'refund'
}

/** The money of everything besides tickets, when it came and when it went back. */
export const extraMoves = (scope: Scope): ExtraMove[] =>
  shopOrders(scope)
    .where(({ payTime }) => !!payTime)
    .flatMap((order) =>
      extrasOf(order).flatMap(({ productName, paidCent, refundTime }): ExtraMove[] => [
        { order, productName, time: order.payTime!, cent: paidCent, kind: 'sale' },
        ...(refundTime
          ? [{ order, productName, time: refundTime, cent: -paidCent, kind: 'refund' as const }]
          : []),
      ]),
    )
