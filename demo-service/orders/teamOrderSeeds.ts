import { agencySeeds } from '../agencies/agencySeeds'
import { createDice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { Scope } from '../core/world'
import { groupTicketSeed as type } from '../tickets/ticketTypeSeeds'
import type { OrderBook } from './orderBook'
import { orderFor } from './orderCodes'

const DAY_MS = 86_400_000
/** Groups are booked at most this many days ahead. */
const DAYS_AHEAD = 7

/** Seeds an agency's group for every third day, past and future. */
export function seedTeamOrders(scope: Scope, book: OrderBook): void {
  for (let offset = -scope.world.pastDays; offset <= DAYS_AHEAD; offset++) {
    const bookDate = scope.day(offset)
    const day = Date.parse(bookDate) / DAY_MS
    if (day % 3) continue
    const dice = createDice(day)
    const agency = dice.pick(agencySeeds)
    const line = agency.tickets.find((one) => !one.ticketTypeId || one.ticketTypeId === type.ticketTypeId)!
    const orderNo = `D${bookDate.slice(2).replace(/-/g, '')}80001`
    const people = Array.from({ length: 12 + dice.below(17) }, () => makeVisitor(dice))
    const entry = new Date(`${bookDate}T09:20`).getTime()
    // At midnight: the list of groups is seeded from these orders and would miss one that is added during the day.
    const createTime = new Date(`${scope.day(offset - 2 - dice.below(6))}T00:00`).getTime()
    const order = orderFor(type, people, {
      orderNo,
      agencyId: agency.id,
      priceCent: line.settlePriceCent,
      channel: 'dist',
      bookDate,
      createTime,
      payTime: createTime,
      payMethod: 'credit',
    })
    book.addSimulated(order, { checkTime: entry, gateId: 1, method: 'idcard' })
  }
}
