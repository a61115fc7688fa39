/* The rows of each report, for its screen and for its file. */
import { formatDate } from '../../src/core/lib/dates'
import type { ReportSet } from '../../src/core/records/reportColumns'
import type { ReportRow } from '../../src/core/records/reports'
import type { Scope } from '../core/world'
import { ticketCentOf, checkedTickets, orderBook, type Order } from '../orders/orderBook'
import { refundsOfShift } from '../refunds/refundBook'
import { entriesOf } from '../rota/rotaBook'
import { shifts, type ShiftRecord } from '../shifts/shiftBook'
import { channelName } from '../tickets/channels'
import { agencyRows, otaRows } from './partnerRows'
import { byChannel, byDay, byTicketType, percentOf, sumSales, type Period, type SalesSum } from './salesSums'
import { checkedAt, soldAt, ticketEvents, ticketRow } from './ticketRows'

/**
 * The shared signature lets callers pick a report by its key and call it without knowing which one
 * it is.
 */
type Rows = (scope: Scope, period: Period) => ReportRow[]

/**
 * Compares map entries by the amount sold before refunds, the highest first.
 */
const bySales = ([, a]: [unknown, SalesSum], [, b]: [unknown, SalesSum]) => b.amountCent - a.amountCent

/**
 * The keys are dates like 2027-03-01, so sorting them as text puts them in order of time.
 */
const dayRows: Rows = (scope, period) =>
  [...sumSales(scope, period, byDay)]
    .sort(([a], [b]) => a.localeCompare(b))
    .map(([date, sum]) => ({ date, ...sum }))

const typeRows: Rows = (scope, period) =>
  [...sumSales(scope, period, byTicketType)]
    .sort(bySales)
    .map(([ticketTypeName, sum]) => ({ ticketTypeName, ...sum }))

/**
 * Groups by the channel's code and translates it afterwards, so two codes with the same name would
 * stay two rows.
 */
const channelRows: Rows = (scope, period) =>
  [...sumSales(scope, period, byChannel)]
    .sort(bySales)
    .map(([channel, sum]) => ({ channelName: channelName(channel), ...sum }))

/** One line for each ticket type and price, because prices can change. */
function priceLines(scope: Scope, period: Period) {
  const lines = new Map<string, Pick<Order, 'ticketTypeName' | 'priceCent'>>()
  // The grouping function also fills `lines` while sumSales runs, because the sums keep nothing of
  // an order but its key.
  const sums = sumSales(scope, period, ({ ticketTypeName, priceCent }) => {
    // The price comes first, as in `5000 成人票`. It contains no space, so a name with spaces can't
    // make two different pairs share a key.
    const key = `${priceCent} ${ticketTypeName}`
    if (!lines.has(key)) lines.set(key, { ticketTypeName, priceCent })
    return key
  })
  // Each key in `sums` was returned by the function above, which stored its line first. So the
  // lookup finds one.
  return [...sums].sort(bySales).map(([key, sum]) => ({ ...lines.get(key)!, sum }))
}

/**
 * In the sums, refundQty counts refunds. Here it is replaced by the number of refunded tickets, so
 * one refund of three tickets shows 3. It must come after `...sum`, or the spread would overwrite
 * it.
 */
const saleTypeRows: Rows = (scope, period) =>
  priceLines(scope, period).map(({ sum, ...line }) => ({ ...line, ...sum, refundQty: sum.refundedTickets }))

/**
 * Here qty and amountCent mean used tickets and their value, not sales. Lines that were sold but
 * had no entry in the period are left out.
 */
const checkTypeRows: Rows = (scope, period) =>
  priceLines(scope, period)
    .filter(({ sum }) => sum.checkQty)
    .map(({ sum, ...line }) => ({ ...line, qty: sum.checkQty, amountCent: sum.checkAmountCent }))

/** The sales and refunds of a shift, and how many of its tickets have been used since. */
function shiftRow(scope: Scope, shift: ShiftRecord, staff: ReturnType<typeof entriesOf>): ReportRow {
  const orders = orderBook(scope).ofShift(shift.shiftNo)
  // Looked up by the shift's own number, not through the orders above.
  const refunds = refundsOfShift(scope, shift.shiftNo)
  const total = <T>(list: T[], valueOf: (one: T) => number) =>
    list.reduce((sum, one) => sum + valueOf(one), 0)
  const checkedCent = (order: Order) => total(checkedTickets(order), (ticket) => ticketCentOf(order, ticket))

  const date = formatDate(shift.beginTime)
  // The shift's name needs a rota entry for the day on which the shift began, while the staff
  // number is taken from the person's first entry of any day. Both are undefined for someone
  // without rota entries.
  const rotaEntries = staff.filter(({ userId }) => userId === shift.userId)
  const qty = total(orders, ({ tickets }) => tickets.length)
  const amountCent = total(orders, (order) => order.amountCent)
  const refundCent = total(refunds, (refund) => refund.amountCent)
  // Counts entries at any time, not just within the report's period as sumSales does.
  const checkQty = total(orders, (order) => checkedTickets(order).length)
  return {
    date,
    shiftNo: shift.shiftNo,
    shiftName: rotaEntries.find(({ scheduleDate }) => scheduleDate === date)?.shiftName,
    operatorName: shift.operatorName,
    staffNo: rotaEntries[0]?.staffNo,
    qty,
    ticketTypeNames: [...new Set(orders.map(({ ticketTypeName }) => ticketTypeName))].join('、'),
    amountCent,
    refundQty: total(refunds, ({ ticketQty }) => ticketQty),
    refundCent,
    checkQty,
    checkAmountCent: total(orders, checkedCent),
    checkRate: percentOf(checkQty, qty),
    netCent: amountCent - refundCent,
    remark: shift.remark,
  }
}

/**
 * A shift belongs to the period in which it began, with everything sold in it. One that begins at
 * 23:00 on the last day counts in full, even for sales after midnight. The rota is read once and
 * shared by all rows.
 */
function shiftRows(scope: Scope, { start, end }: Period): ReportRow[] {
  const staff = entriesOf(scope)
  return shifts(scope)
    .where(({ beginTime }) => beginTime >= start && beginTime < end)
    .sort((a, b) => a.beginTime - b.beginTime)
    .map((shift, index) => ({ seq: index + 1, ...shiftRow(scope, shift, staff) }))
}

/**
 * `satisfies` makes the compiler demand a function for each report set, yet keeps the exact keys.
 */
export const reportRows = {
  day: dayRows,
  ticketType: typeRows,
  channel: channelRows,
  shift: shiftRows,
  agency: agencyRows,
  ota: otaRows,
  // One row for each ticket sold. The sale's time decides whether it is in the period; for
  // checkDetail it is the time of entry.
  saleDetail: (scope, period) => ticketEvents(scope, period, soldAt).map(ticketRow(scope)),
  saleType: saleTypeRows,
  checkDetail: (scope, period) => ticketEvents(scope, period, checkedAt).map(ticketRow(scope)),
  checkType: checkTypeRows,
} satisfies Record<ReportSet, Rows>
