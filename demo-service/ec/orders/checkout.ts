/* What a visitor orders: priced from the SKUs, less a coupon; the tickets in it are held at once. */
import { clockTime } from '../../../src/core/lib/dates'
import { SALE_SLOTS } from '../../../src/core/records/orders'
import type { Call } from '../../core/call'
import { day, group, id, many, optional, saying, whole } from '../../core/input'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { orderBook, type Order } from '../../orders/orderBook'
import { createOrder, needsHolders } from '../../orders/ticketSales'
import { ticketTypes, type TypeRecord } from '../../tickets/ticketTypes'
import { checkTravellers, traveller, type GivenTraveller } from '../../travellers/travellerBook'
import { judge, myCoupons, shareDeduction } from '../coupons/couponBook'
import { products, skusOf, type Product, type Sku } from '../products/productBook'
import { receiverOf } from './orderState'
import {
  changeStock,
  holdUntilPaid,
  SHOP_STATUS,
  shopOrders,
  type ShopLine,
  type ShopOrder,
} from './shopOrders'
import { paidCentOf } from './shopSales'

const cartItem = {
  productId: id,
  skuId: optional(id),
  quantity: saying('购买数量不正确', whole(1)),
}

type WishedLine = Omit<ShopLine, 'paidCent'>

type CartItem = Pick<ShopLine, 'productId' | 'quantity'> & { skuId?: number }

/** Lines of one SKU are one wish: each by itself, they could together take more than there is. */
function linesOf(scope: Scope, items: CartItem[]): WishedLine[] {
  const lines = new Map<string, WishedLine>()
  for (const item of items) {
    const line = lineOf(scope, item, lines.size + 1)
    const key = `${line.productId} ${line.skuId}` // A ticket's SKU bears the number of its product.
    const known = lines.get(key)
    if (known) known.quantity += line.quantity
    else lines.set(key, line)
  }
  for (const line of lines.values()) checkStock(scope, line)
  return [...lines.values()]
}

function checkStock(scope: Scope, { productId, skuId, quantity, productName }: WishedLine): void {
  const product = products(scope).get(productId)
  const { stock } = chosenSku(scope, product, skuId)
  if (stock < quantity && !product.ticketTypeId) refuse(`「${productName}」库存不足，仅剩 ${stock} 件`)
}

function lineOf(scope: Scope, item: CartItem, detailId: number): WishedLine {
  const product = products(scope).get(item.productId)
  if (product.status !== 1) refuse(`「${product.productName}」已下架`)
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

const ticketTypeOf = (scope: Scope, { productId }: WishedLine): number | undefined =>
  products(scope).get(productId).ticketTypeId

/** Whether it is today, and nobody comes any more with such a ticket. */
export const isOver = (scope: Scope, { stockMode }: TypeRecord, date: string): boolean =>
  date === scope.day() &&
  stockMode === 'SLOT' &&
  clockTime(new Date(scope.now())) >= SALE_SLOTS.at(-1)!.slice(-'18:00'.length)

/** Holds the tickets at once: a place that is sold out is refused before anybody pays. */
function holdTickets(
  call: Call,
  lines: WishedLine[],
  date: string | undefined,
  visitors: GivenTraveller[],
): Order[] {
  const { scope, user } = call
  const bookDate = date || scope.day()
  const held: Order[] = []
  try {
    for (const line of lines) {
      const typeId = ticketTypeOf(scope, line)
      if (!typeId) continue
      const type = ticketTypes(scope).get(typeId)
      if (isOver(scope, type, bookDate)) {
        refuse(`「${type.name}」今天已停止入园，其它日期请到「门票预约」`)
      }
      if (!visitors.length && needsHolders(scope, type, bookDate)) {
        refuse(`「${type.name}」需要实名，请到「门票预约」选择日期并填写出行人`)
      }
      checkTravellers(visitors, scope.day())
      const certs = visitors.map(({ name, certType, certNo, phone }) => ({
        name,
        idNo: certNo,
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
    for (const order of held) orderBook(scope).cancel(order)
    throw error
  }
}

const wish = {
  cartItems: saying('请先选择商品', many(group(cartItem), 50)),
  couponId: optional(id),
  bookDate: saying('游玩日期不正确', optional(day)),
  visitors: optional(many(group(traveller)), []),
}

export function createShopOrder(call: Call): ShopOrder {
  const { scope, user } = call
  const request = call.read(wish)
  const lines = linesOf(scope, request.cartItems)
  if (!lines.length) refuse('请先选择商品')
  const coupon = request.couponId ? myCoupons(call).get(request.couponId) : undefined
  const sums = lines.map(forCoupon)
  const discount = coupon && judge(scope, coupon, sums)
  if (discount?.reason) refuse(`优惠券不可用：${discount.reason}`)
  const tickets = holdTickets(call, lines, request.bookDate, request.visitors)

  for (const line of lines) changeStock(scope, line, -line.quantity)
  const couponCent = discount?.deductCent ?? 0
  const borne = shareDeduction(scope, coupon, couponCent, sums)
  const paidLines = lines.map((line, at): ShopLine => ({
    ...line,
    paidCent: sums[at]!.amountCent - borne[at]!,
  }))
  // Reports and refunds at the counter count what was paid.
  const ticketLines = paidLines.filter((line) => ticketTypeOf(scope, line))
  for (const [at, ticket] of tickets.entries()) {
    const { paidCent: amountCent, quantity } = ticketLines[at]!
    ticketLines[at]!.ticketOrder = ticket.orderNo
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
    status: SHOP_STATUS.open,
    // Held exactly as long as its tickets.
    createTime: tickets[0]?.createTime ?? scope.now(),
  })
  holdUntilPaid(scope, order)
  receiverOf(scope, order)
  if (coupon) Object.assign(coupon, { orderNo: order.orderNo, deductCent: couponCent })
  return order
}

const forCoupon = (line: WishedLine) => ({
  merchantId: line.merchantId,
  categoryCode: line.categoryCode,
  productName: line.productName,
  amountCent: line.priceCent * line.quantity,
})
