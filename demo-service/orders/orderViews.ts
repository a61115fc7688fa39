/*
 * Turns stored orders into the records that clients receive. `orderView` makes the row for lists,
 * and `detailView` builds on that row and adds tickets, payments and the gate. Both take the
 * checked tickets, the gates and the ticket code from the scope's own data, so a view shows the
 * state at the moment of the call.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import { fromTable } from '../../src/core/records/common'
import { TICKET_ORDER_STATUS, type TicketOrder } from '../../src/core/records/orders'
import { qrPicture } from '../core/qrPicture'
import { maskId, maskName, maskPhone } from '../core/visitors'
import type { Scope } from '../core/world'
import { gates, scenicAreas } from '../scenic/scenicAreas'
import { channelName } from '../tickets/channels'
import { ticketCentOf, checkedTickets, paymentsOf, type Order } from './orderBook'
import { ticketCode } from './ticketSales'

/**
 * No time and the time 0 both give undefined, so a missing entry or payment stays empty in the
 * view.
 */
export const timeOf = (time: number | undefined) => (time ? formatDateTime(time) : undefined)

/**
 * Gate 7 becomes `G007`. The search in `page` compares with this form, so a change here changes
 * what users can search for.
 */
export const gateCode = (gateId: number) => `G${String(gateId).padStart(3, '0')}`

/** An order as lists show it. Personal data is masked here, not in the client. */
export function orderView(scope: Scope, order: Order): TicketOrder {
  const checked = checkedTickets(order)
  // Picks the ticket with the latest entry. Without checked tickets the start value is undefined,
  // and so are `last` and the fields read from it.
  const last = checked.reduce(
    (latest, ticket) => ((ticket.checkTime ?? 0) > (latest?.checkTime ?? 0) ? ticket : latest),
    checked[0],
  )
  // Several tickets often share a gate, so the set keeps each name once, in the order of the
  // tickets. A gate that isn't found becomes '' and drops out.
  const gateNames = [...new Set(checked.map(({ gateId }) => gates(scope).find(gateId)?.name ?? ''))].filter(
    Boolean,
  )
  return {
    orderNo: order.orderNo,
    channelName: channelName(order.channel),
    scenicId: order.scenicId,
    scenicName: scenicAreas(scope).find(order.scenicId)?.name ?? '',
    ticketTypeId: order.ticketTypeId,
    ticketTypeName: order.ticketTypeName,
    personCount: order.tickets.length,
    amountCent: order.amountCent,
    amountYuan: yuanOf(order.amountCent),
    refundAmountCent: order.refundedCent,
    payStatus: order.payTime ? 1 : 0,
    payStatusDesc: order.payTime ? '已支付' : '待支付',
    status: order.status,
    statusDesc: fromTable(TICKET_ORDER_STATUS, order.status) ?? '',
    checkCount: checked.length,
    checkGateName: gateNames[0],
    checkGates: gateNames,
    checkTime: timeOf(last?.checkTime),
    checkMethod: last?.method,
    bookDate: order.bookDate,
    slot: order.slot,
    buyerName: maskName(order.buyerName),
    buyerPhone: maskPhone(order.buyerPhone),
    idNo: maskId(order.buyerIdNo),
    createTime: timeOf(order.createTime)!,
    exchanged: !!order.exchangedFor,
    qrcode: order.payTime ? ticketCode(scope, order.orderNo) : undefined,
  }
}

export function ticketState({ refunded, usedCount, maxUseCount }: Order['tickets'][number]): string {
  // The refund is tested first, because a refunded ticket may have no entries and would otherwise
  // show as unused. A ticket for two entries still counts as unused after the first, since 1 >= 2
  // is false.
  if (refunded) return '已退款'
  return usedCount >= maxUseCount ? '已核销' : '未使用'
}

export function detailView(scope: Scope, order: Order): TicketOrder {
  const list = orderView(scope, order)
  const gate = gates(scope)
    .all()
    .find(({ name }) => name === list.checkGateName)
  // Starting from the row keeps the buyer masked here too. Holder names get their own mask below,
  // and the holders' ID numbers are left out.
  return {
    ...list,
    checkGateCode: gate && gateCode(gate.gateId),
    checkGateLocation: gate?.location ?? undefined,
    qrcodeImageBase64: list.qrcode && qrPicture(list.qrcode).toString('base64'),
    items: order.tickets.map((ticket) => ({
      ticketNo: ticket.ticketNo,
      ticketTypeName: order.ticketTypeName,
      holderName: maskName(ticket.holderName),
      priceCent: order.priceCent,
      amountCent: ticketCentOf(order, ticket),
      usedCount: ticket.usedCount,
      maxUseCount: ticket.maxUseCount,
      checkTime: timeOf(ticket.checkTime),
      checkGateName: gates(scope).find(ticket.gateId)?.name,
      statusDesc: ticketState(ticket),
    })),
    payments: paymentsOf(order).map((payment, index) => ({
      payNo: `P${order.orderNo}${index ? `-${index + 1}` : ''}`,
      ...payment,
      payTime: timeOf(order.payTime),
    })),
  }
}
