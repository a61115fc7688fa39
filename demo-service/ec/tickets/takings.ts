import { formatDate } from '../../../src/core/lib/dates'
import { groupBy } from '../../core/groups'
import type { Scope } from '../../core/world'
import type { Order } from '../../orders/orderBook'
import { nothing, sumSales, type Period } from '../../reports/salesSums'
import { extraMoves, type ExtraMove } from '../orders/shopSales'

/** What came in on a day, less what went back on it: a day that is over stays as it was. */
export type Takings = typeof NO_TAKINGS

/** `ecQty` counts the orders with something besides tickets. */
export const NO_TAKINGS = { ticketCent: 0, ticketQty: 0, ecCent: 0, ecQty: 0 }

const ordersOf = (moves: ExtraMove[], wanted: ExtraMove['kind']): number =>
  new Set(moves.filter(({ kind }) => kind === wanted).map(({ order }) => order)).size

/** Tickets count as in every report. Who looks at a part of them names it. */
export function takingsByDay(
  scope: Scope,
  period: Period,
  isCounted: (order: Order) => boolean = () => true,
): Map<string, Takings> {
  const tickets = sumSales(scope, period, (order, time) => (isCounted(order) ? formatDate(time) : ''))
  tickets.delete('')
  const extras = groupBy(
    extraMoves(scope).filter(({ time }) => time >= period.start && time < period.end),
    ({ time }) => formatDate(time),
  )
  const days = new Set([...tickets.keys(), ...extras.keys()])
  return new Map(
    [...days].map((date) => {
      const { netCent, qty, refundedTickets } = tickets.get(date) ?? nothing()
      const moves = extras.get(date) ?? []
      return [
        date,
        {
          ticketCent: netCent,
          ticketQty: qty - refundedTickets,
          ecCent: moves.reduce((sum, { cent }) => sum + cent, 0),
          ecQty: ordersOf(moves, 'sale') - ordersOf(moves, 'refund'),
        },
      ]
    }),
  )
}
