/* Revenue from tickets, and from the other products of the shop. */
import { moveDay } from '../../../src/core/lib/calendar'
import { formatDate } from '../../../src/core/lib/dates'
import type { FunnelStage, RevenueCompare } from '../../../src/core/records/ec/tickets'
import { daysBetween } from '../../core/days'
import type { Scope } from '../../core/world'
import { STATUS } from '../../orders/orderBook'
import { daysFrom, percentOf } from '../../reports/salesSums'
import { soldOrders } from '../../reports/soldOrders'
import { shopOrders, type ShopOrder } from '../orders/shopOrders'
import { nonTicketLinesOf, isSold } from '../orders/shopSales'
import { NO_TAKINGS, takingsByDay, type Takings } from './takings'

/**
 * Includes today, so the funnel starts 29 days back.
 */
const FUNNEL_DAYS = 30

/**
 * An order that mixes tickets and goods counts as well; one with tickets alone doesn't.
 */
const hasOtherProducts = ({ lines }: ShopOrder) => nonTicketLinesOf(lines).length > 0

/**
 * A missing time becomes an empty string, which sorts before every date. An order that was never
 * paid therefore falls outside the period.
 */
const isWithin = (from: string, to: string) => (time?: number) => {
  const day = time ? formatDate(time) : ''
  return day >= from && day <= to
}

type DailyTakings = Takings & { date: string }

function dailyTakings(scope: Scope, from: string, to: string): DailyTakings[] {
  const days = takingsByDay(scope, daysFrom(from, to))
  // `takingsByDay` returns only days with sales or refunds. The gaps are filled with zeros, so the
  // result has one row for each day in order, and its length is the length of the period.
  return daysBetween(from, to).map((date) => ({ date, ...(days.get(date) ?? NO_TAKINGS) }))
}

const sumOf = (days: DailyTakings[], field: Exclude<keyof DailyTakings, 'date'>): number =>
  days.reduce((sum, day) => sum + day[field], 0)

/** Buyers are recognised by their phone number, at the window as well as in the shop. */
function buyers(scope: Scope, from: string, to: string) {
  const isNow = isWithin(from, to)
  // Orders without a phone number are left out, as they would otherwise all pass for one buyer.
  // Refunded tickets don't count either.
  const tickets = soldOrders(scope).filter(
    ({ payTime, status, buyerPhone }) => buyerPhone && status !== STATUS.refunded && isNow(payTime),
  )
  // A set counts people, not orders: three ticket orders with one phone number make one buyer.
  const withTicket = new Set(tickets.map(({ buyerPhone }) => buyerPhone))
  // Tickets are dated by payment, shop orders by creation. Which came first doesn't matter, as
  // long as both fall in the period. Since only ticket buyers are kept, `ordered` can't exceed
  // `tickets`, nor `bought` exceed `ordered`.
  const orders = shopOrders(scope).where(
    (order) => withTicket.has(order.buyerPhone) && hasOtherProducts(order) && isNow(order.createTime),
  )
  const phones = (some: ShopOrder[]) => new Set(some.map(({ buyerPhone }) => buyerPhone)).size
  return { tickets: withTicket.size, ordered: phones(orders), bought: phones(orders.filter(isSold)) }
}

/**
 * Expects `from` not to be later than `to`. Sums stay in whole cents and are divided by 100 only
 * at the end, so no rounding errors build up over the days.
 */
export function compareRevenue(scope: Scope, from: string, to: string): RevenueCompare {
  const days = dailyTakings(scope, from, to)
  // The period of equal length just before this one. For 2027-03-08 to 2027-03-10, three days, it
  // is 2027-03-05 to 2027-03-07.
  const before = days.length ? dailyTakings(scope, moveDay(from, -days.length), moveDay(from, -1)) : []
  const ticketCent = sumOf(days, 'ticketCent')
  const ecCent = sumOf(days, 'ecCent')
  // The rate below is the share of ticket buyers who also paid for other products. It is null
  // without ticket buyers, as there is nothing to divide by.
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
      date,
      ticketQty,
      ecQty,
      ticketAmountYuan: ticketCent / 100,
      ecAmountYuan: ecCent / 100,
    })),
    ticketAmount: ticketCent / 100,
    ecAmount: ecCent / 100,
    ticketAmountPrev: sumOf(before, 'ticketCent') / 100,
    ecAmountPrev: sumOf(before, 'ecCent') / 100,
  }
}

/** How many ticket buyers of the last 30 days also ordered, and paid for, other products. */
export function conversionFunnel(scope: Scope): FunnelStage[] {
  const { tickets, ordered, bought } = buyers(scope, scope.day(1 - FUNNEL_DAYS), scope.day())
  return [
    { name: '购买门票', value: tickets },
    { name: '二销下单', value: ordered },
    { name: '二销支付', value: bought },
  ]
}
