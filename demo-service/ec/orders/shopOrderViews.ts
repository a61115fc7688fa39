/*
 * Turns stored shop orders into what the pages show: a detailed view, for the whole order or one
 * merchant's lines, and a short row for the list of all orders. Both take the state from `stateOf`
 * rather than the stored status, and share the helpers for titles, variants, refunds and parcels.
 * Amounts are kept in cents and become yuan only here. Nothing in an order is changed.
 */
import { formatDateTime } from '../../../src/core/lib/dates'
import { formatMoney } from '../../../src/core/lib/money'
import { fromTable } from '../../../src/core/records/common'
import { EC_ORDER_STATUS, type EcOrder, type MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Scope } from '../../core/world'
import { lastDayOf, orderBook } from '../../orders/orderBook'
import { labelsOf } from './parcels'
import { parcelsOf, receiverOf, stateOf } from './orderState'
import {
  productTypeOf,
  EC_ORDER_STATUS_CODES,
  ticketNumbersOf,
  type ShopLine,
  type ShopOrder,
} from './shopOrders'
import { paidCentOf } from './shopSales'
import { refundMessageOf } from './shopRefunds'

/**
 * 8800 cents become 88. Sums are made in cents first, so fractions of a yuan don't add up to
 * rounding errors.
 */
const yuan = (cents: number) => cents / 100

const sumOf = (lines: ShopLine[], valueOf: (line: ShopLine) => number) =>
  lines.reduce((sum, line) => sum + valueOf(line), 0)

/** "黄鱼鲞礼盒 等 2 件" */
const titleOf = ([first, ...others]: ShopLine[]) =>
  first!.productName + (others.length ? ` 等 ${others.length + 1} 件` : '')

/** The chosen variant; for a ticket, when it can be used. */
function variantOf(scope: Scope, line: ShopLine): string {
  // A line without a ticket order that can be found shows its stored variant name.
  const ticket = orderBook(scope).find(line.ticketOrder ?? '')
  if (!ticket) return line.skuName
  const from = ticket.bookDate
  const to = lastDayOf(ticket)
  // ISO dates compare correctly as text. A ticket for several days shows the range; one for a
  // single day shows its slot without the first two characters, and `trim` removes the space if
  // nothing is left.
  const days = to > from ? `${from} 至 ${to}` : `${from} ${ticket.slot.slice(2)}`.trim()
  return `${days} 入园`
}

/** "（已退款 ¥88.00）"; tickets can be refunded one by one. */
function returnedOf(scope: Scope, { ticketOrder, refundTime, paidCent }: ShopLine): string {
  const ticket = orderBook(scope).find(ticketOrder ?? '')
  // Undefined for goods and 0 for a ticket order without refunds; both go on to the line's own
  // refund time.
  const count = ticket?.tickets.filter(({ refunded }) => refunded).length
  if (count) return `（已退 ${count} 张，${formatMoney(ticket!.refundedCent)}）`
  return refundTime ? `（已退款 ${formatMoney(paidCent)}）` : ''
}

function shippingOf(lines: ShopLine[]) {
  const { companyName, trackingNo } = labelsOf(parcelsOf(lines))
  // Empty labels become undefined, so that the fields count as absent.
  return { logisticsCompany: companyName || undefined, trackingNo: trackingNo || undefined }
}

/** The whole order, or with `part` the lines of one merchant. */
export function shopOrderView(scope: Scope, order: ShopOrder, part?: ShopLine[]): EcOrder {
  const lines = part ?? order.lines
  // With `part`, the state is that of the merchant's lines, so it can differ from what the buyer
  // sees for the same order.
  const { status, verified } = stateOf(scope, order, part)
  // A merchant sees the buyer's address only while paid goods wait to be shipped.
  const isToSend = !part || status === EC_ORDER_STATUS_CODES.toShip
  // The address on the first parcel comes before the saved one, because the sender can have
  // entered a different one when shipping.
  const receiver = isToSend ? (parcelsOf(lines)[0]?.receiver ?? receiverOf(scope, order)) : undefined
  const paidCent = paidCentOf(lines)
  // Whether it was ever paid; the view replaces this with 2 once the state is refunded.
  const paidStatus = order.payTime ? 1 : 0
  // The value before the coupon. The view shows the difference from the paid amount as the
  // deduction: 10000 less 8800 cents gives 12 yuan.
  const totalCent = sumOf(lines, ({ priceCent, quantity }) => priceCent * quantity)
  return {
    orderNo: order.orderNo,
    status,
    payStatus: status === EC_ORDER_STATUS_CODES.refunded ? 2 : paidStatus,
    verifyStatus: verified ? 1 : 0,
    productType: productTypeOf(lines),
    // Merchants don't see the ticket number, because it opens the gate.
    ticketOrderNo: order.payTime && !part ? ticketNumbersOf(lines).join('、') : undefined,
    details: lines.map((line) => ({
      detailId: line.detailId,
      productType: productTypeOf([line]),
      verified: !!line.useTime,
      coverImage: line.coverImage,
      productName: line.productName,
      skuName: variantOf(scope, line) + returnedOf(scope, line),
      price: yuan(line.priceCent),
      quantity: line.quantity,
      amount: yuan(line.priceCent * line.quantity),
    })),
    totalAmount: yuan(totalCent),
    payAmount: yuan(paidCent),
    couponDeductAmount: yuan(totalCent - paidCent),
    couponCode: order.couponCode,
    payMethod: order.payMethod,
    createTime: formatDateTime(order.createTime),
    channel: '游客电商平台',
    buyerName: order.buyerName,
    productName: titleOf(lines),
    quantity: sumOf(lines, ({ quantity }) => quantity),
    amount: yuan(paidCent),
    receiverName: receiver?.name,
    receiverPhone: receiver?.phone,
    receiverAddress: receiver?.address,
    ...shippingOf(lines),
  }
}

/**
 * Describes the whole order, so it is meant for the buyer and not for a single merchant.
 */
export const shopRow = (scope: Scope, order: ShopOrder): MyOrderRow => {
  // One ticket among the lines is enough to list the whole order as a ticket order.
  const productType = productTypeOf(order.lines)
  const { status } = stateOf(scope, order)
  // An order that is done, but had no parcel, had tickets that were not used in time.
  const isExpired = status === EC_ORDER_STATUS_CODES.done && !parcelsOf(order.lines).length
  // `status` keeps its code even when the text says that the order has expired. The amount is what
  // the order cost, and refunds appear in the subtitle and the message instead.
  return {
    bizType: productType === 'TICKET' ? 'TICKET' : 'SHOP',
    bizTypeName: productType === 'TICKET' ? '门票' : '商城',
    orderNo: order.orderNo,
    status,
    statusText: isExpired ? '已过期' : fromTable(EC_ORDER_STATUS, status),
    productType,
    title: titleOf(order.lines),
    subtitle: order.lines
      .map((line) => `${variantOf(scope, line)} × ${line.quantity}${returnedOf(scope, line)}`)
      .join('，'),
    coverImage: order.lines[0]!.coverImage,
    createTime: formatDateTime(order.createTime),
    amountYuan: yuan(order.payCent),
    detailUrl: `/ec/h5/order/${order.orderNo}`,
    message: refundMessageOf(scope, order),
    ...shippingOf(order.lines),
  }
}
