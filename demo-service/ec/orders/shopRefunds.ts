/* Refund requests. Tickets are refunded at once by their own rules; the office decides about everything else. */
import { formatMoney } from '../../../src/core/lib/money'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import { linesFor, stateOf } from './orderState'
import { refundShopOrder, returnableCent } from './returns'
import { shopSeeds } from './shopOrderSeeds'
import { nonTicketLinesOf } from './shopSales'
import { REFUND_STATUS, EC_ORDER_STATUS_CODES } from './shopCodes'
import { shopOrders, ticketNumbersOf, type ShopOrder } from './shopOrders'

/** Simulated time until the money of an approved refund arrives. */
const REFUND_TAKES_MS = 8000

/** States of an order in which its buyer can request a refund. */
const REFUNDABLE = [
  EC_ORDER_STATUS_CODES.toUse,
  EC_ORDER_STATUS_CODES.toShip,
  EC_ORDER_STATUS_CODES.shipped,
  EC_ORDER_STATUS_CODES.done,
]

export interface ShopRefund {
  refundNo: string
  orderNo: string
  amountCent: number
  reason: string
  /** "AUTO" when no person decides. */
  auditType: string
  /** A code of `REFUND_STATUS`. */
  status: number
  /** Why it was rejected, or why it waits again. */
  remark?: string
  time: number
}

export const shopRefunds = records<ShopRefund>(
  'refundNo',
  (scope) => shopSeeds(scope).refunds.map((one) => ({ ...one, refundNo: refundNoOf(one.orderNo) })),
  '退款申请不存在',
)

const refundNoOf = (orderNo: string): string => `ER${orderNo.slice(2)}`

const refundsOf = (scope: Scope, { orderNo }: ShopOrder): ShopRefund[] =>
  shopRefunds(scope).where((one) => one.orderNo === orderNo)

export function requestRefund(scope: Scope, order: ShopOrder, reason: string): void {
  const { status } = stateOf(scope, order)
  if (!REFUNDABLE.includes(status)) refuse('订单当前状态不能申请退款')
  const automatic = !linesFor(order, 'refund').length
  const before = refundsOf(scope, order).length
  const amountCent = returnableCent(scope, order)
  if (automatic) refundShopOrder(scope, order, reason)
  else order.status = EC_ORDER_STATUS_CODES.refunding
  shopRefunds(scope).add({
    refundNo: refundNoOf(order.orderNo) + (before ? `-${before + 1}` : ''),
    orderNo: order.orderNo,
    amountCent,
    reason,
    auditType: automatic ? 'AUTO' : 'MANUAL',
    status: automatic ? REFUND_STATUS.refunded : REFUND_STATUS.waiting,
    time: scope.now(),
  })
}

/**
 * The amount of a refund request. It can change while the request waits, because a ticket can still be used, or
 * refunded at the window.
 */
export const refundCentOf = (scope: Scope, { status, orderNo, amountCent }: ShopRefund): number =>
  status === REFUND_STATUS.waiting ? returnableCent(scope, shopOrders(scope).get(orderNo)) : amountCent

function requireWaiting(refund: ShopRefund): ShopRefund {
  return refund.status === REFUND_STATUS.waiting ? refund : refuse('该申请已经处理过，请刷新列表')
}

export function approve(scope: Scope, refund: ShopRefund): void {
  const order = shopOrders(scope).get(requireWaiting(refund).orderNo)
  Object.assign(refund, { status: REFUND_STATUS.approved, amountCent: returnableCent(scope, order) })
  const completeRefund = (time: number) => {
    refundShopOrder(scope, order, refund.reason, time)
    refund.status = REFUND_STATUS.refunded
  }
  // Tickets are refunded at once, because they must not be used while the money is on its way.
  if (ticketNumbersOf(order.lines).length) completeRefund(scope.now())
  else {
    const time = scope.now() + REFUND_TAKES_MS
    // The refund counts on the day it is due, even if the next call comes later.
    scope.world.runAt(time, () => completeRefund(time))
  }
}

export function reject(scope: Scope, refund: ShopRefund, remark: string): void {
  Object.assign(requireWaiting(refund), { status: REFUND_STATUS.rejected, remark })
  shopOrders(scope).get(refund.orderNo).status = EC_ORDER_STATUS_CODES.toUse
}

/** The message for the buyer. */
export function refundMessageOf(scope: Scope, order: ShopOrder): string | undefined {
  const last = refundsOf(scope, order).at(-1)
  if (last?.status === REFUND_STATUS.rejected) return `退款申请未通过：${last.remark}`
  const isPartial = last?.status === REFUND_STATUS.refunded && order.status !== EC_ORDER_STATUS_CODES.refunded
  const remainingText = nonTicketLinesOf(order.lines).some(({ refundTime }) => !refundTime) ? '商品' : '门票'
  return isPartial ? `已退款 ${formatMoney(last.amountCent)}，其余${remainingText}未退` : undefined
}
