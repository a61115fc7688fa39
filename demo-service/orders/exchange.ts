import { yuanOf } from '../../src/core/lib/money'
import { EXCHANGE_PAY_METHODS, type TicketOrderExchangeResult } from '../../src/core/records/orders'
import type { Call } from '../core/call'
import { cents, day, id, oneOf, optional, text } from '../core/input'
import { refuse } from '../core/refusal'
import { giveBack, refundableCent } from '../refunds/refundBook'
import { openShiftOf } from '../shifts/shiftBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { checkedTickets, orderBook, STATUS, type Order } from './orderBook'
import { announce } from './orderNews'
import { createOrder, payOrder } from './ticketSales'

const wish = {
  orderNo: text(40),
  newTicketTypeId: id,
  newBookDate: optional(day),
  newSlot: optional(text(40)),
  payMethod: oneOf(EXCHANGE_PAY_METHODS),
  receivedCent: optional(cents),
  reason: optional(text(200)),
}

/** Gives the old tickets back in full and sells new ones to the same people. */
export function exchange({ scope, user, read }: Call): TicketOrderExchangeResult {
  const request = read(wish)
  const old = orderBook(scope).find(request.orderNo) ?? refuse('订单不存在')
  if (checkedTickets(old).length) refuse('已核销的票不可换')
  if (old.agencyId) refuse('旅行社的团队票请由旅行社取消后重新预约')
  const backCent = refundableCent(scope, old)
  if (old.status !== STATUS.paid || !backCent) refuse('该订单不能换票')

  const freshCent = ticketTypes(scope).get(request.newTicketTypeId).priceCent * old.tickets.length
  const diffCent = freshCent - backCent
  if (request.payMethod === 'cash' && diffCent > 0 && (request.receivedCent ?? diffCent) < diffCent) {
    refuse('实收现金不足')
  }

  // The old tickets are given back first, so that their places and the holders' allowance are free.
  const shiftNo = openShiftOf(scope, user.userId)?.shiftNo
  const reason = request.reason || '窗口换票'
  const { buyerName, buyerPhone, buyerIdNo } = old
  const tickets = old.tickets.map((ticket) => ({ ...ticket }))
  for (const ticket of old.tickets) ticket.refunded = true
  let fresh: Order
  try {
    fresh = createOrder(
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
  // Only the difference moves, so both sides are booked to where it goes: a drawer holds what it should.
  const payMethod = diffCent > 0 ? request.payMethod : diffCent < 0 ? 'cash' : old.payMethod!
  old.exchangedFor = fresh.orderNo
  giveBack(scope, old, { amountCent: backCent, type: 'FULL', reason, shiftNo, payMethod })
  payOrder(scope, fresh.orderNo, payMethod, { caller: user })
  if (!diffCent) fresh.memberCent = old.memberCent
  announce('exchanged', scope, old, fresh)

  const direction = diffCent > 0 ? 'COLLECT_FROM_GUEST' : diffCent < 0 ? 'REFUND_TO_GUEST' : 'EVEN'
  const words = { COLLECT_FROM_GUEST: '请补收', REFUND_TO_GUEST: '请退还游客', EVEN: '' }[direction]
  return {
    oldOrderNo: old.orderNo,
    newOrderNo: fresh.orderNo,
    refundAmountYuan: yuanOf(backCent),
    newAmountYuan: yuanOf(fresh.amountCent),
    diffDirection: direction,
    diffYuan: yuanOf(Math.abs(diffCent)),
    voiceText: `换票成功${words && `，${words} ${yuanOf(Math.abs(diffCent))} 元`}`,
  }
}
