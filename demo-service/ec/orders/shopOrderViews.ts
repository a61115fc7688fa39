import { formatDateTime } from '../../../src/core/lib/dates'
import { formatMoney } from '../../../src/core/lib/money'
import { fromTable } from '../../../src/core/records/common'
import { EC_ORDER_STATUS, type EcOrder, type MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Scope } from '../../core/world'
import { lastDayOf, orderBook } from '../../orders/orderBook'
import { labelsOf } from './parcels'
import { parcelsOf, receiverOf, stateOf } from './orderState'
import { productTypeOf, SHOP_STATUS, ticketNumbersOf, type ShopLine, type ShopOrder } from './shopOrders'
import { paidCentOf } from './shopSales'
import { refundNewsOf } from './shopRefunds'

const yuan = (cents: number) => cents / 100

const sumOf = (lines: ShopLine[], valueOf: (line: ShopLine) => number) =>
  lines.reduce((sum, line) => sum + valueOf(line), 0)

/** The names of its goods in a line. */
const titleOf = ([first, ...others]: ShopLine[]) =>
  first!.productName + (others.length ? ` 等 ${others.length + 1} 件` : '')

/** What was chosen of a product; a ticket says when it opens the gate. */
function variantOf(scope: Scope, line: ShopLine): string {
  const ticket = orderBook(scope).find(line.ticketOrder ?? '')
  if (!ticket) return line.skuName
  const [from, to] = [ticket.bookDate, lastDayOf(ticket)]
  const days = to > from ? `${from} 至 ${to}` : `${from} ${ticket.slot.slice(2)}`.trim()
  return `${days} 入园`
}

/** What has gone back of a line; the window refunds tickets one by one. */
function returnedOf(scope: Scope, { ticketOrder, refundTime, paidCent }: ShopLine): string {
  const ticket = orderBook(scope).find(ticketOrder ?? '')
  const count = ticket?.tickets.filter(({ refunded }) => refunded).length
  if (count) return `（已退 ${count} 张，${formatMoney(ticket!.refundedCent)}）`
  return refundTime ? `（已退款 ${formatMoney(paidCent)}）` : ''
}

function shippingOf(lines: ShopLine[]) {
  const { companyName, trackingNo } = labelsOf(parcelsOf(lines))
  return { logisticsCompany: companyName || undefined, trackingNo: trackingNo || undefined }
}

/** An order, or the part of it that a merchant has sold. */
export function shopOrderView(scope: Scope, order: ShopOrder, part?: ShopLine[]): EcOrder {
  const lines = part ?? order.lines
  const { status, verified } = stateOf(scope, order, part)
  // Where its buyer lives is a merchant's business only while something paid waits to be sent there.
  const isToSend = !part || status === SHOP_STATUS.toShip
  const receiver = isToSend ? (parcelsOf(lines)[0]?.receiver ?? receiverOf(scope, order)) : undefined
  const paidCent = paidCentOf(lines)
  const totalCent = sumOf(lines, ({ priceCent, quantity }) => priceCent * quantity)
  return {
    orderNo: order.orderNo,
    status,
    payStatus: status === SHOP_STATUS.refunded ? 2 : order.payTime ? 1 : 0,
    verifyStatus: verified ? 1 : 0,
    productType: productTypeOf(lines),
    // It opens the gate: no business of whoever has sold something beside the tickets.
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

export const shopRow = (scope: Scope, order: ShopOrder): MyOrderRow => {
  const productType = productTypeOf(order.lines)
  const { status } = stateOf(scope, order)
  // Done without a parcel: nobody came with the tickets.
  const hasLapsed = status === SHOP_STATUS.done && !parcelsOf(order.lines).length
  return {
    bizType: productType === 'TICKET' ? 'TICKET' : 'SHOP',
    bizTypeName: productType === 'TICKET' ? '门票' : '商城',
    orderNo: order.orderNo,
    status,
    statusText: hasLapsed ? '已过期' : fromTable(EC_ORDER_STATUS, status),
    productType,
    title: titleOf(order.lines),
    subtitle: order.lines
      .map((line) => `${variantOf(scope, line)} × ${line.quantity}${returnedOf(scope, line)}`)
      .join('，'),
    coverImage: order.lines[0]!.coverImage,
    createTime: formatDateTime(order.createTime),
    amountYuan: yuan(order.payCent),
    detailUrl: `/ec/h5/order/${order.orderNo}`,
    message: refundNewsOf(scope, order),
    ...shippingOf(order.lines),
  }
}
