/*
 * Answers a signed-in buyer's requests about shop orders: creating, viewing, paying, cancelling,
 * refunding and listing them. Apart from creation and the lists, a handler first finds the order
 * among the buyer's own. A payment then checks that the order can still be paid, gives back what
 * an incomplete attempt took from the member account, and starts again from the full price.
 * `payTime` marks a paid order and is tested before anything is returned or taken.
 */
import { signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { oneOf, optional, withMessage, text, yesNo } from '../../core/input'
import { recordFrom } from '../../core/lists'
import { once } from '../../core/once'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { accountOf, deductedCent, planPayment, type MemberAccount } from '../../memberAccounts/memberBook'
import { createShopOrder } from './checkout'
import { ordersOf } from './ordersOf'
import { receiverOf } from './orderState'
import {
  cancel,
  needsShipping,
  myShopOrders,
  payFromAccount,
  payRest,
  unpaidCentOf,
  returnDeduction,
  EC_ORDER_STATUS_CODES,
  shopOrders,
  type ShopOrder,
} from './shopOrders'
import { shopOrderView } from './shopOrderViews'
import { requestRefund } from './shopRefunds'

/** Refuses orders whose time for payment is over, and goods without a delivery address. */
function checkPayable(scope: Scope, order: ShopOrder): void {
  // Both payment handlers deal with paid orders before they call this, so such an order doesn't
  // get this message.
  if (order.status !== EC_ORDER_STATUS_CODES.unpaid) refuse('订单超时未支付，已自动取消')
  if (order.lines.some(needsShipping) && !receiverOf(scope, order)) refuse('请先设置默认收货地址，再付款')
}

function payByMember(call: Call) {
  const { scope, user } = call
  const { usePoint, allowCombo } = call.read({ usePoint: optional(yesNo), allowCombo: optional(yesNo) })
  const order = recordFrom(myShopOrders, call)
  // A repeated request for a paid order is answered as a success, and nothing is taken a second
  // time.
  if (order.payTime) return { paid: true, needThirdPay: false, memberCent: order.payCent }
  checkPayable(scope, order)
  const account = accountOf(scope, user.userId) ?? refuse('尚未开通会员储值账户')
  returnDeduction(scope, order) // Taken by an earlier payment that was not completed.
  const plan = planPayment(account, order.payCent, !!usePoint)
  // By now the earlier deduction is back in the account. It stays there if the payment is refused
  // here.
  if (plan.thirdPartyCent && !allowCombo) refuse('会员余额不足')
  const rest = payFromAccount(scope, order, account, plan)
  // `rest` is set only if something remains for a third party; its fields, such as the payment
  // number, then join the answer.
  return { paid: !rest, needThirdPay: !!rest, memberCent: deductedCent(plan), ...rest }
}

/** The account at the next payment of an order, which first returns the money of an incomplete one. */
function accountFor(scope: Scope, { userId, status, deduction }: ShopOrder): MemberAccount | undefined {
  const account = accountOf(scope, userId)
  // Only an unpaid order can still hold such money. For others the stored balance is already the
  // right answer.
  if (!account || !deduction || status !== EC_ORDER_STATUS_CODES.unpaid) return account
  // A copy, so that a preview changes nothing. With 0 left and 23,000 deducted for this order, it
  // shows 23,000 again.
  return {
    ...account,
    giftCent: account.giftCent + deduction.giftCent,
    principalCent: account.principalCent + deduction.principalCent,
    points: account.points + deduction.pointUsed,
  }
}

function refund(call: Call): void {
  const { reason } = call.read({ reason: optional(text(200), '') })
  requestRefund(call.scope, recordFrom(myShopOrders, call), reason)
}

function payThirdParty(call: Call) {
  const { payMethod } = call.read({
    payMethod: withMessage('不支持的支付方式', oneOf(['WECHAT', 'ALIPAY'] as const)),
  })
  const order = recordFrom(myShopOrders, call)
  if (order.payTime) refuse('订单已支付')
  checkPayable(call.scope, order)
  // The buyer has changed to paying without the member account, so nothing of an earlier split may
  // remain deducted.
  returnDeduction(call.scope, order)
  return payRest(call.scope, order, payMethod)
}

function rollBackMemberPay(call: Call) {
  const order = recordFrom(myShopOrders, call)
  if (order.payTime) refuse('订单已支付，无需退回')
  // Has to come before the sum is read, so that the answer describes the order without the
  // deduction.
  returnDeduction(call.scope, order)
  return { restCent: unpaidCentOf(order) }
}

function memberPayPreview(call: Call) {
  const order = recordFrom(myShopOrders, call)
  // Only the text 'true' turns points on; a missing or different value leaves them out.
  return planPayment(accountFor(call.scope, order), order.payCent, call.query.usePoint === 'true')
}

/** Buyers can open their own orders, the order centre all of them. */
const detail = (call: Call) =>
  shopOrderView(call.scope, recordFrom(call.hasRight('ec:order:verify') ? shopOrders : myShopOrders, call))

function myPage(call: Call) {
  const { status, bizType, page = '1', size = '50' } = call.query
  // Query values are text, so the status is compared as text. A status of '0' isn't empty and does
  // filter.
  const rows = ordersOf(call.scope, call.user.userId).filter(
    (row) => (!status || String(row.status) === status) && (!bizType || row.bizType === bizType),
  )
  // Page 3 with size 20 starts at row 40. Behind the last row `items` is empty, while `total`
  // still counts all matching rows.
  const from = (Number(page) - 1) * Number(size)
  return { items: rows.slice(from, from + Number(size)), total: rows.length }
}

function typeSummary(call: Call) {
  const counts = new Map<string, { bizType: string; bizTypeName: string; count: number }>()
  for (const { bizType, bizTypeName = bizType } of ordersOf(call.scope, call.user.userId)) {
    // The first row of a type supplies its name. The map keeps the order of insertion, so the type
    // with the latest order comes first.
    const entry = counts.get(bizType) ?? { bizType, bizTypeName, count: 0 }
    counts.set(bizType, { ...entry, count: entry.count + 1 })
  }
  return [...counts.values()]
}

/**
 * Creating and refunding run through `once`, so a request repeated with the same key doesn't act
 * twice.
 */
export const shopOrderArea: Area = signedIn({
  'POST /api/v1/ec/order/create': once((call) => shopOrderView(call.scope, createShopOrder(call))),
  'GET /api/v1/ec/order/{orderNo}': detail,
  'POST /api/v1/ec/order/{orderNo}/cancel': (call) => cancel(call.scope, recordFrom(myShopOrders, call)),
  'POST /api/v1/ec/order/{orderNo}/refund': once(refund),
  'GET /api/v1/ec/order/{orderNo}/member-pay-preview': memberPayPreview,

  'POST /api/v1/ec/pay/create': payThirdParty,
  'POST /api/v1/ec/pay/member': payByMember,
  'POST /api/v1/ec/pay/member/rollback': rollBackMemberPay,

  'GET /api/v1/ec/my/orders': myPage,
  'GET /api/v1/ec/my/orders/type-summary': typeSummary,
})
