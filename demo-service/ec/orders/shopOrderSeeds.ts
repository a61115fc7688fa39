/* Orders of the last month, with their parcels, uses and refund requests. */
import { createDice, type Dice } from '../../core/dice'
import { makeVisitor } from '../../core/visitors'
import { perScope, type Scope } from '../../core/world'
import { orderBook, STATUS, type Order } from '../../orders/orderBook'
import { products, skusOf, type Product } from '../products/productBook'
import { COURIERS } from './parcels'
import { needsShipping, REFUND_STATUS, EC_ORDER_STATUS_CODES } from './shopCodes'
import type { ShopLine, ShopOrder } from './shopOrders'
import type { ShopRefund } from './shopRefunds'

/**
 * The loop over the days includes today, so it covers 31 dates.
 */
const DAYS = 30
const DAYS_TO_USE = 6
const TICKET_ORDERS_A_DAY = 4
const HOUR_MS = 3600_000
const ADDRESSES = [
  '浙江省杭州市西湖区文三路 118 号 2 幢 601 室',
  '上海市徐汇区龙华中路 600 弄 9 号 1203 室',
  '江苏省苏州市姑苏区干将东路 88 号',
  '浙江省宁波市海曙区药行街 45 弄 3 号',
  '福建省厦门市思明区湖滨南路 210 号 805 室',
]

/** Refund requests, from the latest order back. The first ones wait for the office. */
const REFUNDS: Array<Pick<ShopRefund, 'status' | 'reason' | 'remark'>> = [
  { status: REFUND_STATUS.waiting, reason: '拍错规格，想换双条礼盒' },
  {
    status: REFUND_STATUS.waiting,
    reason: '收到时外盒压坏，内袋漏气',
    remark: '上次退款失败：支付方未受理，请重新审核',
  },
  { status: REFUND_STATUS.waiting, reason: '' },
  { status: REFUND_STATUS.rejected, reason: '不想要了', remark: '商品已拆封，不支持无理由退货' },
  { status: REFUND_STATUS.refunded, reason: '行程取消，无法到店使用' },
  { status: REFUND_STATUS.refunded, reason: '重复下单' },
]

/**
 * Only the fields that an order line copies, so a ticket can be sold here with a variant made up
 * for it.
 */
interface Sale {
  product: Pick<Product, 'productId' | 'merchantId' | 'categoryCode' | 'productName' | 'coverImage'>
  sku: Pick<ShopLine, 'skuId' | 'skuName' | 'priceCent'>
  quantity: number
}

/**
 * Builds what goods orders and ticket orders have in common; the callers add number, payment
 * method and status. No coupon is involved, so each line's paid amount is price times quantity: 2
 * at 4400 cents give 8800, and `payCent` is the sum over the lines.
 */
function orderOf(createTime: number, sales: Sale[], buyer: { name: string; phone: string }) {
  const lines = sales.map(({ product, sku, quantity }, index): ShopLine => {
    const { productId, merchantId, categoryCode, productName, coverImage } = product
    const { skuId, skuName, priceCent } = sku
    const goods = { productId, merchantId, categoryCode, productName, coverImage, skuId, skuName, priceCent }
    return { detailId: index + 1, ...goods, quantity, paidCent: priceCent * quantity }
  })
  return {
    userId: 0, // No demo account.
    buyerName: buyer.name,
    buyerPhone: buyer.phone,
    lines,
    payCent: lines.reduce((sum, { paidCent }) => sum + paidCent, 0),
    createTime,
    payTime: createTime + 40_000,
  }
}

/** Goods are shipped the next day; an experience is used within the week. */
function goodsOrder(
  scope: Scope,
  dice: Dice,
  createTime: number,
  number: string,
  choice: Product[],
  visitor?: Order,
): ShopOrder {
  const product = dice.pick(choice)
  const quantity = 1 + Number(dice.chance(0.3))
  const sale = { product, sku: dice.pick(skusOf(scope, product)), quantity }
  const newBuyer = makeVisitor(dice)
  const buyer = visitor ? { name: visitor.buyerName, phone: visitor.buyerPhone } : newBuyer
  const order: ShopOrder = {
    ...orderOf(createTime, [sale], buyer),
    orderNo: `EC${number}`,
    payMethod: dice.pick(['WECHAT', 'WECHAT', 'ALIPAY']),
    status: EC_ORDER_STATUS_CODES.toUse,
  }
  // Courier and address are drawn before the branch, also for goods that are never shipped, so the
  // kind of product doesn't change which draws the later orders get.
  const courier = dice.pick(COURIERS)
  const address = dice.pick(ADDRESSES)
  if (needsShipping(product)) {
    order.receiver = { name: buyer.name, phone: buyer.phone, address }
    // An order placed at 10:00 is shipped at 14:00 the next day. If that time is still to come,
    // the line gets no parcel and the order waits to be shipped.
    const time = createTime + 28 * HOUR_MS
    const parcel = { company: courier.name, trackingNo: `${courier.code.slice(0, 2)}${number}`, time }
    if (time <= scope.now()) order.lines[0]!.parcel = { ...parcel, receiver: order.receiver }
  } else if (createTime + DAYS_TO_USE * 24 * HOUR_MS <= scope.now()) {
    // Written only once the six days have passed, so a use never lies in the future.
    order.lines[0]!.useTime = createTime + DAYS_TO_USE * 24 * HOUR_MS
  }
  return order
}

/** A ticket that a visitor bought online is a shop order as well. */
function ticketOrder(scope: Scope, sold: Order): ShopOrder | undefined {
  // The ticket type links the two books. A ticket type without a product gives no shop order, and
  // the caller drops it.
  const [product] = products(scope).where(({ ticketTypeId }) => ticketTypeId === sold.ticketTypeId)
  if (!product) return undefined
  const sku = { skuId: product.productId, skuName: '标准票', priceCent: sold.priceCent }
  const buyer = { name: sold.buyerName, phone: sold.buyerPhone }
  const order = orderOf(sold.createTime, [{ product, sku, quantity: sold.tickets.length }], buyer)
  order.lines[0]!.ticketOrder = sold.orderNo
  // The shop number is the ticket order's number with "EC" in place of its first character. Any
  // payment method other than "alipay" is shown as WeChat.
  return {
    ...order,
    orderNo: `EC${sold.orderNo.slice(1)}`,
    payMethod: sold.payMethod === 'alipay' ? 'ALIPAY' : 'WECHAT',
    status: sold.status === STATUS.refunded ? EC_ORDER_STATUS_CODES.refunded : EC_ORDER_STATUS_CODES.toUse,
  }
}

/**
 * Changes the order to fit the request as well as building the request. A rejected request leaves
 * the order's status as it was, so the order goes on normally.
 */
function requestRefund(order: ShopOrder, request: (typeof REFUNDS)[number]): Omit<ShopRefund, 'refundNo'> {
  if (request.status === REFUND_STATUS.waiting) order.status = EC_ORDER_STATUS_CODES.refunding
  const time = order.payTime! + 2 * HOUR_MS
  if (request.status === REFUND_STATUS.refunded) {
    order.status = EC_ORDER_STATUS_CODES.refunded
    // The lines need their own refund time besides the order's status, because stock is returned
    // only for lines without one.
    for (const line of order.lines) line.refundTime = time
  }
  return {
    ...request,
    orderNo: order.orderNo,
    amountCent: order.payCent,
    auditType: 'MANUAL',
    time,
  }
}

/**
 * The order table takes `orders` and `futureOrders` from here, and the refund table takes
 * `refunds`. The requests name their orders by number, so both tables must come from the same
 * draws.
 */
export const shopSeeds = perScope((scope) => {
  const dice = createDice(17)
  // The office may have changed or removed products before the orders are first read.
  const goods = products(scope).where((one) => !one.ticketTypeId && skusOf(scope, one).length > 0)
  const orders: ShopOrder[] = []
  // Orders of today whose time hasn't come yet. The order table adds each at its own time, if its
  // product is still offered then.
  const futureOrders: ShopOrder[] = []
  for (let offset = -DAYS; offset <= 0; offset++) {
    const opening = new Date(`${scope.day(offset)}T08:00:00`).getTime()
    const count = 2 + dice.below(3)
    const visitors = orderBook(scope).ofDay(scope.day(offset))
    for (let i = 0; i < count; i++) {
      // Splits the ten hours after opening into equal parts, one for each order. With 3 orders,
      // the second one (i = 1) and a draw of 450 give 1.45 * 10 / 3 hours, so 12:50. The draw adds
      // less than a whole part, which keeps the orders sorted by time; the choice of refunds below
      // relies on that.
      const createTime = opening + ((i + dice.below(900) / 1000) * 10 * HOUR_MS) / count
      // The numbers of tickets bought online have a 9 in place of this 8.
      const number = `${scope.day(offset).slice(2).replace(/-/g, '')}80${String(i).padStart(3, '0')}`
      // The busiest shop sells something every day.
      const choice = i ? goods : goods.filter(({ merchantId }) => merchantId === 1)
      // A day can lack its first order if that shop has no goods left, and still have the others.
      if (!choice.length) continue
      // The first buyer of a day has no ticket; the others are visitors of that day.
      const order = goodsOrder(scope, dice, createTime, number, choice, i ? visitors[i] : undefined)
      const list = createTime < scope.now() ? orders : futureOrders
      list.push(order)
    }
  }
  // Only every third order, so that the others stay to be shipped or used.
  const refunds = REFUNDS.flatMap((request, index) => {
    // Counts back from the latest order: the requests take positions -2, -5, -8 and so on. If
    // there are too few orders, the remaining requests are left out.
    const order = orders.at(-2 - 3 * index)
    return order ? requestRefund(order, request) : []
  })
  // Today's and tomorrow's tickets, at most the last four of each day. Orders that are still open
  // are left out, because every shop order made from them counts as paid.
  const tickets = [0, 1].flatMap((offset) =>
    orderBook(scope)
      .ofDay(scope.day(offset))
      .filter(({ channel, status }) => channel === 'self' && status !== STATUS.open)
      .slice(-TICKET_ORDERS_A_DAY),
  )
  // Ticket orders are added only after the requests have been given out, so those requests concern
  // goods alone.
  return {
    orders: [...orders, ...tickets.flatMap((sold) => ticketOrder(scope, sold) ?? [])],
    futureOrders,
    refunds,
  }
})
