/*
 * Shop orders and their rules. An order is held for 15 minutes, and paid from the member account, through a third
 * party, or both. A paid ticket is also an ordinary ticket order, so the gate accepts it.
 */
import { moveDay } from '../../../src/core/lib/calendar'
import type { MemberPayPlan, ThirdPartyPayment } from '../../../src/core/records/ec/orders'
import { ownRecords } from '../../core/ownRecords'
import { refuse } from '../../core/refusal'
import { records, type ScopeOrCall, type Scope, type Table } from '../../core/world'
import {
  accountOf,
  deductedCent,
  bookPayment,
  type Deduction,
  type MemberAccount,
} from '../../memberAccounts/memberBook'
import { PAYMENT_DEADLINE_MS, lastDayOf, orderBook, STATUS as TICKET_STATUS } from '../../orders/orderBook'
import { payOrder } from '../../orders/ticketSales'
import { startPayment } from '../../payments/paymentBook'
import { whyClosed } from '../../tenants/tenantBook'
import { heldCoupons } from '../coupons/couponBook'
import { merchants } from '../merchants/merchantBook'
import { isOffered, products, skus } from '../products/productBook'
import type { Parcel, Receiver } from './parcels'
import { EC_ORDER_STATUS_CODES } from './shopCodes'
import { shopSeeds } from './shopOrderSeeds'

export * from './shopCodes'

export interface ShopLine {
  detailId: number
  productId: number
  skuId: number
  merchantId: number | null
  categoryCode: string
  productName: string
  skuName: string
  coverImage: string
  priceCent: number
  quantity: number
  /** The price less the line's share of the coupon. */
  paidCent: number
  /** Number of its ticket order, with which the gate admits. The ticket window can refund it separately. */
  ticketOrder?: string
  // Each line is shipped, used or refunded by itself, because an order can have several sellers.
  parcel?: Parcel
  useTime?: number
  refundTime?: number
}

export interface ShopOrder {
  orderNo: string
  userId: number
  buyerName: string
  buyerPhone: string
  lines: ShopLine[]
  payCent: number
  couponId?: number
  couponCode?: string
  /** "To use" from the payment on; `stateOf` derives the actual state from tickets and parcels. */
  status: number
  payMethod?: string
  createTime: number
  payTime?: number
  /** The part that was paid from the member account. */
  deduction?: Deduction
  receiver?: Receiver
}

/** Numbers of the ticket orders that belong to the lines. */
export const ticketNumbersOf = (lines: ShopLine[]): string[] =>
  lines.flatMap(({ ticketOrder }) => ticketOrder ?? [])

export const shopOrders: (scopeOrCall: ScopeOrCall) => Table<ShopOrder> = records<ShopOrder>(
  'orderNo',
  (scope) => {
    const { orders, futureOrders } = shopSeeds(scope)
    for (const order of futureOrders) {
      scope.world.simulateAt(order.createTime, () => {
        const product = products(scope).find(order.lines[0]?.productId)
        const isSold = product && isOffered(scope, product) && !whyClosed(scope, '/api/v1/ec/order', null)
        if (isSold) shopOrders(scope).add(order)
      })
    }
    return orders
  },
  '订单不存在',
)

export const myShopOrders = ownRecords(shopOrders)

/** A visitor's code page shows the shop order's number, which stands for its ticket orders. */
export function ticketOrdersOf(scope: Scope, orderNo: string): string[] {
  const order = shopOrders(scope).find(orderNo)
  return order ? ticketNumbersOf(order.lines) : [orderNo]
}

export function changeStock(scope: Scope, line: Pick<ShopLine, 'skuId' | 'productId'>, change: number): void {
  const sku = skus(scope).find(line.skuId)
  if (sku?.productId === line.productId) sku.stock += change
}

/** Returns stock, coupon and member money, unless they were refunded before. */
export function releaseReserved(scope: Scope, order: ShopOrder): void {
  for (const line of order.lines) if (!line.refundTime) changeStock(scope, line, line.quantity)
  const coupon = heldCoupons(scope).find(order.couponId)
  if (coupon) Object.assign(coupon, { orderNo: undefined, deductCent: undefined })
  returnDeduction(scope, order)
}

export function cancel(scope: Scope, order: ShopOrder): void {
  if (order.status !== EC_ORDER_STATUS_CODES.unpaid) refuse('订单当前状态不能取消')
  order.status = EC_ORDER_STATUS_CODES.cancelled
  for (const orderNo of ticketNumbersOf(order.lines)) {
    const ticketOrder = orderBook(scope).find(orderNo)
    if (ticketOrder?.status === TICKET_STATUS.open) orderBook(scope).cancel(ticketOrder)
  }
  releaseReserved(scope, order)
}

/** Cancels the order if it isn't paid in time, or before its tickets expire. */
export function cancelIfUnpaid(scope: Scope, order: ShopOrder): void {
  const ticketExpiries = ticketNumbersOf(order.lines).map((orderNo) =>
    new Date(`${moveDay(lastDayOf(orderBook(scope).find(orderNo)!), 1)}T00:00`).getTime(),
  )
  scope.world.runAt(Math.min(order.createTime + PAYMENT_DEADLINE_MS, ...ticketExpiries), () => {
    if (order.status === EC_ORDER_STATUS_CODES.unpaid) cancel(scope, order)
  })
}

export function returnDeduction(scope: Scope, order: ShopOrder): void {
  const account = accountOf(scope, order.userId)
  if (!order.deduction || !account) return
  bookPayment(scope, account, order.deduction, order.orderNo, -1)
  order.deduction = undefined
}

/** The amount that is still to be paid. */
export const unpaidCentOf = (order: ShopOrder): number =>
  order.payCent - (order.deduction ? deductedCent(order.deduction) : 0)

/** Ticket orders have their own codes for ways to pay; all others are "wx". */
const TICKET_PAY_METHODS: Record<string, string> = { ALIPAY: 'alipay', MEMBER_BALANCE: 'card' }

/** Called when the order is fully paid: its tickets become valid, its goods can be shipped. */
export function markPaid(scope: Scope, order: ShopOrder, payMethod: string): void {
  if (order.status !== EC_ORDER_STATUS_CODES.unpaid) return
  let memberCent = order.payCent - unpaidCentOf(order)
  for (const orderNo of ticketNumbersOf(order.lines)) {
    const ticket = payOrder(scope, orderNo, TICKET_PAY_METHODS[payMethod] ?? 'wx')
    ticket.memberCent = Math.min(memberCent, ticket.amountCent)
    memberCent -= ticket.memberCent
  }
  Object.assign(order, { payMethod, payTime: scope.now(), status: EC_ORDER_STATUS_CODES.toUse })
}

/** Starts the third-party payment of the amount that the member account doesn't cover. */
export function payRest(scope: Scope, unpaidOrder: ShopOrder, payMethod: string): ThirdPartyPayment {
  const amountCent = unpaidCentOf(unpaidOrder)
  return startPayment(scope, {
    payMethod,
    amountCent,
    onPaid() {
      scope.world.runDue() // Cancels the order first if its time is up.
      const order = shopOrders(scope).get(unpaidOrder.orderNo)
      const fits = order.status === EC_ORDER_STATUS_CODES.unpaid && unpaidCentOf(order) === amountCent
      if (fits) markPaid(scope, order, order.deduction ? 'MEMBER_COMBO' : payMethod)
    },
  })
}

/** Names of the shops in an order; the park's own goods have none. */
const sellersOf = (scope: Scope, { lines }: ShopOrder): string =>
  [...new Set(lines.map(({ merchantId }) => merchants(scope).find(merchantId)?.merchantName))]
    .filter(Boolean)
    .join('、')

/** Takes the planned amount from the member account. Returns the third-party payment of the rest, if any. */
export function payFromAccount(
  scope: Scope,
  order: ShopOrder,
  account: MemberAccount,
  plan: MemberPayPlan,
): ThirdPartyPayment | undefined {
  bookPayment(scope, account, plan, order.orderNo, 1, sellersOf(scope, order))
  order.deduction = plan
  if (plan.thirdPartyCent) return payRest(scope, order, 'WECHAT')
  markPaid(scope, order, 'MEMBER_BALANCE')
}
