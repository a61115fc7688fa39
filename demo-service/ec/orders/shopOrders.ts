/*
 * The commerce orders and their rules: priced from the SKUs, held for a quarter of an hour, paid from
 * the member account, through a third party, or both. A paid ticket is a real ticket order, which the
 * gate knows.
 */
import type { EcOrderCreateRequest, Traveller } from '../../../src/core/records/ec/orders'
import type { ProductType } from '../../../src/core/records/ec/products'
import type { Call } from '../../core/call'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import { accountOf, deductedCent, move, type Deduction } from '../../members/memberAccounts'
import { HELD_MS, orderBook, STATUS as TICKET_STATUS, type Order } from '../../orders/orderBook'
import { giveBack, refundableCent } from '../../refunds/refundBook'
import { ticketTypes } from '../../tickets/tickets'
import { createOrder, needsHolders, payOrder } from '../../orders/ticketSales'
import { checkTravellers } from '../../travellers/travellers'
import { heldCoupons, judge, ownCoupon } from '../coupons/coupons'
import { products, skus, skusOf, type Product, type Sku } from '../products/products'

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

interface ShopLine {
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
  status: number
  /** Where a rejected refund leads back to. */
  statusBefore?: number
  payMethod?: string
  createTime: number
  payTime?: number
  /** What the member account has given towards it. */
  deduction?: Deduction
  /** The ticket orders behind its tickets. */
  ticketOrders: string[]
  logisticsCompany?: string
  trackingNo?: string
  requestKey?: string
}

const table = records<ShopOrder>('orderNo', () => [], '订单不存在')

/** The shop's orders; those not paid in time are cancelled on the way. */
export function shopOrders(scope: Scope) {
  const orders = table(scope)
  for (const order of orders.all()) {
    if (order.status === SHOP_STATUS.open && scope.now() - order.createTime >= HELD_MS) cancel(scope, order)
  }
  return orders
}

const typeOf = (codes: string[]): ProductType =>
  codes.includes('TICKET')
    ? 'TICKET'
    : codes.some((code) => code === 'FOOD' || code === 'SOUVENIR')
      ? 'PHYSICAL'
      : 'VIRTUAL'

function lineOf(scope: Scope, item: EcOrderCreateRequest['cartItems'][number], detailId: number): ShopLine {
  const product = products(scope).get(item.productId)
  if (product.status !== 1) refuse(`「${product.productName}」已下架`)
  const { quantity } = item
  if (!Number.isInteger(quantity) || quantity < 1) refuse('购买数量不正确')
  const sku = chosenSku(scope, product, item.skuId)
  if (sku.status !== 1) refuse(`「${product.productName}」该规格已下架`)
  if (sku.stock < quantity && !product.ticketTypeId)
    refuse(`「${product.productName}」库存不足，仅剩 ${sku.stock} 件`)
  return {
    detailId,
    productId: product.productId,
    skuId: sku.skuId,
    merchantId: product.merchantId,
    categoryCode: product.categoryCode,
    productName: product.productName,
    skuName: sku.skuName,
    coverImage: product.coverImage,
    priceCent: sku.priceCent,
    quantity,
  }
}

function chosenSku(scope: Scope, product: Product, skuId: unknown): Sku {
  const list = skusOf(scope, product)
  return (
    (skuId ? list.find((sku) => String(sku.skuId) === String(skuId)) : list[0]) ?? refuse('商品规格不存在')
  )
}

/** Holds the tickets at once: a place that is sold out is refused before anybody pays. */
function holdTickets(
  call: Call,
  lines: ShopLine[],
  date: string | undefined,
  visitors: Traveller[],
): Order[] {
  const { scope, user } = call
  const bookDate = date || scope.day()
  const held: Order[] = []
  try {
    for (const line of lines) {
      const typeId = products(scope).get(line.productId).ticketTypeId
      if (!typeId) continue
      const type = ticketTypes(scope).get(typeId)
      if (!visitors.length && needsHolders(scope, type, bookDate)) {
        refuse(`「${type.name}」需要实名，请到「门票预约」选择日期并填写出行人`)
      }
      checkTravellers(visitors, scope.day())
      const certs = visitors.map(({ name, certType, certNo, phone }) => ({
        name,
        idNo: certNo.replace(/\s/g, ''),
        phone,
        certType,
      }))
      held.push(
        createOrder(
          scope,
          { ticketTypeId: typeId, qty: line.quantity, certs, channel: 'self', bookDate, source: 'shop' },
          user,
        ),
      )
    }
    return held
  } catch (error) {
    for (const order of held) order.status = TICKET_STATUS.cancelled
    throw error
  }
}

/** Makes an order, or answers again for a request that was made before. */
export function createShopOrder(call: Call): ShopOrder {
  const { scope, user, headers } = call
  const request = call.body<EcOrderCreateRequest>()
  const requestKey = headers.get('x-request-id') ?? undefined
  const before = requestKey && mineOf(call).find((order) => order.requestKey === requestKey)
  if (before) return before

  const lines = (request.cartItems ?? []).map((item, i) => lineOf(scope, item, i + 1))
  if (!lines.length) refuse('请先选择商品')
  const totalCent = lines.reduce((sum, line) => sum + line.priceCent * line.quantity, 0)
  const coupon = request.couponId ? ownCoupon(call, request.couponId) : undefined
  const discount = coupon && judge(scope, coupon, lines.map(forCoupon))
  if (discount?.reason) refuse(`优惠券不可用：${discount.reason}`)
  const tickets = holdTickets(call, lines, request.bookDate, request.visitors ?? [])

  for (const line of lines) changeStock(scope, line, -line.quantity)
  const couponCent = discount?.deductCent ?? 0
  const payCent = Math.max(0, totalCent - couponCent)
  // Reports and refunds at the counter count what was paid.
  const paidShare = totalCent ? payCent / totalCent : 1
  for (const ticket of tickets) ticket.amountCent = Math.round(ticket.amountCent * paidShare)
  const order = shopOrders(scope).add({
    orderNo: orderBook(scope).nextNumber('EC'),
    userId: user.userId,
    buyerName: user.realName,
    buyerPhone: user.phone,
    productType: typeOf(lines.map((line) => line.categoryCode)),
    lines,
    totalCent,
    payCent,
    couponId: coupon?.id,
    couponCode: coupon?.code,
    couponCent,
    status: SHOP_STATUS.open,
    // Held exactly as long as its tickets.
    createTime: tickets[0]?.createTime ?? scope.now(),
    ticketOrders: tickets.map(({ orderNo }) => orderNo),
    requestKey,
  })
  if (coupon) Object.assign(coupon, { orderNo: order.orderNo, deductCent: couponCent })
  return order
}

const forCoupon = (line: ShopLine) => ({
  merchantId: line.merchantId,
  categoryCode: line.categoryCode,
  productName: line.productName,
  amountCent: line.priceCent * line.quantity,
})

function changeStock(scope: Scope, line: ShopLine, change: number): void {
  const sku = skus(scope).find(line.skuId)
  if (sku?.productId === line.productId) sku.stock += change
  const product = products(scope).find(line.productId)
  if (product) product.salesCount -= change
}

export const mineOf = ({ scope, user }: Call): ShopOrder[] =>
  shopOrders(scope).where((order) => order.userId === user.userId)

/** The caller's own order; another visitor's counts as missing. */
export function ownOrder(call: Call, orderNo: unknown): ShopOrder {
  const order = shopOrders(call.scope).get(orderNo)
  return order.userId === call.user.userId ? order : refuse('订单不存在')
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
    if (ticketOrder?.status === TICKET_STATUS.open) ticketOrder.status = TICKET_STATUS.cancelled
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
  for (const ticket of tickets)
    giveBack(scope, ticket, { amountCent: ticket.amountCent, type: 'FULL', reason })
  release(scope, order)
  order.status = SHOP_STATUS.refunded
}

const shopOrderOf = (scope: Scope, ticketOrder: Order) =>
  shopOrders(scope).where((one) => one.ticketOrders.includes(ticketOrder.orderNo))[0]

/** A ticket that the window exchanged: the visitor's order and code page stand for the new one. */
export function followTicketExchange(scope: Scope, old: Order, fresh: Order): void {
  const order = shopOrderOf(scope, old)
  if (!order) return
  order.ticketOrders = order.ticketOrders.map((one) => (one === old.orderNo ? fresh.orderNo : one))
  // What the counter settled its own way goes back that way, not to the member account as well.
  if (fresh.payMethod !== old.payMethod) splitDeduction(order, old.amountCent)
}

/**
 * What the counter refunds of a ticket comes back to the member account that paid for it. Once all tickets
 * are refunded, the coupon does too.
 */
export function followTicketRefund(scope: Scope, ticketOrder: Order, amountCent: number): void {
  const order = shopOrderOf(scope, ticketOrder)
  const account = order && accountOf(scope, order.userId)
  const part = order && ticketOrder.payMethod !== 'cash' && splitDeduction(order, amountCent)
  if (account && part) move(scope, account, part, order.orderNo, -1)
  const refunded = (one: string) => orderBook(scope).find(one)?.status === TICKET_STATUS.refunded
  if (!order?.ticketOrders.every(refunded)) return
  release(scope, order)
  order.status = SHOP_STATUS.refunded
}

/** A ticket that went through the gate makes its shop order a verified one. */
export function stateOf(scope: Scope, order: ShopOrder): { status: number; verified: boolean } {
  const verified =
    order.status === SHOP_STATUS.verified ||
    (order.ticketOrders.length > 0 &&
      order.ticketOrders.every(
        (orderNo) => orderBook(scope).find(orderNo)?.status === TICKET_STATUS.verified,
      ))
  return {
    status: verified && order.status === SHOP_STATUS.toUse ? SHOP_STATUS.verified : order.status,
    verified,
  }
}
