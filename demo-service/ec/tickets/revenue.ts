/* What visitors pay for tickets, and what the same visitors buy besides. */
import { moveDay } from '../../../src/core/lib/calendar'
import { formatDate } from '../../../src/core/lib/dates'
import type { FunnelStage, RevenueCompare } from '../../../src/core/records/ec/tickets'
import { passSales } from '../../annualPasses/passBook'
import { daysBetween } from '../../core/days'
import { groupBy } from '../../core/groups'
import type { Scope } from '../../core/world'
import { orderBook, STATUS } from '../../orders/orderBook'
import { byDay, daysFrom, nothing, percentOf, sumSales } from '../../reports/salesSums'
import { shopOrders, type ShopOrder } from '../orders/shopOrders'
import { extrasOf, isSold, paidCentOf } from '../orders/shopSales'

const FUNNEL_DAYS = 30

const hasExtras = (order: ShopOrder) => extrasOf(order).length > 0

const isWithin = (from: string, to: string) => (time?: number) => {
  const day = time ? formatDate(time) : ''
  return day >= from && day <= to
}

/**
 * Tickets count as in the reports: refunds go off on the day on which they were paid out. Annual passes are
 * no tickets, and count with the shop's orders.
 */
function salesByDay(scope: Scope, from: string, to: string) {
  const tickets = sumSales(scope, daysFrom(from, to), byDay)
  const extras = groupBy(
    shopOrders(scope).where((order) => isSold(order) && hasExtras(order)),
    ({ payTime }) => formatDate(payTime!),
  )
  const passes = groupBy(passSales(scope), ({ payTime }) => formatDate(payTime))
  return daysBetween(from, to).map((date) => {
    const { netCent, qty, refundedTickets } = tickets.get(date) ?? nothing()
    const orders = extras.get(date) ?? []
    const sold = passes.get(date) ?? []
    return {
      date,
      ticketCent: netCent,
      ticketQty: qty - refundedTickets,
      ecCent:
        orders.reduce((sum, order) => sum + paidCentOf(extrasOf(order)), 0) +
        sold.reduce((sum, { priceCent }) => sum + priceCent, 0),
      ecQty: orders.length + sold.length,
    }
  })
}

type Day = ReturnType<typeof salesByDay>[number]

const sumOf = (days: Day[], field: Exclude<keyof Day, 'date'>): number =>
  days.reduce((sum, day) => sum + day[field], 0)

/** Buyers are known by their phone number, at the window as in the shop. */
function buyers(scope: Scope, from: string, to: string) {
  const isNow = isWithin(from, to)
  const tickets = orderBook(scope).orders.filter(
    ({ payTime, status, buyerPhone }) => buyerPhone && status !== STATUS.refunded && isNow(payTime),
  )
  const withTicket = new Set(tickets.map(({ buyerPhone }) => buyerPhone))
  const orders = shopOrders(scope).where(
    (order) => withTicket.has(order.buyerPhone) && hasExtras(order) && isNow(order.createTime),
  )
  const phones = (some: ShopOrder[]) => new Set(some.map(({ buyerPhone }) => buyerPhone)).size
  return { tickets: withTicket.size, ordered: phones(orders), bought: phones(orders.filter(isSold)) }
}

export function compareRevenue(scope: Scope, from: string, to: string): RevenueCompare {
  const days = salesByDay(scope, from, to)
  const before = days.length ? salesByDay(scope, moveDay(from, -days.length), moveDay(from, -1)) : []
  const [ticketCent, ecCent] = [sumOf(days, 'ticketCent'), sumOf(days, 'ecCent')]
  const { tickets, bought } = buyers(scope, from, to)
  return {
    summary: {
      ticketAmountYuan: ticketCent / 100,
      ticketQty: sumOf(days, 'ticketQty'),
      ecAmountYuan: ecCent / 100,
      ecQty: sumOf(days, 'ecQty'),
      totalAmountYuan: (ticketCent + ecCent) / 100,
      crossSellRate: tickets ? percentOf(bought, tickets) : null,
    },
    days: days.map(({ date, ticketCent, ticketQty, ecCent, ecQty }) => ({
      ...{ date, ticketQty, ecQty },
      ticketAmountYuan: ticketCent / 100,
      ecAmountYuan: ecCent / 100,
    })),
    ticketAmount: ticketCent / 100,
    ecAmount: ecCent / 100,
    ticketAmountPrev: sumOf(before, 'ticketCent') / 100,
    ecAmountPrev: sumOf(before, 'ecCent') / 100,
  }
}

/** How many of the last weeks' visitors went on to the shop. */
export function conversionFunnel(scope: Scope): FunnelStage[] {
  const { tickets, ordered, bought } = buyers(scope, scope.day(1 - FUNNEL_DAYS), scope.day())
  return [
    { name: '购买门票', value: tickets },
    { name: '二销下单', value: ordered },
    { name: '二销支付', value: bought },
  ]
}
