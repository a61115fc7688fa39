/*
 * Exchanges the tickets of a paid order for ones of another type, day or slot. The request is
 * checked first; then the new order is created while the old tickets are out of the count, and
 * only if that succeeds is the old order refunded and the new one paid. Both are booked with their
 * full amounts, although the guest only pays or receives the difference.
 */
import { yuanOf } from '../../src/core/lib/money'
import { EXCHANGE_PAY_METHODS, type TicketOrderExchangeResult } from '../../src/core/records/orders'
import type { Call } from '../core/call'
import { cents, day, id, oneOf, optional, text } from '../core/input'
import { refuse } from '../core/refusal'
import { refundOrder, refundableCent } from '../refunds/refundBook'
import { openShiftOf } from '../shifts/shiftBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { checkedTickets, orderBook, STATUS, type Order } from './orderBook'
import { notifyOrderListeners } from './orderEvents'
import { createOrder, payOrder } from './ticketSales'

const exchangeRequest = {
  orderNo: text(40),
  newTicketTypeId: id,
  newBookDate: optional(day),
  newSlot: optional(text(40)),
  payMethod: oneOf(EXCHANGE_PAY_METHODS),
  receivedCent: optional(cents),
  reason: optional(text(200)),
}

function directionOf(diffCent: number) {
  if (diffCent > 0) return 'COLLECT_FROM_GUEST'
  return diffCent < 0 ? 'REFUND_TO_GUEST' : 'EVEN'
}

/** Refunds the old tickets in full and sells new ones to the same people. */
export function exchange({ scope, user, read }: Call): TicketOrderExchangeResult {
  const request = read(exchangeRequest)
  const old = orderBook(scope).find(request.orderNo) ?? refuse('订单不存在')
  if (checkedTickets(old).length) refuse('已核销的票不可换')
  if (old.agencyId) refuse('旅行社的团队票请由旅行社取消后重新预约')
  const refundCent = refundableCent(scope, old)
  // A paid order with nothing left to refund has no value that could be exchanged.
  if (old.status !== STATUS.paid || !refundCent) refuse('该订单不能换票')

  const newCent = ticketTypes(scope).get(request.newTicketTypeId).priceCent * old.tickets.length
  const diffCent = newCent - refundCent
  // Without `receivedCent`, the exact amount is assumed. If three tickets go from 6000 to 8000
  // cents, `diffCent` is 24,000 - 18,000 = 6000, so 5000 in cash is refused.
  const isUnderpaid =
    request.payMethod === 'cash' && diffCent > 0 && (request.receivedCent ?? diffCent) < diffCent
  if (isUnderpaid) refuse('实收现金不足')

  const shiftNo = openShiftOf(scope, user.userId)?.shiftNo
  const reason = request.reason || '窗口换票'
  const { buyerName, buyerPhone, buyerIdNo } = old
  // During the sale, the old tickets count as refunded, so that their places and the holders' daily limit are free.
  // The copies restore them afterwards: if the sale is refused, they stay valid; otherwise `refundOrder` refunds them.
  const tickets = old.tickets.map((ticket) => ({ ...ticket }))
  for (const ticket of old.tickets) ticket.refunded = true
  let newOrder: Order
  try {
    // `qty` keeps the number of tickets, while only holders with an ID number are passed on.
    newOrder = createOrder(
      scope,
      {
        ticketTypeId: request.newTicketTypeId,
        qty: tickets.length,
        certs: tickets
          .filter(({ holderIdNo }) => holderIdNo)
          .map(({ holderName, holderIdNo }) => ({
            name: holderName,
            idNo: holderIdNo,
            phone: buyerPhone,
            certType: 'idcard',
          })),
        channel: 'window',
        bookDate: request.newBookDate ?? old.bookDate,
        slot: request.newSlot,
        remark: reason,
        buyer: { buyerName, buyerPhone, buyerIdNo },
      },
      user,
    )
  } finally {
    old.tickets = tickets
  }
  const direction = directionOf(diffCent)
  // Only the difference is really paid. Both orders are booked with its method, so that the cash of the shift is right.
  const payMethod = {
    COLLECT_FROM_GUEST: request.payMethod,
    REFUND_TO_GUEST: 'cash',
    EVEN: old.payMethod!,
  }[direction]
  old.exchangedFor = newOrder.orderNo
  // In the example of 6000 collected in cash, 18,000 are booked out here and 24,000 in by
  // `payOrder`, which leaves the 6000 that the guest handed over.
  refundOrder(scope, old, { amountCent: refundCent, type: 'FULL', reason, shiftNo, payMethod })
  payOrder(scope, newOrder.orderNo, payMethod, { caller: user })
  // The same sum goes out and in, so the part from the member account carries over. Otherwise
  // `paymentsOf` would list it under the order's main payment method.
  if (!diffCent) newOrder.memberCent = old.memberCent
  notifyOrderListeners('exchanged', scope, old, newOrder)

  const instruction = { COLLECT_FROM_GUEST: '请补收', REFUND_TO_GUEST: '请退还游客', EVEN: '' }[direction]
  return {
    oldOrderNo: old.orderNo,
    newOrderNo: newOrder.orderNo,
    refundAmountYuan: yuanOf(refundCent),
    newAmountYuan: yuanOf(newOrder.amountCent),
    diffDirection: direction,
    diffYuan: yuanOf(Math.abs(diffCent)),
    voiceText: `换票成功${instruction && `，${instruction} ${yuanOf(Math.abs(diffCent))} 元`}`,
  }
}
