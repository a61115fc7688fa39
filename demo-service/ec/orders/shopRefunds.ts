/* What visitors want to give back. Tickets go by their own rules at once; for everything else a person decides. */
import { formatMoney } from '../../../src/core/lib/money'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import { linesFor, stateOf } from './orderState'
import { refundShopOrder, returnableCent } from './returns'
import { shopSeeds } from './shopOrderSeeds'
import { extrasOf } from './shopSales'
import { SHOP_STATUS, shopOrders, ticketNumbersOf, type ShopOrder } from './shopOrders'

/** The money of an approved refund is on its way for a moment. */
const PAY_BACK_MS = 8000

export interface ShopRefund {
  refundNo: string
  orderNo: string
  amountCent: number
  reason: string
  /** "AUTO" when no person decides. */
  auditType: string
  /** 0 waiting, 1 approved, 2 rejected, 3 refunded. */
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

export function askRefund(scope: Scope, order: ShopOrder, reason: string): void {
  const { status } = stateOf(scope, order)
  if (![1, 2, 3, 4].includes(status)) refuse('订单当前状态不能申请退款')
  const automatic = !linesFor(order, 'refund').length
  const before = refundsOf(scope, order).length
  const amountCent = returnableCent(scope, order)
  if (automatic) refundShopOrder(scope, order, reason)
  else order.status = SHOP_STATUS.refunding
  shopRefunds(scope).add({
    refundNo: refundNoOf(order.orderNo) + (before ? `-${before + 1}` : ''),
    orderNo: order.orderNo,
    amountCent,
    reason,
    auditType: automatic ? 'AUTO' : 'MANUAL',
    status: automatic ? 3 : 0,
    time: scope.now(),
  })
}

/** While it waits, a ticket of its order may still be used, or refunded at the window. */
export const refundCentOf = (scope: Scope, { status, orderNo, amountCent }: ShopRefund): number =>
  status === 0 ? returnableCent(scope, shopOrders(scope).get(orderNo)) : amountCent

function waiting(refund: ShopRefund): ShopRefund {
  return refund.status === 0 ? refund : refuse('该申请已经处理过，请刷新列表')
}

export function approve(scope: Scope, refund: ShopRefund): void {
  const order = shopOrders(scope).get(waiting(refund).orderNo)
  Object.assign(refund, { status: 1, amountCent: returnableCent(scope, order) })
  const payBack = (time: number) => {
    refundShopOrder(scope, order, refund.reason, time)
    refund.status = 3
  }
  // Nobody may use a ticket whose money is on its way.
  if (ticketNumbersOf(order.lines).length) payBack(scope.now())
  else {
    const time = scope.now() + PAY_BACK_MS
    // Its day is the one on which the money went, however late the next call comes.
    scope.world.at(time, () => payBack(time))
  }
}

export function reject(scope: Scope, refund: ShopRefund, remark: string): void {
  Object.assign(waiting(refund), { status: 2, remark })
  shopOrders(scope).get(refund.orderNo).status = SHOP_STATUS.toUse
}

/** What its buyer is told. */
export function refundNewsOf(scope: Scope, order: ShopOrder): string | undefined {
  const last = refundsOf(scope, order).at(-1)
  if (last?.status === 2) return `退款申请未通过：${last.remark}`
  const isPartial = last?.status === 3 && order.status !== SHOP_STATUS.refunded
  const kept = extrasOf(order.lines).some(({ refundTime }) => !refundTime) ? '商品' : '门票'
  return isPartial ? `已退款 ${formatMoney(last.amountCent)}，其余${kept}未退` : undefined
}
