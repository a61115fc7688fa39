/* Creates a visitor's order: priced by SKU, less a coupon. Its tickets are reserved at once. */
import { clockTime } from '../../../src/core/lib/dates'
import { SALE_SLOTS } from '../../../src/core/records/orders'
import type { Call } from '../../core/call'
import { day, objectOf, id, arrayOf, optional, withMessage, integer } from '../../core/input'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { orderBook, type Order } from '../../orders/orderBook'
import { createOrder, needsHolders } from '../../orders/ticketSales'
import { ticketTypes, type TypeRecord } from '../../tickets/ticketTypes'
import { checkTravellers, traveller, type TravellerFields } from '../../travellers/travellerBook'
import { evaluateCoupon, myCoupons, shareDeduction } from '../coupons/couponBook'
import { ON_SHELF, products, skusOf, type Product, type Sku } from '../products/productBook'
import { receiverOf } from './orderState'
import {
  changeStock,
  cancelIfUnpaid,
  EC_ORDER_STATUS_CODES,
  shopOrders,
  type ShopLine,
  type ShopOrder,
} from './shopOrders'
import { paidCentOf } from './shopSales'

const cartItem = {
  productId: id,
  skuId: optional(id),
  quantity: withMessage('购买数量不正确', integer(1)),
}

type DraftLine = Omit<ShopLine, 'paidCent'>

type CartItem = Pick<ShopLine, 'productId' | 'quantity'> & { skuId?: number }

/** Adds up the lines of one SKU: checked one by one, they could order more than is in stock. */
function linesOf(scope: Scope, items: CartItem[]): DraftLine[] {
  const lines = new Map<string, DraftLine>()
  for (const item of items) {
    const line = lineOf(scope, item, lines.size + 1)
    // A ticket's SKU has its product's id, which can also be the id of another product's SKU.
    const key = `${line.productId} ${line.skuId}`
    const existing = lines.get(key)
    if (existing) existing.quantity += line.quantity
    else lines.set(key, line)
  }
  for (const line of lines.values()) checkStock(scope, line)
  return [...lines.values()]
}

function checkStock(scope: Scope, { productId, skuId, quantity, productName }: DraftLine): void {
  const product = products(scope).get(productId)
  const { stock } = chosenSku(scope, product, skuId)
  if (stock < quantity && !product.ticketTypeId) refuse(`「${productName}」库存不足，仅剩 ${stock} 件`)
}

function lineOf(scope: Scope, item: CartItem, detailId: number): DraftLine {
  const product = products(scope).get(item.productId)
  if (product.status !== ON_SHELF) refuse(`「${product.productName}」已下架`)
  const { quantity } = item
  const sku = chosenSku(scope, product, item.skuId)
  if (sku.status !== 1) refuse(`「${product.productName}」该规格已下架`)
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

function chosenSku(scope: Scope, product: Product, skuId?: number): Sku {
  const list = skusOf(scope, product)
  return (
    (skuId ? list.find((sku) => String(sku.skuId) === String(skuId)) : list[0]) ?? refuse('商品规格不存在')
  )
}

const ticketTypeIdOf = (scope: Scope, { productId }: DraftLine): number | undefined =>
  products(scope).get(productId).ticketTypeId

/** Whether `date` is today and its last time slot is over. Types without time slots can be used all day. */
export const isEntryOver = (scope: Scope, { stockMode }: TypeRecord, date: string): boolean =>
  date === scope.day() &&
  stockMode === 'SLOT' &&
  clockTime(new Date(scope.now())) >= SALE_SLOTS.at(-1)!.slice(-'18:00'.length)

interface TicketRequest {
  ticketTypeId: number
  qty: number
  bookDate: string
  visitors: TravellerFields[]
}

/** Creates the ticket order for one line of the cart. */
function reserveTickets({ scope, user }: Call, { visitors, ...tickets }: TicketRequest): Order {
  const type = ticketTypes(scope).get(tickets.ticketTypeId)
  if (isEntryOver(scope, type, tickets.bookDate)) {
    refuse(`「${type.name}」今天已停止入园，其它日期请到「门票预约」`)
  }
  if (!visitors.length && needsHolders(scope, type, tickets.bookDate)) {
    refuse(`「${type.name}」需要实名，请到「门票预约」选择日期并填写出行人`)
  }
  checkTravellers(visitors, scope.day())
  const certs = visitors.map(({ name, certType, certNo, phone }) => ({ name, idNo: certNo, phone, certType }))
  return createOrder(scope, { ...tickets, certs, channel: 'self', source: 'shop' }, user)
}

/**
 * Reserves the tickets before the payment, so that visitors don't pay for a slot that is sold out. If one line can't
 * be reserved, the tickets of the others are released.
 */
function reserveAllTickets(
  call: Call,
  lines: DraftLine[],
  date: string | undefined,
  visitors: TravellerFields[],
): Order[] {
  const { scope } = call
  const bookDate = date || scope.day()
  const reserved: Order[] = []
  try {
    for (const line of lines) {
      const ticketTypeId = ticketTypeIdOf(scope, line)
      if (ticketTypeId) {
        reserved.push(reserveTickets(call, { ticketTypeId, qty: line.quantity, bookDate, visitors }))
      }
    }
    return reserved
  } catch (error) {
    for (const order of reserved) orderBook(scope).cancel(order)
    throw error
  }
}

const orderFields = {
  cartItems: withMessage('请先选择商品', arrayOf(objectOf(cartItem), 50)),
  couponId: optional(id),
  bookDate: withMessage('游玩日期不正确', optional(day)),
  visitors: optional(arrayOf(objectOf(traveller)), []),
}

export function createShopOrder(call: Call): ShopOrder {
  const { scope, user } = call
  const request = call.read(orderFields)
  const lines = linesOf(scope, request.cartItems)
  if (!lines.length) refuse('请先选择商品')
  const coupon = request.couponId ? myCoupons(call).get(request.couponId) : undefined
  const couponLines = lines.map(forCoupon)
  const discount = coupon && evaluateCoupon(scope, coupon, couponLines)
  if (discount?.reason) refuse(`优惠券不可用：${discount.reason}`)
  const tickets = reserveAllTickets(call, lines, request.bookDate, request.visitors)

  for (const line of lines) changeStock(scope, line, -line.quantity)
  const couponCent = discount?.deductCent ?? 0
  const couponShares = shareDeduction(scope, coupon, couponCent, couponLines)
  const paidLines = lines.map((line, index): ShopLine => ({
    ...line,
    paidCent: couponLines[index]!.amountCent - couponShares[index]!,
  }))
  // Reports and refunds at the ticket window use the price that was paid.
  const ticketLines = paidLines.filter((line) => ticketTypeIdOf(scope, line))
  for (const [index, ticket] of tickets.entries()) {
    const { paidCent: amountCent, quantity } = ticketLines[index]!
    ticketLines[index]!.ticketOrder = ticket.orderNo
    Object.assign(ticket, { amountCent, priceCent: Math.floor(amountCent / quantity) })
  }
  const order = shopOrders(scope).add({
    orderNo: orderBook(scope).nextNumber('EC'),
    userId: user.userId,
    buyerName: user.realName,
    buyerPhone: user.phone,
    lines: paidLines,
    payCent: paidCentOf(paidLines),
    couponId: coupon?.id,
    couponCode: coupon?.code,
    status: EC_ORDER_STATUS_CODES.unpaid,
    // The time of its tickets, so that both are reserved equally long.
    createTime: tickets[0]?.createTime ?? scope.now(),
  })
  cancelIfUnpaid(scope, order)
  receiverOf(scope, order)
  if (coupon) Object.assign(coupon, { orderNo: order.orderNo, deductCent: couponCent })
  return order
}

const forCoupon = (line: DraftLine) => ({
  merchantId: line.merchantId,
  categoryCode: line.categoryCode,
  productName: line.productName,
  amountCent: line.priceCent * line.quantity,
})
