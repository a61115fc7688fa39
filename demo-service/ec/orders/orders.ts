import { formatDateTime } from '../../../src/core/lib/dates'
import { fromTable } from '../../../src/core/records/common'
import { EC_ORDER_STATUS, type EcOrder, type MyOrderRow } from '../../../src/core/records/ec/orders'
import { signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { oneOf, optional, saying, text, yesNo } from '../../core/input'
import { named } from '../../core/kept'
import { once } from '../../core/once'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import {
  accountOf,
  deductedCent,
  move,
  planPayment,
  type MemberAccount,
} from '../../memberAccounts/memberBook'
import { createShopOrder } from './checkout'
import { startPayment, takeConfirmations } from './payments'
import {
  cancel,
  myShopOrders,
  refundShopOrder,
  restCent,
  returnDeduction,
  settle,
  SHOP_STATUS,
  shopOrders,
  stateOf,
  type ShopOrder,
} from './shopOrders'

const yuan = (cents: number) => cents / 100

interface ShopRefund {
  refundNo: string
  orderNo: string
  amountCent: number
  reason: string
  /** "AUTO" when no person decides. */
  auditType: string
  /** 0 waiting, 1 under way, 2 rejected, 3 refunded. */
  status: number
  remark?: string
  time: number
}

const shopRefunds = records<ShopRefund>('refundNo', () => [], '退款申请不存在')

function shopOrderView(scope: Scope, order: ShopOrder): EcOrder {
  const { status, verified } = stateOf(scope, order)
  return {
    orderNo: order.orderNo,
    status,
    payStatus: status === SHOP_STATUS.refunded ? 2 : order.payTime ? 1 : 0,
    verifyStatus: verified ? 1 : 0,
    productType: order.productType,
    ticketOrderNo: order.payTime ? order.ticketOrders.join('、') : undefined,
    details: order.lines.map((line) => ({
      detailId: line.detailId,
      coverImage: line.coverImage,
      productName: line.productName,
      skuName: line.skuName,
      price: yuan(line.priceCent),
      quantity: line.quantity,
      amount: yuan(line.priceCent * line.quantity),
    })),
    totalAmount: yuan(order.totalCent),
    payAmount: yuan(order.payCent),
    couponDeductAmount: yuan(order.couponCent),
    couponCode: order.couponCode,
    payMethod: order.payMethod,
    createTime: formatDateTime(order.createTime),
    logisticsCompany: order.logisticsCompany,
    trackingNo: order.trackingNo,
  }
}

const shopRow = (scope: Scope, order: ShopOrder): MyOrderRow => {
  const { status } = stateOf(scope, order)
  const [first] = order.lines
  return {
    bizType: order.productType === 'TICKET' ? 'TICKET' : 'SHOP',
    bizTypeName: order.productType === 'TICKET' ? '门票' : '商城',
    orderNo: order.orderNo,
    status,
    statusText: fromTable(EC_ORDER_STATUS, status),
    productType: order.productType,
    title: first!.productName + (order.lines.length > 1 ? ` 等 ${order.lines.length} 件` : ''),
    subtitle: order.lines.map((line) => `${line.skuName} × ${line.quantity}`).join('，'),
    coverImage: first!.coverImage,
    createTime: formatDateTime(order.createTime),
    amountYuan: yuan(order.payCent),
    detailUrl: `/ec/h5/order/${order.orderNo}`,
    logisticsCompany: order.logisticsCompany,
    trackingNo: order.trackingNo,
  }
}

function myOrders(call: Call): MyOrderRow[] {
  takeConfirmations(call.scope)
  return myShopOrders(call)
    .all()
    .map((order) => shopRow(call.scope, order))
    .sort((a, b) => b.createTime.localeCompare(a.createTime))
}

function payByMember(call: Call) {
  const { scope, user } = call
  const { usePoint, allowCombo } = call.read({ usePoint: optional(yesNo), allowCombo: optional(yesNo) })
  const order = named(myShopOrders, call)
  if (order.payTime) return { paid: true, needThirdPay: false, memberCent: order.payCent }
  if (order.status !== SHOP_STATUS.open) refuse('订单超时未支付，已自动取消')
  const account = accountOf(scope, user.userId) ?? refuse('尚未开通会员储值账户')
  returnDeduction(scope, order) // What an earlier, unfinished payment took.
  const plan = planPayment(account, order.payCent, !!usePoint)
  if (plan.thirdPartyCent && !allowCombo) refuse('会员余额不足')
  move(scope, account, plan, order.orderNo, 1)
  order.deduction = plan
  const memberCent = deductedCent(plan)
  if (plan.thirdPartyCent) {
    return { paid: false, needThirdPay: true, memberCent, ...startPayment(scope, order, 'WECHAT') }
  }
  settle(scope, order, 'MEMBER_BALANCE')
  return { paid: true, needThirdPay: false, memberCent }
}

/** The buyer's account as the next payment of an order finds it: what an unfinished one took comes back first. */
function accountFor(scope: Scope, { userId, status, deduction }: ShopOrder): MemberAccount | undefined {
  const account = accountOf(scope, userId)
  if (!account || !deduction || status !== SHOP_STATUS.open) return account
  return {
    ...account,
    giftCent: account.giftCent + deduction.giftCent,
    principalCent: account.principalCent + deduction.principalCent,
    points: account.points + deduction.pointUsed,
  }
}

function askRefund(call: Call): void {
  const { scope } = call
  const order = named(myShopOrders, call)
  const { status } = stateOf(scope, order)
  if (![1, 2, 3, 4].includes(status)) refuse('订单当前状态不能申请退款')
  const { reason } = call.read({ reason: optional(text(200), '') })
  const automatic = order.productType === 'TICKET'
  if (automatic) refundShopOrder(scope, order, reason)
  else Object.assign(order, { statusBefore: order.status, status: SHOP_STATUS.refunding })
  shopRefunds(scope).add({
    refundNo: `ER${order.orderNo}`,
    orderNo: order.orderNo,
    amountCent: order.payCent,
    reason,
    auditType: automatic ? 'AUTO' : 'MANUAL',
    status: automatic ? 3 : 0,
    time: scope.now(),
  })
}

function payThirdParty(call: Call) {
  const { payMethod } = call.read({
    payMethod: saying('不支持的支付方式', oneOf(['WECHAT', 'ALIPAY'] as const)),
  })
  const order = named(myShopOrders, call)
  takeConfirmations(call.scope)
  if (order.payTime) refuse('订单已支付')
  if (order.status !== SHOP_STATUS.open) refuse('订单超时未支付，已自动取消')
  returnDeduction(call.scope, order)
  return startPayment(call.scope, order, payMethod)
}

function rollBackMemberPay(call: Call) {
  takeConfirmations(call.scope)
  const order = named(myShopOrders, call)
  if (order.payTime) refuse('订单已支付，无需退回')
  returnDeduction(call.scope, order)
  return { restCent: restCent(order) }
}

function memberPayPreview(call: Call) {
  const order = named(myShopOrders, call)
  return planPayment(accountFor(call.scope, order), order.payCent, call.query.usePoint === 'true')
}

function detail(call: Call) {
  takeConfirmations(call.scope)
  return shopOrderView(call.scope, named(myShopOrders, call))
}

function myPage(call: Call) {
  const { status, bizType, page = '1', size = '50' } = call.query
  const rows = myOrders(call).filter(
    (row) => (!status || String(row.status) === status) && (!bizType || row.bizType === bizType),
  )
  const from = (Number(page) - 1) * Number(size)
  return { items: rows.slice(from, from + Number(size)), total: rows.length }
}

function typeSummary(call: Call) {
  const counts = new Map<string, { bizType: string; bizTypeName: string; count: number }>()
  for (const { bizType, bizTypeName = bizType } of myOrders(call)) {
    const entry = counts.get(bizType) ?? { bizType, bizTypeName, count: 0 }
    counts.set(bizType, { ...entry, count: entry.count + 1 })
  }
  return [...counts.values()]
}

/** The buyer and the commerce console may follow a parcel. */
function track(call: Call) {
  const order = named(call.may('ec:order:verify') ? shopOrders : myShopOrders, call)
  if (!order.trackingNo) refuse('暂无物流信息')
  const traces = [
    { timeText: formatDateTime(order.payTime!), status: '已揽收', desc: '包裹已由景区仓库发出' },
  ]
  return { companyName: order.logisticsCompany, trackingNo: order.trackingNo, traces }
}

export const shopOrderArea: Area = signedIn({
  'POST /api/v1/ec/order/create': once((call) => shopOrderView(call.scope, createShopOrder(call))),
  'GET /api/v1/ec/order/{orderNo}': detail,
  'POST /api/v1/ec/order/{orderNo}/cancel': (call) => cancel(call.scope, named(myShopOrders, call)),
  'POST /api/v1/ec/order/{orderNo}/refund': once(askRefund),
  'GET /api/v1/ec/order/{orderNo}/member-pay-preview': memberPayPreview,

  'POST /api/v1/ec/pay/create': payThirdParty,
  'POST /api/v1/ec/pay/member': payByMember,
  'POST /api/v1/ec/pay/member/rollback': rollBackMemberPay,

  'GET /api/v1/ec/my/orders': myPage,
  'GET /api/v1/ec/my/orders/type-summary': typeSummary,
  'GET /api/v1/ec/logistics/track/{orderNo}': track,
})
