import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import type { RefundType } from '../../src/core/records/refunds'
import { digest, users } from '../accounts/accounts'
import { cards, checkCardRefund, refundCard } from '../cards/cards'
import type { Area, Call } from '../core/call'
import { filtered, paged } from '../core/kept'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { followTicketRefund } from '../ec/orders/shopOrders'
import { orderBook, STATUS, type Ticket } from '../orders/orderBook'
import { giveBack, isSpent, refundableCent, refunds, ticketRefundCent } from './refundBook'
import { rolePermissions } from '../accounts/roles'
import { openShiftOf } from '../shifts/shifts'

/** A typed amount needs the password of somebody in the tenant who may authorise it. */
function checkAuthority({ world, scope }: Call, password: string | null | undefined): void {
  if (!password) refuse('自定义金额退票需要授权口令')
  const secret = digest(world, password)
  const known = users(world.platform).where(
    (user) => user.tenantId === scope.tenantId && user.status === 1 && user.secret === secret,
  )
  const may = (role: string) => rolePermissions(world.platform).get(role)?.includes('order:refund:custom')
  if (!known.some((user) => may(user.roleCode))) refuse('授权口令不正确')
}

const orderOf = (scope: Scope, orderNo: string | undefined) =>
  orderBook(scope).find(orderNo ?? '') ?? refuse('订单不存在')

function partState(scope: Scope, ticket: Ticket): string {
  if (ticket.refunded) return '已退款'
  if (ticket.usedCount) return '已核销'
  return isSpent(scope, ticket) ? '不可退' : '可退'
}

/** A card that was sold as a ticket goes back as one: its order, the shift and the refund list know of it. */
function giveCardBack({ scope, user, body }: Call): { refundAmountYuan: number } {
  const { cardNo, reason } = body<{ cardNo: string; reason: string }>()
  const card = cards(scope).get(cardNo)
  const order = orderBook(scope).find(card.orderNo ?? '')
  if (!order) {
    return { refundAmountYuan: refundCard(scope, card, reason, { operatorName: user.realName }) }
  }
  checkCardRefund(card, reason)
  const amountCent = ticketRefundCent(scope, order)
  const type = amountCent === order.amountCent ? 'FULL' : 'CUSTOM'
  const shiftNo = openShiftOf(scope, user.userId)?.shiftNo
  giveBack(scope, order, { amountCent, type, reason, shiftNo }, cardNo)
  return { refundAmountYuan: amountCent / 100 }
}

export const refundArea: Area = {
  'GET /api/v1/refund/preview': ({ scope, query }) => {
    const order = orderOf(scope, query.orderNo)
    const refundable = refundableCent(scope, order)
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
        amountCent: order.priceCent,
        usedCount: ticket.usedCount,
        statusDesc: partState(scope, ticket),
      })),
    }
  },

  'POST /api/v1/refund/apply': (call) => {
    const { scope, user, body, may } = call
    const request = body<{
      orderNo: string
      type: RefundType
      amountCent?: number
      reason?: string
      authPassword?: string | null
    }>()
    const order = orderOf(scope, request.orderNo)
    const refundable = refundableCent(scope, order)
    if (!refundable) refuse(order.status === STATUS.verified ? '已核销的票不可退' : '该订单没有可退金额')
    const custom = request.type === 'CUSTOM'
    if (!may('order:refund:full') && !(custom && may('order:refund:custom'))) {
      refuse('当前账号没有退票权限')
    }
    if (custom) checkAuthority(call, request.authPassword)
    const amountCent = custom ? Number(request.amountCent) : refundable
    if (!Number.isInteger(amountCent) || amountCent <= 0) refuse('退款金额不正确')
    if (amountCent > refundable) refuse(`退款金额超过可退金额 ¥${yuanOf(refundable)}`)

    const refund = giveBack(scope, order, {
      amountCent,
      type: request.type,
      reason: request.reason ?? '',
      shiftNo: openShiftOf(scope, user.userId)?.shiftNo,
    })
    followTicketRefund(scope, order, amountCent)
    return {
      refundNo: refund.refundNo,
      amountYuan: yuanOf(amountCent),
      voiceText: `退票成功，退款 ${yuanOf(amountCent)} 元`,
    }
  },

  'POST /api/v1/card/refund': giveCardBack,

  'GET /api/v1/refund/list': (call) => {
    const { scope, query } = call
    const { rows = [], total } = paged(
      filtered(refunds(scope).all(), call, {
        search: ['orderNo', 'refundNo'],
        same: ['orderNo', 'status'],
        only: ({ time }) => {
          const day = formatDateTime(time).slice(0, 10)
          return (!query.dateFrom || day >= query.dateFrom) && (!query.dateTo || day <= query.dateTo)
        },
        order: (a, b) => b.time - a.time,
      }),
      call,
    )
    return {
      total,
      rows: rows.map((refund) => ({
        refundNo: refund.refundNo,
        orderNo: refund.orderNo,
        amountCent: refund.amountCent,
        amountYuan: yuanOf(refund.amountCent),
        type: refund.type,
        reason: refund.reason,
        expiredFlag: refund.expired ? 1 : 0,
        expiredFlagDesc: refund.expired ? '过期退票' : '有效期内退票',
        status: refund.status,
        refundTime: formatDateTime(refund.time),
        createTime: formatDateTime(refund.time),
      })),
    }
  },
}
