/*
 * Sums of sold tickets, refunds and entries. Every report uses them with its own grouping:
 *
 *     sumSales(scope, daysFrom('2027-01-01', '2027-01-31'), byDay)
 *     sumSales(scope, period, (order) => order.payMethod)
 */
import { moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import type { Scope } from '../core/world'
import { ticketCentOf, type Order } from '../orders/orderBook'
import { countedRefunds, soldOrders } from './soldOrders'

/** In milliseconds since 1970. `end` itself isn't included. */
export interface Period {
  start: number
  end: number
}

/** Empty sums. Sales count at the time of payment, refunds and entries at their own time. */
export const emptySums = () => ({
  qty: 0,
  amountCent: 0,
  /** The number of refunds, not of refunded tickets. */
  refundQty: 0,
  refundedTickets: 0,
  refundCent: 0,
  netCent: 0,
  checkQty: 0,
  checkAmountCent: 0,
  /**
   * Entries in percent of the tickets sold in the same period. Above 100 when many tickets were sold before.
   */
  checkRate: 0,
})

export type SalesSum = ReturnType<typeof emptySums>

/** The group of a sale, refund or entry. `time` is when it happened, which can be long after the sale. */
export type Group<K> = (order: Order, time: number) => K

export const byDay: Group<string> = (_order, time) => formatDate(time)
export const byHour: Group<number> = (_order, time) => new Date(time).getHours()
export const byTicketType: Group<string> = (order) => order.ticketTypeName
export const byChannel: Group<string> = (order) => order.channel

const midnight = (date: string): number => new Date(`${date}T00:00`).getTime()

/** The period from the first to the last day, both included. */
export const daysFrom = (first: string, last = first): Period => ({
  start: midnight(first),
  end: midnight(moveDay(last, 1)),
})

/** The sums of a period by group. Groups without sales, refunds and entries are missing. */
export function sumSales<K>(scope: Scope, { start, end }: Period, groupOf: Group<K>): Map<K, SalesSum> {
  const sums = new Map<K, SalesSum>()

  function sumAt(order: Order, time: number | undefined): SalesSum | undefined {
    if (!time || time < start || time >= end) return undefined
    const group = groupOf(order, time)
    let sum = sums.get(group)
    if (!sum) {
      sum = emptySums()
      sums.set(group, sum)
    }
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
      admitted.checkAmountCent += ticketCentOf(order, ticket)
    }
  }
  for (const refund of countedRefunds(scope)) {
    const refunded = sumAt(refund.order, refund.time)
    if (!refunded) continue
    refunded.refundQty += 1
    refunded.refundedTickets += refund.ticketQty
    refunded.refundCent += refund.amountCent
  }

  for (const sum of sums.values()) {
    sum.netCent = sum.amountCent - sum.refundCent
    sum.checkRate = percentOf(sum.checkQty, sum.qty)
  }
  return sums
}

/** The sums of a period without groups. */
export const totalSales = (scope: Scope, period: Period): SalesSum =>
  sumSales(scope, period, () => 'all').get('all') ?? emptySums()

/** With one decimal; 0 when `whole` is 0. */
export const percentOf = (part: number, whole: number): number =>
  whole ? Math.round((part / whole) * 1000) / 10 : 0
