/*
 * What the shop has taken. An order counts once, at its payment, with everything that was paid for it: from
 * the member account, through a third party, or both.
 */
import type { Scope } from '../../core/world'
import { orderBook } from '../../orders/orderBook'
import { isTicket, SHOP_STATUS, type ShopLine, type ShopOrder } from './shopOrders'

export const isSold = ({ payTime, status }: ShopOrder): boolean =>
  !!payTime && status !== SHOP_STATUS.refunded

export const paidCentOf = (lines: ShopLine[]): number =>
  lines.reduce((sum, { paidCent }) => sum + paidCent, 0)

/** Tickets go back one by one at the counter. */
export const returnedCent = (scope: Scope, { ticketOrders }: ShopOrder): number =>
  ticketOrders.reduce((sum, orderNo) => sum + (orderBook(scope).find(orderNo)?.refundedCent ?? 0), 0)

/** What is left of a payment after tickets, or the goods beside them, went back. */
export const keptCent = (scope: Scope, order: ShopOrder): number =>
  order.payCent - returnedCent(scope, order) - paidCentOf(order.lines.filter(({ refunded }) => refunded))

/** What was bought besides tickets, and kept: tickets are ticket orders, and count there. */
export const extrasOf = ({ lines }: ShopOrder): ShopLine[] =>
  lines.filter((line) => !isTicket(line) && !line.refunded)
