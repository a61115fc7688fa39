/* What the shop has taken, from the member account, through a third party, or both. */
import type { Scope } from '../../core/world'
import { orderBook, type Order } from '../../orders/orderBook'
import type { Product } from '../products/productBook'
import { SHOP_STATUS, shopOrders, ticketNumbersOf, type ShopLine, type ShopOrder } from './shopOrders'

export const isSold = ({ payTime, status }: ShopOrder): boolean =>
  !!payTime && status !== SHOP_STATUS.refunded

export const paidCentOf = (lines: ShopLine[]): number =>
  lines.reduce((sum, { paidCent }) => sum + paidCent, 0)

export const ticketsOf = (scope: Scope, lines: ShopLine[]): Order[] =>
  ticketNumbersOf(lines).map((orderNo) => orderBook(scope).find(orderNo)!)

/** What was bought besides tickets, given back or not: tickets are ticket orders, and count there. */
export const extrasOf = (lines: ShopLine[]): ShopLine[] => lines.filter(({ ticketOrder }) => !ticketOrder)

/** What was paid and has stayed: the counter takes tickets back one by one, or exchanges them for others. */
export const keptCentOf = (scope: Scope, lines: ShopLine[]): number =>
  ticketsOf(scope, lines).reduce(
    (sum, { amountCent, refundedCent }) => sum + amountCent - refundedCent,
    paidCentOf(extrasOf(lines).filter(({ refundTime }) => !refundTime)),
  )

/** How much of a product was sold and has stayed so; of tickets, also at the gate. */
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
      extrasOf(order.lines).flatMap(({ productName, paidCent, refundTime }): ExtraMove[] => [
        { order, productName, time: order.payTime!, cent: paidCent, kind: 'sale' },
        ...(refundTime
          ? [{ order, productName, time: refundTime, cent: -paidCent, kind: 'refund' as const }]
          : []),
      ]),
    )
