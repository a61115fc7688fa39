import { formatDate } from '../../../src/core/lib/dates'
import { groupBy } from '../../core/groups'
import type { Scope } from '../../core/world'
import type { Order } from '../../orders/orderBook'
import { emptySums, sumSales, type Period } from '../../reports/salesSums'
import { otherSales, type OtherSale } from '../orders/shopSales'

/** A day's payments less its refunds. A later refund doesn't change a day that is over. */
export type Takings = typeof NO_TAKINGS

/** `ecQty` counts orders that contain more than tickets. */
export const NO_TAKINGS = { ticketCent: 0, ticketQty: 0, ecCent: 0, ecQty: 0 }

const countOrders = (sales: OtherSale[], saleKind: OtherSale['kind']): number =>
  new Set(sales.filter(({ kind }) => kind === saleKind).map(({ order }) => order)).size

/** Tickets are summed as in every report. `isCounted` limits them to some orders. */
export function takingsByDay(
  scope: Scope,
  period: Period,
  isCounted: (order: Order) => boolean = () => true,
): Map<string, Takings> {
  const tickets = sumSales(scope, period, (order, time) => (isCounted(order) ? formatDate(time) : ''))
  tickets.delete('')
  const otherSalesByDay = groupBy(
    otherSales(scope).filter(({ time }) => time >= period.start && time < period.end),
    ({ time }) => formatDate(time),
  )
  const days = new Set([...tickets.keys(), ...otherSalesByDay.keys()])
  return new Map(
    [...days].map((date) => {
      const { netCent, qty, refundedTickets } = tickets.get(date) ?? emptySums()
      const sales = otherSalesByDay.get(date) ?? []
      return [
        date,
        {
          ticketCent: netCent,
          ticketQty: qty - refundedTickets,
          ecCent: sales.reduce((sum, { cent }) => sum + cent, 0),
          ecQty: countOrders(sales, 'sale') - countOrders(sales, 'refund'),
        },
      ]
    }),
  )
}
