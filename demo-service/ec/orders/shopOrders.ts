/*
 * The commerce orders and their rules: held for a quarter of an hour, paid from the member account, through
 * a third party, or both. A paid ticket is a real ticket order, which the gate knows.
 */
import type { ProductType } from '../../../src/core/records/ec/products'
import { own } from '../../core/own'
import { refuse } from '../../core/refusal'
import { records, scopeOf, type Place, type Scope } from '../../core/world'
import { accountOf, deductedCent, move, type Deduction } from '../../memberAccounts/memberBook'
import { HELD_MS, orderBook, STATUS as TICKET_STATUS, type Order } from '../../orders/orderBook'
import type { OrderListener } from '../../orders/orderNews'
import { payOrder } from '../../orders/ticketSales'
import { giveBack, refundableCent } from '../../refunds/refundBook'
import { heldCoupons } from '../coupons/couponBook'
import { products, skus } from '../products/productBook'
import type { Parcel, Receiver } from './parcels'
import { shopSeeds } from './shopOrderSeeds'

export const SHOP_STATUS = {
  open: 0,
  toUse: 1,
  toShip: 2,
  shipped: 3,
  done: 4,
  verified: 5,
  refunding: 6,
  refunded: 7,
  cancelled: 8,
} as const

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
  /** Once it was sent; each merchant sends its own. */
  parcel?: Parcel
}

export interface ShopOrder {
  orderNo: string
  userId: number
  buyerName: string
  buyerPhone: string
  productType: ProductType
  lines: ShopLine[]
  totalCent: number
  payCent: number
  couponId?: number
  couponCode?: string
  couponCent: number
  /** What has happened to it. `stateOf` says what follows from its tickets and parcels. */
  status: number
  /** Where a rejected refund leads back to. */
  statusBefore?: number
  /** When the money of an approved refund is back. */
  refundDue?: number
  payMethod?: string
  createTime: number
  payTime?: number
  /** What the member account has given towards it. */
  deduction?: Deduction
  /** The ticket orders behind its tickets. */
  ticketOrders: string[]
  /** Where its parcels go. */
  receiver?: Receiver
  /** When its buyer used it. */
  verifyTime?: number
}

const SENT = ['FOOD', 'SOUVENIR']

export const isTicket = ({ categoryCode }: Pick<ShopLine, 'categoryCode'>): boolean =>
  categoryCode === 'TICKET'

/** Everything else is used in the park. */
export const isSent = ({ categoryCode }: Pick<ShopLine, 'categoryCode'>): boolean =>
  SENT.includes(categoryCode)

export const productTypeOf = (lines: Array<Pick<ShopLine, 'categoryCode'>>): ProductType =>
  lines.some(isTicket) ? 'TICKET' : lines.some(isSent) ? 'PHYSICAL' : 'VIRTUAL'

const table = records<ShopOrder>('orderNo', (scope) => shopSeeds(scope).orders, '订单不存在')

/** The shop's orders; those not paid in time are cancelled on the way, approved refunds come to their end. */
export function shopOrders(place: Place) {
  const scope = scopeOf(place)
  const orders = table(scope)
  for (const order of orders.all()) {
    if (order.status === SHOP_STATUS.open && scope.now() - order.createTime >= HELD_MS) cancel(scope, order)
    if (order.status === SHOP_STATUS.refunding && order.refundDue && order.refundDue <= scope.now()) {
      refundShopOrder(scope, order, '退订审核通过')
    }
  }
  return orders
}

export const myShopOrders = own(shopOrders)

export function changeStock(scope: Scope, line: Pick<ShopLine, 'skuId' | 'productId'>, change: number): void {
  const sku = skus(scope).find(line.skuId)
  if (sku?.productId === line.productId) sku.stock += change
  const product = products(scope).find(line.productId)
  if (product) product.salesCount -= change
}

/** Gives stock, coupon and member money back. */
function release(scope: Scope, order: ShopOrder): void {
  for (const line of order.lines) changeStock(scope, line, line.quantity)
  const coupon = heldCoupons(scope).find(order.couponId)
  if (coupon) Object.assign(coupon, { orderNo: undefined, deductCent: undefined })
  returnDeduction(scope, order)
}

export function cancel(scope: Scope, order: ShopOrder): void {
  if (order.status !== SHOP_STATUS.open) refuse('订单当前状态不能取消')
  order.status = SHOP_STATUS.cancelled
  for (const orderNo of order.ticketOrders) {
    const ticketOrder = orderBook(scope).find(orderNo)
    if (ticketOrder?.status === TICKET_STATUS.open) orderBook(scope).cancel(ticketOrder)
  }
  release(scope, order)
}

export function returnDeduction(scope: Scope, order: ShopOrder): void {
  const account = accountOf(scope, order.userId)
  if (!order.deduction || !account) return
  move(scope, account, order.deduction, order.orderNo, -1)
  order.deduction = undefined
}

/** Takes a sum out of what the member account gave: points first, gift money last. */
function splitDeduction(order: ShopOrder, amountCent: number): Deduction | undefined {
  const { deduction } = order
  if (!deduction) return undefined
  const pointUsed = Math.min(deduction.pointUsed, amountCent)
  const principalCent = Math.min(deduction.principalCent, amountCent - pointUsed)
  const giftCent = Math.min(deduction.giftCent, amountCent - pointUsed - principalCent)
  order.deduction = {
    pointUsed: deduction.pointUsed - pointUsed,
    principalCent: deduction.principalCent - principalCent,
    giftCent: deduction.giftCent - giftCent,
  }
  return { pointUsed, principalCent, giftCent }
}

/** What is still to be paid. */
export const restCent = (order: ShopOrder): number =>
  order.payCent - (order.deduction ? deductedCent(order.deduction) : 0)

const COUNTER_METHODS: Record<string, string> = { ALIPAY: 'alipay', MEMBER_BALANCE: 'card' }

/** The order is paid in full: its tickets become valid, its parcels wait to be shipped. */
export function settle(scope: Scope, order: ShopOrder, payMethod: string): void {
  if (order.status !== SHOP_STATUS.open) return
  for (const orderNo of order.ticketOrders) payOrder(scope, orderNo, COUNTER_METHODS[payMethod] ?? 'wx')
  Object.assign(order, {
    payMethod,
    payTime: scope.now(),
    status: order.productType === 'PHYSICAL' ? SHOP_STATUS.toShip : SHOP_STATUS.toUse,
  })
}

/** Money, stock, coupon and tickets go back; a used ticket stops it. */
export function refundShopOrder(scope: Scope, order: ShopOrder, reason: string): void {
  const tickets = order.ticketOrders.map((orderNo) => orderBook(scope).find(orderNo)!)
  if (tickets.some((ticket) => refundableCent(scope, ticket) < ticket.amountCent)) {
    refuse('部分门票已使用或已退，其余的请到售票窗口退')
  }
  if (tickets.some((ticket) => ticket.bookDate < scope.day())) refuse('游玩日期已过，不能退票')
  // The window exchanged it and settled in cash.
  if (tickets.some((ticket) => ticket.payMethod === 'cash')) refuse('该票已在窗口换票，请到售票窗口退')
  order.status = SHOP_STATUS.refunded
  for (const ticket of tickets)
    giveBack(scope, ticket, { amountCent: ticket.amountCent, type: 'FULL', reason })
  release(scope, order)
}

const shopOrderOf = (scope: Scope, ticketOrder: Order) =>
  shopOrders(scope).where((one) => one.ticketOrders.includes(ticketOrder.orderNo))[0]

/** What becomes of a ticket at the counter becomes of it in the shop too. */
export const shopOrderListener: OrderListener = {
  /** The visitor's order and code page stand for the new ticket. */
  exchanged(scope, old, fresh) {
    const order = shopOrderOf(scope, old)
    if (!order) return
    order.ticketOrders = order.ticketOrders.map((one) => (one === old.orderNo ? fresh.orderNo : one))
    // What the counter settled its own way goes back that way, not to the member account as well.
    if (fresh.payMethod !== old.payMethod) splitDeduction(order, old.amountCent)
  },

  /** The member account that paid for a ticket gets its money back; once all tickets are refunded, the coupon too. */
  refunded(scope, ticket, amountCent) {
    const order = shopOrderOf(scope, ticket)
    if (!order || order.status === SHOP_STATUS.refunded) return // Or the shop itself gives everything back.
    const account = accountOf(scope, order.userId)
    const part = ticket.payMethod !== 'cash' && splitDeduction(order, amountCent)
    if (account && part) move(scope, account, part, order.orderNo, -1)
    const isRefunded = (one: string) => orderBook(scope).find(one)?.status === TICKET_STATUS.refunded
    // What was bought beside the tickets stays bought.
    if (!order.ticketOrders.every(isRefunded) || !order.lines.every(isTicket)) return
    release(scope, order)
    order.status = SHOP_STATUS.refunded
  },
}
