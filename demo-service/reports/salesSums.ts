/*
 * What the sold tickets come to. Every report is a sum over them, grouped as it needs:
 *
 *     sumSales(scope, daysFrom('2027-01-01', '2027-01-31'), byDay)
 *     sumSales(scope, period, (order) => order.payMethod)
 */
import { moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import type { Scope } from '../core/world'
import { centOf, type Order } from '../orders/orderBook'
import { paidBack, soldOrders } from './soldOrders'

/** Milliseconds since 1970, without the end itself. */
export interface Period {
  start: number
  end: number
}

/** Money and tickets count when they moved: at payment, at the refund and at the gate. */
export const nothing = () => ({
  qty: 0,
  amountCent: 0,
  /** How many refunds, not how many tickets. */
  refundQty: 0,
  refundedTickets: 0,
  refundCent: 0,
  netCent: 0,
  checkQty: 0,
  checkAmountCent: 0,
  /** Percent of the tickets sold in the same time; earlier ones admitted now can lift it above 100. */
  checkRate: 0,
})

export type SalesSum = ReturnType<typeof nothing>

/** `time` is the moment that counts, which may be long after the sale. */
export type Group<K> = (order: Order, time: number) => K

export const byDay: Group<string> = (_order, time) => formatDate(time)
export const byHour: Group<number> = (_order, time) => new Date(time).getHours()
export const byTicketType: Group<string> = (order) => order.ticketTypeName
export const byChannel: Group<string> = (order) => order.channel

const midnight = (date: string): number => new Date(`${date}T00:00`).getTime()

/** From the first day to the last, both included. */
export const daysFrom = (first: string, last = first): Period => ({
  start: midnight(first),
  end: midnight(moveDay(last, 1)),
})

/** The sums of a period; a group in which nothing moved is missing. */
export function sumSales<K>(scope: Scope, { start, end }: Period, groupOf: Group<K>): Map<K, SalesSum> {
  const sums = new Map<K, SalesSum>()

  function sumAt(order: Order, time: number | undefined): SalesSum | undefined {
    if (!time || time < start || time >= end) return undefined
    const group = groupOf(order, time)
    let sum = sums.get(group)
    if (!sum) sums.set(group, (sum = nothing()))
    return sum
  }

  for (const order of soldOrders(scope)) {
    const sold = sumAt(order, order.payTime)
    if (sold) {
      sold.qty += order.tickets.length
      sold.amountCent += order.amountCent
    }
    for (const ticket of order.tickets) {
      const admitted = sumAt(order, ticket.checkTime)
      if (!admitted) continue
      admitted.checkQty += 1
      admitted.checkAmountCent += centOf(order, ticket)
    }
  }
  for (const refund of paidBack(scope)) {
    const given = sumAt(refund.order, refund.time)
    if (!given) continue
    given.refundQty += 1
    given.refundedTickets += refund.ticketQty
    given.refundCent += refund.amountCent
  }

  for (const sum of sums.values()) {
    sum.netCent = sum.amountCent - sum.refundCent
    sum.checkRate = percentOf(sum.checkQty, sum.qty)
  }
  return sums
}

/** The same without groups. */
export const totalSales = (scope: Scope, period: Period): SalesSum =>
  sumSales(scope, period, () => 'all').get('all') ?? nothing()

/** With one decimal; 0 when there is no whole. */
export const percentOf = (part: number, whole: number): number =>
  whole ? Math.round((part / whole) * 1000) / 10 : 0
