/*
 * Builds complete orders for the stock of sales and fixes the numeric statuses and the leading
 * letters of order numbers. `orderFor` sets the defaults of a paid, unused order and spreads
 * `sale` over them, so a caller can replace the status, the slot or the tickets.
 */
import type { Person } from '../core/visitors'
import { usesOf, type TypeRecord } from '../tickets/ticketTypes'
import type { Order } from './orderBook'

export const STATUS = { open: 0, paid: 1, verified: 2, partlyRefunded: 3, refunded: 4, cancelled: 5 } as const

const LETTERS: Record<string, string> = { window: 'W', self: 'M', self_kiosk: 'Z', handheld: 'H', dist: 'D' }

/** The letter with which a channel's order numbers begin. */
export const orderLetter = (channel: string): string => LETTERS[channel] ?? 'T'

type Sale = Pick<Order, 'orderNo' | 'channel' | 'bookDate' | 'createTime'> & Partial<Order>

/** Makes an order with a ticket for each person. The first person is the buyer. */
export function orderFor(type: TypeRecord, people: Array<Partial<Person>>, sale: Sale): Order {
  // `priceCent` is written again after `...sale`, so an undefined price there can't erase the
  // type's price. Two people at 6000 cents make `amountCent` 12,000.
  const { orderNo, priceCent = type.priceCent } = sale
  const [buyer] = people
  return {
    scenicId: type.scenicId,
    ticketTypeId: type.ticketTypeId,
    ticketTypeName: type.name,
    amountCent: priceCent * people.length,
    refundedCent: 0,
    slot: '',
    status: STATUS.paid,
    buyerName: buyer?.name ?? '',
    buyerPhone: buyer?.phone ?? '',
    buyerIdNo: buyer?.idNo ?? '',
    tickets: people.map(({ name = '', idNo = '' }, index) => ({
      ticketNo: `TK${orderNo}${index ? `-${index + 1}` : ''}`,
      holderName: name,
      holderIdNo: idNo,
      usedCount: 0,
      maxUseCount: usesOf(type),
    })),
    ...sale,
    priceCent,
  }
}
