/*
 * Answers the refund calls of the demo service: preview, list, refund of an order and return of a
 * member card. The handlers check input, rights and amounts here, then leave the change of order,
 * tickets and cards to `refundOrder`. That function takes the amount as given, so refusals have to
 * come before it is called. Amounts are computed in cents and turned into yuan only for the
 * answer.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import { REFUND_TYPES } from '../../src/core/records/refunds'
import { COUNTER_ROLES, permissionsOf } from '../accounts/roles'
import { hashPassword, users, type User } from '../accounts/users'
import { cards, checkCardRefund, refundCard } from '../cards/cardBook'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { untrimmedText, cents, oneOf, optional, withMessage, text } from '../core/input'
import { recordFrom, pageOf } from '../core/lists'
import { once } from '../core/once'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { ticketCentOf, orderBook, STATUS, type Ticket } from '../orders/orderBook'
import {
  refundOrder,
  isSpent,
  refundableCent,
  refunds,
  shiftOfRefund,
  ticketRefundCent,
  type RefundRecord,
} from './refundBook'

/** A custom amount needs the password of a user of the tenant who may authorise it. */
function checkAuthority({ scope, read }: Call): void {
  const { authPassword } = read({
    authPassword: withMessage('自定义金额退票需要授权口令', untrimmedText(1, 64)),
  })
  const passwordHash = hashPassword(scope, authPassword)
  // The password comes without a user name, so it is compared with all active users of the tenant,
  // and several can match. One match with the permission is enough.
  const matchingUsers = users(scope).where(
    (user) => user.tenantId === scope.tenantId && user.status === 1 && user.passwordHash === passwordHash,
  )
  const mayAuthorise = (user: User) => permissionsOf(scope, user).includes('order:refund:custom')
  if (!matchingUsers.some(mayAuthorise)) refuse('授权口令不正确')
}

const orderOf = (scope: Scope, orderNo: string | undefined) =>
  orderBook(scope).find(orderNo ?? '') ?? refuse('订单不存在')

/**
 * The order of the tests matters: `isSpent` is also true for used tickets, so they must get their
 * own text before it is asked. What it adds are tickets whose card can't be refunded any more.
 */
function ticketRefundState(scope: Scope, ticket: Ticket): string {
  if (ticket.refunded) return '已退款'
  if (ticket.usedCount) return '已核销'
  return isSpent(scope, ticket) ? '不可退' : '可退'
}

/** Refunds a member card, through the order that sold it if there is one, so that shift and reports count it. */
function refundMemberCard(call: Call): { refundAmountYuan: number } {
  const { scope, user } = call
  const { reason } = call.read({ reason: withMessage('请填写退卡原因', text(200)) })
  const card = recordFrom(cards, call)
  const order = orderBook(scope).find(card.orderNo ?? '')
  if (!order) {
    return { refundAmountYuan: refundCard(scope, card, reason, { operatorName: user.realName }) }
  }
  // `refundOrder` leaves out a spent ticket without an error and still books the amount, so this
  // check has to come first.
  checkCardRefund(card, reason)
  // The ticket of a card has the card's number, and `ticketRefundCent` relies on finding it in the
  // order.
  const amountCent = ticketRefundCent(scope, order, card.cardNo)
  // Only a card that makes up the whole order amount is FULL; 10000 of 20000 is CUSTOM.
  const type = amountCent === order.amountCent ? 'FULL' : 'CUSTOM'
  const shiftNo = shiftOfRefund(scope, order, user)
  refundOrder(scope, order, { amountCent, type, reason, shiftNo }, card.cardNo)
  return { refundAmountYuan: amountCent / 100 }
}

function preview({ scope, query }: Call) {
  const order = orderOf(scope, query.orderNo)
  const refundable = refundableCent(scope, order)
  // An unpaid order shows 0 as paid, whatever its price is.
  const paidCent = order.payTime ? order.amountCent : 0
  return {
    orderNo: order.orderNo,
    refundableCent: refundable,
    refundableYuan: yuanOf(refundable),
    paidCent,
    paidYuan: yuanOf(paidCent),
    payAmountYuan: yuanOf(paidCent),
    checkedQty: order.tickets.filter((ticket) => ticket.usedCount > 0).length,
    refundedCent: order.refundedCent,
    deductCent: 0,
    tip: refundable ? '未使用的票可全额退回' : '该订单没有可退金额',
    rule: '游玩日期前及当日未核销可退，不收手续费',
    items: order.tickets.map((ticket) => ({
      ticketNo: ticket.ticketNo,
      ticketTypeName: order.ticketTypeName,
      amountCent: ticketCentOf(order, ticket),
      usedCount: ticket.usedCount,
      statusDesc: ticketRefundState(scope, ticket),
    })),
  }
}

const application = {
  orderNo: text(40),
  type: oneOf(REFUND_TYPES),
  amountCent: withMessage('退款金额不正确', optional(cents)),
  reason: optional(text(200), ''),
}

function refund(call: Call) {
  const { scope, user, hasRight } = call
  const { orderNo, type, reason, amountCent: customCent } = call.read(application)
  const order = orderOf(scope, orderNo)
  const refundable = refundableCent(scope, order)
  if (!refundable) refuse(order.status === STATUS.verified ? '已核销的票不可退' : '该订单没有可退金额')
  // The route admits users with either refund permission, so the type decides here: a custom
  // amount needs the password, any other type the permission for full refunds.
  if (type === 'CUSTOM') checkAuthority(call)
  else if (!hasRight('order:refund:full')) refuse('当前账号没有退票权限')
  // An amount sent with another type is ignored; the whole refundable rest goes back.
  const amountCent = type === 'CUSTOM' ? customCent : refundable
  // Catches a custom amount that is missing or 0.
  if (!amountCent) return refuse('退款金额不正确')
  if (amountCent > refundable) refuse(`退款金额超过可退金额 ¥${yuanOf(refundable)}`)

  // Can refuse a cash refund without an open shift, so it must run before the order changes.
  const shiftNo = shiftOfRefund(scope, order, user)
  const { refundNo } = refundOrder(scope, order, { amountCent, type, reason, shiftNo })
  return {
    refundNo,
    amountYuan: yuanOf(amountCent),
    voiceText: `退票成功，退款 ${yuanOf(amountCent)} 元`,
  }
}

const refundView = (one: RefundRecord) => ({
  refundNo: one.refundNo,
  orderNo: one.orderNo,
  amountCent: one.amountCent,
  amountYuan: yuanOf(one.amountCent),
  type: one.type,
  reason: one.reason,
  expiredFlag: one.expired ? 1 : 0,
  expiredFlagDesc: one.expired ? '过期退票' : '有效期内退票',
  status: one.status,
  refundTime: formatDateTime(one.time),
  createTime: formatDateTime(one.time),
})

export const refundArea: Area = {
  'GET /api/v1/refund/preview': allow(
    [...COUNTER_ROLES, 'menu:order:refund', 'order:refund:full', 'order:refund:custom'],
    preview,
  ),
  'GET /api/v1/refund/list': allow(
    'menu:order:refund',
    pageOf(refunds, {
      search: ['orderNo', 'refundNo'],
      filterBy: ['orderNo', 'status'],
      dateField: 'time',
      order: (a, b) => b.time - a.time,
      view: refundView,
    }),
  ),
  'POST /api/v1/refund/apply': allow(['order:refund:full', 'order:refund:custom'], once(refund)),
  'POST /api/v1/card/refund': allow('card:refund', once(refundMemberCard)),
}
