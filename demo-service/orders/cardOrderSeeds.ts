import { cards, isRefunded } from '../cards/cardBook'
import type { Scope } from '../core/world'
import { shiftNoOf } from '../shifts/shiftNumbers'
import { ticketTypes } from '../tickets/ticketTypes'
import type { OrderBook } from './orderBook'
import { orderFor, STATUS } from './orderCodes'
import { SELLER_ID } from './orderSeeds'

/** Seeds a ticket order for each member card that has an order number, as a real sale would create it. */
export function seedCardOrders(scope: Scope, book: OrderBook): void {
  const products = ticketTypes(scope).where(({ category }) => category === 'card')
  for (const card of cards(scope).where(({ orderNo }) => !!orderNo)) {
    const { orderNo, cardNo, cardProductName, priceCent, memberName, memberPhone, certNo } = card
    const product = products.find(({ name }) => name === cardProductName)
    // Staff may have renamed or removed the product before the orders were seeded.
    if (!product) continue
    const bookDate = card.purchaseTime.slice(0, 10)
    const createTime = new Date(card.purchaseTime.replace(' ', 'T')).getTime()
    const refunded = isRefunded(card)
    const order = orderFor(product, [{ name: memberName, idNo: certNo, phone: memberPhone }], {
      orderNo: orderNo!,
      priceCent,
      channel: 'window',
      bookDate,
      createTime,
      payTime: createTime,
      userId: SELLER_ID,
      shiftNo: shiftNoOf(SELLER_ID, bookDate),
      payMethod: 'wx',
      ...(refunded && { refundedCent: priceCent, status: STATUS.refunded }),
    })
    Object.assign(order.tickets[0]!, { ticketNo: cardNo, maxUseCount: 1, refunded })
    book.add(order)
  }
}
