/* Orders for the order centre and for merchants: lists, refund requests, and verification by the office. */
import { formatDateTime } from '../../../src/core/lib/dates'
import {
  EC_ORDER_STATUS,
  type EcRefundRequest,
  type EcVerifyResult,
} from '../../../src/core/records/ec/orders'
import { check } from '../../checks/admission'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { withMessage, text, yesNo } from '../../core/input'
import { filtered, recordFrom, paged, pageOf } from '../../core/lists'
import type { Scope } from '../../core/world'
import { shopWithAccess } from '../merchants/merchantBook'
import { linesFor, stateOf } from './orderState'
import {
  needsShipping,
  REFUND_STATUS,
  EC_ORDER_STATUS_CODES,
  shopOrders,
  ticketNumbersOf,
  type ShopLine,
  type ShopOrder,
} from './shopOrders'
import { shopOrderView } from './shopOrderViews'
import { approve, refundCentOf, reject, shopRefunds, type ShopRefund } from './shopRefunds'

/** The states by which a list finds an order: with goods to ship and a ticket to use, it is found by both. */
function statesOf(scope: Scope, order: ShopOrder, part?: ShopLine[]): number[] {
  const goods = (part ?? order.lines).filter(needsShipping)
  const { status } = stateOf(scope, order, part)
  const waits = goods.length > 0 && stateOf(scope, order, goods).status === EC_ORDER_STATUS_CODES.toShip
  return waits ? [status, EC_ORDER_STATUS_CODES.toShip] : [status]
}

/** The order centre sees whole orders, a merchant only its own lines. */
function orderPage(call: Call) {
  const { scope, query } = call
  const merchantId = call.hasRight('ec:order:verify') ? undefined : shopWithAccess(call, 'order').merchantId
  const partFor = (order: ShopOrder) => (merchantId ? linesFor(order, 'read', [merchantId]) : undefined)
  const rows = filtered(shopOrders(scope).all(), call, {
    search: ['orderNo', 'buyerName'],
    only(order) {
      const part = partFor(order)
      if (part?.length === 0) return false
      return !query.status || statesOf(scope, order, part).map(String).includes(query.status)
    },
    order: (a, b) => b.createTime - a.createTime,
  })
  return paged(rows, call, (order) => shopOrderView(scope, order, partFor(order)))
}

const refundView = (refund: ShopRefund, { scope }: Call): EcRefundRequest => {
  const { status } = refund
  return {
    refundNo: refund.refundNo,
    orderNo: refund.orderNo,
    amountYuan: refundCentOf(scope, refund) / 100,
    // A request that waits again after a failure also says why.
    reason: [refund.reason, status === REFUND_STATUS.waiting && refund.remark].filter(Boolean).join('；'),
    auditType: refund.auditType,
    status,
    createTime: formatDateTime(refund.time),
  }
}

function auditRefund(call: Call): void {
  const refund = recordFrom(shopRefunds, call)
  const { agree } = call.read({ agree: yesNo })
  if (agree) return approve(call.scope, refund)
  reject(call.scope, refund, call.read({ remark: withMessage('请填写驳回原因', text(200)) }).remark)
}

const verifyResult = (lightColor: string, resultCode: string, voiceText: string): EcVerifyResult => ({
  valid: lightColor === 'green',
  lightColor,
  resultCode,
  voiceText,
})

/**
 * Verifies one item of an order. Tickets come last and follow the rules of the gate: they may be for another day.
 */
function verify(call: Call): EcVerifyResult {
  const { scope } = call
  const order = recordFrom(shopOrders, call)
  const [next, ...others] = linesFor(order, 'use')
  const { status, verified } = stateOf(scope, order)
  if (next && status === EC_ORDER_STATUS_CODES.toUse) {
    next.useTime = scope.now()
    // Without this hint the staff would verify again, because the order still waits for its ticket.
    const ticket = stateOf(scope, order).status === status ? '，门票请留到入园时使用' : ''
    const rest = others.length ? `，还有 ${others.length} 项待使用` : ticket
    return verifyResult('green', '核验通过', `「${next.productName}」核销成功${rest}`)
  }
  let refusal: EcVerifyResult | undefined
  for (const qrcode of order.payTime ? ticketNumbersOf(order.lines) : []) {
    const { lightColor, resultDesc, voiceText } = check(call, { method: 'qrcode', qrcode })
    const result = verifyResult(lightColor, resultDesc, voiceText)
    if (result.valid) return result
    if (!refusal || lightColor === 'red') refusal = result
  }
  if (refusal) return refusal
  if (verified) return verifyResult('yellow', '重复核验', '该订单已核销，请勿重复核销')
  const label = EC_ORDER_STATUS[status as keyof typeof EC_ORDER_STATUS]
  return verifyResult('red', '禁止核销', `订单${label}，不能核销`)
}

export const orderAdminArea: Area = {
  'GET /api/v1/ec/order/list': allow(['MERCHANT', 'ec:order:verify'], orderPage),
  ...allow('ec:order:verify', {
    'GET /api/v1/ec/order/admin/list': orderPage,
    'POST /api/v1/ec/order/{orderNo}/verify': verify,
  }),
  ...allow('ec:order:refund', {
    'GET /api/v1/ec/refund/list': pageOf(shopRefunds, {
      order: (a, b) => b.time - a.time,
      view: refundView,
    }),
    'POST /api/v1/ec/refund/{refundNo}/audit': auditRefund,
  }),
}
