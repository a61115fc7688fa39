/*
 * The commerce orders and their rules: held for a quarter of an hour, paid from the member account, through
 * a third party, or both. A paid ticket is a real ticket order, which the gate knows.
 */
import { moveDay } from '../../../src/core/lib/calendar'
import type { MemberPayPlan, ThirdPartyPayment } from '../../../src/core/records/ec/orders'
import { own } from '../../core/own'
import { refuse } from '../../core/refusal'
import { records, type Place, type Scope, type Table } from '../../core/world'
import {
  accountOf,
  deductedCent,
  move,
  type Deduction,
  type MemberAccount,
} from '../../memberAccounts/memberBook'
import { HELD_MS, lastDayOf, orderBook, STATUS as TICKET_STATUS } from '../../orders/orderBook'
import { payOrder } from '../../orders/ticketSales'
import { startPayment } from '../../payments/paymentBook'
import { closedFor } from '../../tenants/tenantBook'
import { heldCoupons } from '../coupons/couponBook'
import { merchants } from '../merchants/merchantBook'
import { isOffered, products, skus } from '../products/productBook'
import type { Parcel, Receiver } from './parcels'
import { SHOP_STATUS } from './shopCodes'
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
  /** What was paid for it: its share of the coupon is off. */
  paidCent: number
  /** The ticket order behind it: the gate lets its buyer in, and the counter may refund it by itself. */
  ticketOrder?: string
  // Each line comes to its own end: several sellers share an order.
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
  /** Once paid, to be used: `stateOf` says what follows from its tickets and parcels. */
  status: number
  payMethod?: string
  createTime: number
  payTime?: number
  /** What the member account has given towards it. */
  deduction?: Deduction
  /** Where its parcels go. */
  receiver?: Receiver
}

/** The ticket orders that some lines have made. */
export const ticketNumbersOf = (lines: ShopLine[]): string[] =>
  lines.flatMap(({ ticketOrder }) => ticketOrder ?? [])

export const shopOrders: (place: Place) => Table<ShopOrder> = records<ShopOrder>(
  'orderNo',
  (scope) => {
    const { orders, later } = shopSeeds(scope)
    for (const order of later) {
      scope.world.meanwhile(order.createTime, () => {
        const product = products(scope).find(order.lines[0]?.productId)
        const isSold = product && isOffered(scope, product) && !closedFor(scope, '/api/v1/ec/order', null)
        if (isSold) shopOrders(scope).add(order)
      })
    }
    return orders
  },
  '订单不存在',
)

export const myShopOrders = own(shopOrders)

/** A visitor's code page shows the shop's number: it stands for the ticket orders behind it, any other for itself. */
export function ticketOrdersOf(scope: Scope, orderNo: string): string[] {
  const order = shopOrders(scope).find(orderNo)
  return order ? ticketNumbersOf(order.lines) : [orderNo]
}

export function changeStock(scope: Scope, line: Pick<ShopLine, 'skuId' | 'productId'>, change: number): void {
  const sku = skus(scope).find(line.skuId)
  if (sku?.productId === line.productId) sku.stock += change
}

/** Gives stock, coupon and member money back, as far as they aren't back yet. */
export function release(scope: Scope, order: ShopOrder): void {
  for (const line of order.lines) if (!line.refundTime) changeStock(scope, line, line.quantity)
  const coupon = heldCoupons(scope).find(order.couponId)
  if (coupon) Object.assign(coupon, { orderNo: undefined, deductCent: undefined })
  returnDeduction(scope, order)
}

export function cancel(scope: Scope, order: ShopOrder): void {
  if (order.status !== SHOP_STATUS.open) refuse('订单当前状态不能取消')
  order.status = SHOP_STATUS.cancelled
  for (const orderNo of ticketNumbersOf(order.lines)) {
    const ticketOrder = orderBook(scope).find(orderNo)
    if (ticketOrder?.status === TICKET_STATUS.open) orderBook(scope).cancel(ticketOrder)
  }
  release(scope, order)
}

/** An order that isn't paid in time, or while its tickets are good, gives back what it holds. */
export function holdUntilPaid(scope: Scope, order: ShopOrder): void {
  const nights = ticketNumbersOf(order.lines).map((orderNo) =>
    new Date(`${moveDay(lastDayOf(orderBook(scope).find(orderNo)!), 1)}T00:00`).getTime(),
  )
  scope.world.at(Math.min(order.createTime + HELD_MS, ...nights), () => {
    if (order.status === SHOP_STATUS.open) cancel(scope, order)
  })
}

export function returnDeduction(scope: Scope, order: ShopOrder): void {
  const account = accountOf(scope, order.userId)
  if (!order.deduction || !account) return
  move(scope, account, order.deduction, order.orderNo, -1)
  order.deduction = undefined
}

/** What is still to be paid. */
export const restCent = (order: ShopOrder): number =>
  order.payCent - (order.deduction ? deductedCent(order.deduction) : 0)

const COUNTER_METHODS: Record<string, string> = { ALIPAY: 'alipay', MEMBER_BALANCE: 'card' }

/** The order is paid in full: its tickets become valid, its parcels wait to be shipped. */
export function settle(scope: Scope, order: ShopOrder, payMethod: string): void {
  if (order.status !== SHOP_STATUS.open) return
  let memberCent = order.payCent - restCent(order)
  for (const orderNo of ticketNumbersOf(order.lines)) {
    const ticket = payOrder(scope, orderNo, COUNTER_METHODS[payMethod] ?? 'wx')
    ticket.memberCent = Math.min(memberCent, ticket.amountCent)
    memberCent -= ticket.memberCent
  }
  Object.assign(order, { payMethod, payTime: scope.now(), status: SHOP_STATUS.toUse })
}

/** What the member account doesn't pay. */
export function payRest(scope: Scope, held: ShopOrder, payMethod: string): ThirdPartyPayment {
  const amountCent = restCent(held)
  return startPayment(scope, {
    payMethod,
    amountCent,
    onPaid() {
      scope.world.endDue() // Its time may be up by now.
      const order = shopOrders(scope).get(held.orderNo)
      const fits = order.status === SHOP_STATUS.open && restCent(order) === amountCent
      if (fits) settle(scope, order, order.deduction ? 'MEMBER_COMBO' : payMethod)
    },
  })
}

/** The shops that an order is from; the park's own goods have none. */
const sellersOf = (scope: Scope, { lines }: ShopOrder): string =>
  [...new Set(lines.map(({ merchantId }) => merchants(scope).find(merchantId)?.merchantName))]
    .filter(Boolean)
    .join('、')

/** Takes from the member account what a plan says. Gives where the rest is to be paid, if there is any. */
export function payFromAccount(
  scope: Scope,
  order: ShopOrder,
  account: MemberAccount,
  plan: MemberPayPlan,
): ThirdPartyPayment | undefined {
  move(scope, account, plan, order.orderNo, 1, sellersOf(scope, order))
  order.deduction = plan
  if (plan.thirdPartyCent) return payRest(scope, order, 'WECHAT')
  settle(scope, order, 'MEMBER_BALANCE')
}
