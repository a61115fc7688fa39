/* Figures and money of a shop. The office sees the park's own shop here, and can't move a merchant's money. */
import { formatDateTime } from '../../../src/core/lib/dates'
import type {
  MerchantShopStat,
  SettlementSheet,
  SettlementSummary,
  WithdrawRecord,
} from '../../../src/core/records/ec/settlements'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { optional, withMessage, text, yuan } from '../../core/input'
import { filtered, paged } from '../../core/lists'
import { once } from '../../core/once'
import type { Scope } from '../../core/world'
import { linesFor, stateOf } from '../orders/orderState'
import { EC_ORDER_STATUS_CODES, shopOrders } from '../orders/shopOrders'
import { netCentOf } from '../orders/shopSales'
import { ON_SHELF, products } from '../products/productBook'
import { shopOf, shopWithAccess } from './merchantBook'
import {
  isSettled,
  PARK_SHOP,
  settledAt,
  settlementOf,
  type Sheet,
  type Shop,
  type Sums,
} from './settlementBook'
import {
  arrivalOf,
  balanceOf,
  withdraw,
  withdrawalsOf,
  withdrawalStatus,
  type Withdrawal,
} from './withdrawalBook'

/**
 * Decides whose money the endpoints below read or move. The right of the office is checked first
 * and leads to the park's shop, so the office can't reach a merchant's balance here. A merchant
 * needs the 'settle' permission.
 */
const shopFor = (call: Call): Shop =>
  call.hasRight('ec:merchant:manage') ? PARK_SHOP : shopWithAccess(call, 'settle')

/** Refunded orders are counted too, but refunds are subtracted from the sales. */
function figures(call: Call): MerchantShopStat {
  const { scope } = call
  const shop = shopOf(call)
  const { merchantId, merchantName } = shop
  // Takes the paid orders and keeps the lines that belong to this shop. An order with goods of
  // several shops counts once for each of them, with just their own lines, amount and status.
  const sold = shopOrders(scope)
    .where(({ payTime }) => !!payTime)
    .map((order) => ({ order, lines: linesFor(order, 'read', [merchantId]) }))
    .filter(({ lines }) => lines.length)
    .map(({ order, lines }) => ({
      isToday: formatDateTime(order.payTime).startsWith(scope.day()),
      paidCent: netCentOf(scope, lines),
      status: stateOf(scope, order, lines).status,
    }))
  // Goes by the day of payment, not by the day the order was made or shipped.
  const today = sold.filter(({ isToday }) => isToday)
  // Adds up whole cents and divides once at the end, so that fractions of a yuan can't pile up
  // rounding errors.
  const sales = (list: typeof sold) => list.reduce((sum, { paidCent }) => sum + paidCent, 0) / 100
  const count = (code: number) => sold.filter(({ status }) => status === code).length
  return {
    merchantName,
    salesAmount: sales(sold),
    todaySalesAmount: sales(today),
    orderCount: sold.length,
    todayOrderCount: today.length,
    productCount: products(scope).where((one) => one.merchantId === merchantId && one.status === ON_SHELF)
      .length,
    pendingShipCount: count(EC_ORDER_STATUS_CODES.toShip),
    pendingUseCount: count(EC_ORDER_STATUS_CODES.toUse),
    finishedCount: count(EC_ORDER_STATUS_CODES.done),
    verifiedCount: count(EC_ORDER_STATUS_CODES.verified),
    refundCount: count(EC_ORDER_STATUS_CODES.refunding),
    refundedCount: count(EC_ORDER_STATUS_CODES.refunded),
  }
}

/**
 * Open, frozen and settled amounts are after commission and together make `settleAmountYuan`.
 * `balance` is the settled part less withdrawals, and falls below zero if money was withdrawn
 * before its refund.
 */
function summary(call: Call): SettlementSummary {
  const shop = shopFor(call)
  // This read can also write: balanceOf goes through settlementOf, which puts sales that became
  // due on new sheets at the shop's current rate.
  const { total, withdrawingCent, paidOutCent, freeCent } = balanceOf(call.scope, shop)
  const orderCent = total('orderCent')
  const feeCent = total('feeCent')
  return {
    settleRate: shop.settleRate,
    orderAmountYuan: orderCent / 100,
    feeAmountYuan: feeCent / 100,
    settleAmountYuan: (orderCent - feeCent) / 100,
    frozenAmountYuan: total('frozenCent') / 100,
    withdrawnAmountYuan: paidOutCent / 100,
    withdrawableAmountYuan: freeCent / 100,
    settledAmountYuan: total('settledCent') / 100,
    balance: freeCent / 100,
    pendingSettleAmount: total('openCent') / 100,
    totalSettledAmount: total('settledCent') / 100,
    withdrawingAmount: withdrawingCent / 100,
  }
}

/**
 * Shows a sheet with its sums as they are now, so a later refund lowers them. For one order of
 * 5800 cents with 464 commission and a refund request, `settleAmountYuan` and `frozenAmountYuan`
 * are both 53.36 and `amount` is 0. The status is 2 for a held sheet, 1 for a settled one and 0
 * before that.
 */
const sheetView = (scope: Scope, sheet: Sheet, sums: Sums): SettlementSheet => {
  const { settleNo, periodStart, periodEnd } = sheet
  const { orderCent, feeCent, frozenCent } = sums
  const dueCent = orderCent - feeCent
  return {
    settleNo,
    settlePeriod: periodEnd.slice(0, 7),
    periodStart,
    periodEnd,
    orderAmountYuan: orderCent / 100,
    feeAmountYuan: feeCent / 100,
    settleAmountYuan: dueCent / 100,
    frozenAmountYuan: frozenCent / 100,
    amount: (dueCent - frozenCent) / 100,
    status: sheet.isHeld ? 2 : Number(isSettled(scope, sheet)),
    settleTime: isSettled(scope, sheet) ? formatDateTime(settledAt(sheet)) : undefined,
    createTime: formatDateTime(sheet.time),
  }
}

function sheetPage(call: Call) {
  const { sheets } = settlementOf(call.scope, shopFor(call))
  // Builds the views before filtering, because `settlePeriod` exists only there. It is the month
  // of the last sale: '2027-03-09' gives '2027-03'.
  const rows = sheets.map(({ sheet, sums }) => sheetView(call.scope, sheet, sums))
  return paged(filtered(rows, call, { filterBy: ['settlePeriod'] }), call)
}

const withdrawalView = (scope: Scope, withdrawal: Withdrawal): WithdrawRecord => {
  const { withdrawNo, amountCent, accountName, accountNo, rejection, time } = withdrawal
  // Worked out from the clock at each call and not stored, so a withdrawal turns from 0 to 1
  // without any update. Just a paid one gets an arrival time.
  const status = withdrawalStatus(scope, withdrawal)
  return {
    withdrawNo,
    amountYuan: amountCent / 100,
    amount: amountCent / 100,
    accountName,
    accountNo,
    status,
    auditRemark: rejection,
    createTime: formatDateTime(time),
    arriveTime: status === 1 ? formatDateTime(arrivalOf(withdrawal)) : undefined,
  }
}

function withdrawalPage(call: Call) {
  // The filter needs the view here too, since the record has no `status` field.
  const rows = withdrawalsOf(call.scope, shopFor(call)).map((one) => withdrawalView(call.scope, one))
  return paged(filtered(rows, call, { filterBy: ['status'] }), call)
}

const account = withMessage('请输入收款账号', text(60))

function requestWithdrawal(call: Call): void {
  // Must come before reading the input, because the shop decides whether an account number is
  // required. The park's shop has `merchantId` null.
  const shop = shopFor(call)
  const { amount, ...payee } = call.read({
    amount: withMessage('提现金额应为大于 0 的金额，最多两位小数', yuan),
    accountName: optional(text(60)),
    // The park's own account doesn't have to be entered.
    accountNo: shop.merchantId ? account : optional(account),
    remark: optional(text(200)),
  })
  // Rounds to whole cents, since the product of a decimal yuan amount and 100 may be slightly off.
  // Whether the balance is enough is checked in withdraw().
  withdraw(call.scope, shop, { ...payee, amountCent: Math.round(amount * 100) })
}

export const settlementArea: Area = {
  'GET /api/v1/ec/merchant/me/stat': allow('MERCHANT', figures),
  ...allow(['MERCHANT', 'ec:merchant:manage'], {
    'GET /api/v1/ec/merchant/settlement/summary': summary,
    'GET /api/v1/ec/merchant/settlement/list': sheetPage,
    'GET /api/v1/ec/merchant/withdraw/list': withdrawalPage,
    'POST /api/v1/ec/merchant/withdraw': once(requestWithdrawal),
  }),
}
