/*
 * Books what handhelds did offline: a sale becomes a ticket order in the seller's shift, a check marks tickets as
 * used. A record that breaks a rule waits for staff, who can approve it nevertheless.
 */
import { formatDate, formatDateTime } from '../../src/core/lib/dates'
import type { OfflineCheck, OfflineSale } from '../../src/core/records/offlineTickets'
import { users } from '../accounts/users'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { admitTickets, canEnter, orderBook, type Order, type Ticket } from '../orders/orderBook'
import { addOrder, checkSale, isValidOn, readTicketCode } from '../orders/ticketSales'
import { shiftAt } from '../shifts/shiftBook'
import { openSlots } from '../stock/quotas'
import { tenantOf } from '../tenants/tenantBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { allowanceFor } from './allowances'
import type { OfflineRecord } from './offlineRecords'

/** Books a record. An approved one is only refused when it can't be stored. */
export function bookRecord(scope: Scope, record: OfflineRecord, isApproved = false): void {
  const { tx, fault } = record
  if (fault) refuse(fault)
  if (tx.txType === 'SELL') {
    const slot = isApproved ? likelySlot(scope, record, tx) : checkedSlot(scope, record, tx)
    bookSale(scope, record, tx, slot)
  } else if (isApproved || tx.matchResult === 'HIT') bookCheck(scope, record, tx)
  else refuse('本地票库未命中')
}

function likelySlot(scope: Scope, { time }: OfflineRecord, { ticketTypeId }: OfflineSale): string {
  const slots = openSlots(ticketTypes(scope).get(ticketTypeId), formatDate(time), time)
  return slots.find((slot) => slot !== 'ALL') ?? ''
}

const saleOf = ({ time }: OfflineRecord, { ticketTypeId, qty, certs }: OfflineSale) => ({
  ticketTypeId,
  qty,
  certs: Array.from({ length: qty }).flatMap(() => certs),
  channel: 'handheld',
  bookDate: formatDate(time),
  time,
})

function checkedSlot(scope: Scope, record: OfflineRecord, tx: OfflineSale): string {
  const shift = shiftAt(scope, record.userId, record.time)
  if (!shift || shift.endTime) {
    refuse(`${users(scope).find(record.userId)?.realName ?? '售票员'}${shift ? '已交班' : '未开班'}`)
  }
  const slot = checkSale(scope, saleOf(record, tx), null)
  const { name, priceCent } = ticketTypes(scope).get(tx.ticketTypeId)
  const left = allowanceFor(scope, record)
  if (left < tx.qty) refuse(`「${name}」离线票额不足（剩 ${left} 张）`)
  if (priceCent * tx.qty !== tx.amountCent) refuse('收款与当前售价不符')
  return slot
}

function bookSale(scope: Scope, record: OfflineRecord, tx: OfflineSale, slot: string): void {
  const { userId, time } = record
  const stop = tenantOf(scope, scope.tenantId)?.stop
  if (stop?.modules.includes('ticket') && stop.at <= formatDateTime(time)) refuse('售出时景区已暂停服务')
  // The visitor's ticket shows the number that the handheld gave it, so the order keeps it.
  const orderNo = orderBook(scope).find(tx.ticketNo) ? undefined : tx.ticketNo || undefined
  const order = addOrder(scope, { ...saleOf(record, tx), slot, orderNo }, null)
  order.amountCent = tx.amountCent
  order.priceCent = Math.round(tx.amountCent / tx.qty)
  const shift = shiftAt(scope, userId, time)
  if (shift?.endTime) shift.diffCent! -= tx.amountCent
  orderBook(scope).markPaid(order, { payMethod: 'cash', shiftNo: shift?.shiftNo })
  Object.assign(order, { userId, createTime: time, payTime: time })
}

function bookCheck(scope: Scope, { time, deviceId }: OfflineRecord, tx: OfflineCheck): void {
  const matches = ticketsFor(scope, tx, formatDate(time))
  if (!matches.length) refuse('未找到当日有效的票据')
  const free = matches.filter(({ ticket }) => canEnter(ticket, formatDate(time)))
  const { order } = free[0] ?? refuse('该票已在别处核销')
  // All tickets of the order entered with this check.
  const entered = free.filter((one) => one.order === order).map(({ ticket }) => ticket)
  const { gateId = 1 } = devices(scope).find(deviceId) ?? {}
  admitTickets(order, entered, { checkTime: time, gateId, method: tx.method })
}

interface TicketMatch {
  order: Order
  ticket: Ticket
}

/** The valid tickets of a day that match what was scanned or typed. */
function ticketsFor(scope: Scope, { ticketNo, certNo, phone }: OfflineCheck, day: string): TicketMatch[] {
  const orderNo = readTicketCode(scope, ticketNo) ?? ticketNo
  const book = orderBook(scope)
  let orders: readonly Order[] = book.orders
  if (!certNo && !phone) {
    // Uses the index: after an offline day there are hundreds of checks, and each would search a year's orders.
    const order = book.findByTicket(orderNo) ?? book.find(orderNo)
    orders = order ? [order] : []
  }
  return validTicketsOf(scope, orders, day).filter(
    ({ order, ticket }) =>
      (ticketNo && [ticket.ticketNo, order.orderNo].includes(orderNo)) ||
      (certNo && ticket.holderIdNo === certNo) ||
      (phone && order.buyerPhone === phone),
  )
}

/** All tickets that are valid on a day. */
export const ticketsOn = (scope: Scope, day: string): TicketMatch[] =>
  validTicketsOf(scope, orderBook(scope).orders, day)

const validTicketsOf = (scope: Scope, orders: readonly Order[], day: string): TicketMatch[] =>
  orders
    .filter((order) => isValidOn(scope, order, day))
    .flatMap((order) =>
      order.tickets.filter(({ refunded }) => !refunded).map((ticket) => ({ order, ticket })),
    )
