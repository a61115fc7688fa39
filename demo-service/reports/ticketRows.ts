/*
 * Reports with a row for every ticket. A year has some 60,000, so only the requested ones are made into rows.
 */
import type { ReportRow } from '../../src/core/records/reports'
import { users } from '../accounts/users'
import { maskId, maskName } from '../core/visitors'
import type { Scope } from '../core/world'
import { ticketCentOf, lastDayOf, paymentsOf, type Order, type Ticket } from '../orders/orderBook'
import { ticketState, timeOf } from '../orders/orderViews'
import { gates } from '../scenic/scenicAreas'
import { channelName } from '../tickets/channels'
import type { Period } from './salesSums'
import { soldOrders } from './soldOrders'

export interface TicketEvent {
  order: Order
  ticket: Ticket
  time: number
}

type TimeOf = (order: Order, ticket: Ticket) => number | undefined

export const soldAt: TimeOf = (order) => order.payTime
export const checkedAt: TimeOf = (_order, ticket) => ticket.checkTime

/** The tickets sold or checked in a period, the latest first. `keyword` is a part of the ticket or order number. */
export function ticketEvents(
  scope: Scope,
  { start, end }: Period,
  timeOfEvent: TimeOf,
  keyword = '',
): TicketEvent[] {
  const searchText = keyword.trim().toUpperCase()
  const events: TicketEvent[] = []
  for (const order of soldOrders(scope)) {
    for (const ticket of order.tickets) {
      const time = timeOfEvent(order, ticket)
      if (!time || time < start || time >= end) continue
      if (searchText && !order.orderNo.includes(searchText) && !ticket.ticketNo.includes(searchText)) continue
      events.push({ order, ticket, time })
    }
  }
  return events.sort((a, b) => b.time - a.time)
}

/** The channels in which `order.userId` is a seller, and not a visitor or a kiosk. */
const COUNTERS = ['window', 'handheld']

export const ticketRow =
  (scope: Scope) =>
  ({ order, ticket }: TicketEvent): ReportRow => ({
    ticketTypeName: order.ticketTypeName,
    orderNo: order.orderNo,
    ticketNo: ticket.ticketNo,
    priceCent: ticketCentOf(order, ticket),
    qty: 1,
    payMethod: paymentsOf(order)
      .map((payment) => payment.payMethodDesc)
      .join('、'),
    channelName: channelName(order.channel),
    operatorName: COUNTERS.includes(order.channel) ? users(scope).find(order.userId)?.realName : undefined,
    validFrom: order.bookDate,
    validUntil: lastDayOf(order),
    dealTime: timeOf(order.payTime),
    statusName: ticketState(ticket),
    checkDeviceName: gates(scope).find(ticket.gateId)?.name,
    checkTime: timeOf(ticket.checkTime),
    holderName: ticket.holderName ? maskName(ticket.holderName) : undefined,
    certNoMask: ticket.holderIdNo ? maskId(ticket.holderIdNo) : undefined,
    remark: order.remark,
  })
