/* Entries with annual passes and member cards, as orders with one free ticket each. So reports count the visitors. */
import { formatDate } from '../../src/core/lib/dates'
import { annualPasses } from '../annualPasses/passBook'
import { cards } from '../cards/cardBook'
import type { Scope } from '../core/world'
import { STATUS, type Order, type Ticket } from '../orders/orderBook'

type Entry = Pick<Ticket, 'ticketNo' | 'holderName' | 'holderIdNo' | 'gateId'> & { checkTime: number }

/**
 * No payTime is set, and sumSales skips a missing time. Such an order therefore adds nothing to
 * the sold tickets, and just its ticket's checkTime can count, as one entry worth 0.
 */
const entryOf = (ticketTypeName: string, channel: string, entry: Entry): Order => ({
  orderNo: entry.ticketNo,
  scenicId: 0,
  ticketTypeId: 0,
  ticketTypeName,
  channel,
  slot: '',
  priceCent: 0,
  amountCent: 0,
  refundedCent: 0,
  status: STATUS.verified,
  buyerName: entry.holderName,
  buyerPhone: '',
  buyerIdNo: entry.holderIdNo,
  createTime: entry.checkTime,
  bookDate: formatDate(entry.checkTime),
  tickets: [{ ...entry, usedCount: 1, maxUseCount: 1 }],
})

/**
 * A pass used three times gives three orders with the same orderNo, so these numbers aren't
 * unique.
 */
export const freeEntries = (scope: Scope): Order[] => [
  ...annualPasses(scope)
    .all()
    .flatMap(({ passNo: ticketNo, product, members, entries }) =>
      entries.map(({ time: checkTime, memberId, gateId }) => {
        // An entry must belong to a member who is still on the pass. Without a match the
        // destructuring throws.
        const { name: holderName, certNo: holderIdNo } = members.find(({ id }) => id === memberId)!
        return entryOf(product.productName, 'self', { ticketNo, holderName, holderIdNo, checkTime, gateId })
      }),
    ),
  ...cards(scope)
    .all()
    .flatMap(({ cardNo: ticketNo, cardProductName, memberName: holderName, certNo: holderIdNo, logs }) =>
      logs
        .filter(({ action }) => action === 'VERIFY')
        .map(({ time }) => {
          // With a `T` instead of the space, the text is an ISO date and time without a zone,
          // which is read as local time.
          const checkTime = new Date(time.replace(' ', 'T')).getTime()
          return entryOf(cardProductName, 'window', { ticketNo, holderName, holderIdNo, checkTime })
        }),
    ),
]
