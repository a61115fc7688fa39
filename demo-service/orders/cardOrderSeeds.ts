import { cards, isRefunded } from '../cards/cardBook'
import type { Scope } from '../core/world'
import { shiftNoOf } from '../shifts/shiftNumbers'
import { ticketTypes } from '../tickets/ticketTypes'
import type { OrderBook } from './orderBook'
import { STATUS } from './orderCodes'
import { SELLER_ID } from './orderSeeds'

/** The sales of the member cards that were bought at the window: each is a ticket order, as it is today. */
export function seedCardOrders(scope: Scope, book: OrderBook): void {
  const products = ticketTypes(scope).where(({ category }) => category === 'card')
  for (const card of cards(scope).where(({ orderNo }) => !!orderNo)) {
    const { orderNo, cardNo, cardProductName, priceCent, memberName, memberPhone, certNo } = card
    const product = products.find(({ name }) => name === cardProductName)
    // The office may have renamed or removed it before anybody asked for the orders.
    if (!product) continue
    const bookDate = card.purchaseTime.slice(0, 10)
    const createTime = new Date(card.purchaseTime.replace(' ', 'T')).getTime()
    const refunded = isRefunded(card)
    book.add({
      orderNo: orderNo!,
      scenicId: product.scenicId,
      ticketTypeId: product.ticketTypeId,
      ticketTypeName: product.name,
      priceCent,
      amountCent: priceCent,
      channel: 'window',
      bookDate,
      slot: '',
      buyerName: memberName,
      buyerPhone: memberPhone ?? '',
      buyerIdNo: certNo,
      userId: SELLER_ID,
      shiftNo: shiftNoOf(SELLER_ID, bookDate),
      createTime,
      payTime: createTime,
      payMethod: 'wx',
      refundedCent: refunded ? priceCent : 0,
      tickets: [
        {
          ticketNo: cardNo,
          holderName: memberName,
          holderIdNo: certNo,
          usedCount: 0,
          maxUseCount: 1,
          refunded,
        },
      ],
      status: refunded ? STATUS.refunded : STATUS.paid,
    })
  }
}
