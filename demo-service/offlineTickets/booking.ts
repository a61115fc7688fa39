/*
 * Puts into the books what happened without a network: sales become ticket orders in their seller's shift,
 * checks are uses of their tickets. What the rules refuse waits for the office, whose yes goes before them.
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

/** What the office has approved is refused only where it can't be written down. */
export function book(scope: Scope, record: OfflineRecord, isApproved = false): void {
  const { tx, fault } = record
  if (fault) refuse(fault)
  if (tx.txType === 'SELL')
    bookSale(scope, record, tx, (isApproved ? likelySlot : checkedSlot)(scope, record, tx))
  else if (isApproved || tx.matchResult === 'HIT') bookCheck(scope, record, tx)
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
  // The visitor holds the machine's own number.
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
  const found = ticketsFor(scope, tx, formatDate(time))
  if (!found.length) refuse('未找到当日有效的票据')
  const free = found.filter(({ ticket }) => canEnter(ticket, formatDate(time)))
  const { order } = free[0] ?? refuse('该票已在别处核销')
  // Who came with one code came in together.
  const entered = free.filter((one) => one.order === order).map(({ ticket }) => ticket)
  const { gateId = 1 } = devices(scope).find(deviceId) ?? {}
  admitTickets(order, entered, { checkTime: time, gateId, method: tx.method })
}

interface Found {
  order: Order
  ticket: Ticket
}

/** The paid tickets for a day that fit what was scanned or typed. */
function ticketsFor(scope: Scope, { ticketNo, certNo, phone }: OfflineCheck, day: string): Found[] {
  const orderNo = readTicketCode(scope, ticketNo) ?? ticketNo
  const book = orderBook(scope)
  // A day without a network brings hundreds of checks, and each would search a year's orders.
  const orders = certNo || phone ? book.orders : [book.ofTicket(orderNo) ?? book.find(orderNo) ?? []].flat()
  return goodOn(scope, orders, day).filter(
    ({ order, ticket }) =>
      (ticketNo && [ticket.ticketNo, order.orderNo].includes(orderNo)) ||
      (certNo && ticket.holderIdNo === certNo) ||
      (phone && order.buyerPhone === phone),
  )
}

/** Every ticket that opens the gate on a day. */
export const ticketsOn = (scope: Scope, day: string): Found[] => goodOn(scope, orderBook(scope).orders, day)

const goodOn = (scope: Scope, orders: readonly Order[], day: string): Found[] =>
  orders
    .filter((order) => isValidOn(scope, order, day))
    .flatMap((order) =>
      order.tickets.filter(({ refunded }) => !refunded).map((ticket) => ({ order, ticket })),
    )
