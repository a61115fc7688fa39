import { SALE_SLOTS } from '../../src/core/records/orders'
import { createDice } from '../core/dice'
import { makeVisitor, type Person } from '../core/visitors'
import type { Scope } from '../core/world'
import { shiftNoOf } from '../shifts/shiftNumbers'
import { ticketTypes } from '../tickets/ticketTypes'
import type { OrderBook } from './orderBook'
import { orderFor, orderLetter, STATUS } from './orderCodes'

const DAYS_AHEAD = 14
const DAY_MS = 86_400_000
const OPENING_HOUR = 8
const CLOSING_HOUR = 17
export const SELLER_ID = 3
const GATES = [1, 2]

/** The number of orders for a day: more in the warm months, at weekends and on holidays. */
function ordersOn(date: Date): number {
  const season = [34, 46, 50, 76, 100, 76, 104, 110, 72, 98, 46, 34][date.getMonth()]!
  const weekend = [0, 6].includes(date.getDay()) ? 1.7 : 1
  const holiday = [0, 4, 9].includes(date.getMonth()) && date.getDate() <= 5 ? 1.8 : 1
  return Math.round(season * weekend * holiday)
}

const CHANNELS: Array<[string, number]> = [
  ['window', 38],
  ['self', 27],
  ['self_kiosk', 12],
  ['ota_meituan', 11],
  ['ota_ctrip', 6],
  ['handheld', 3],
  ['dist', 3],
]
const TYPES: Array<[number, number]> = [
  [1, 52],
  [2, 14],
  [3, 14],
  [5, 9],
  [8, 5],
]

const ON_SITE = ['window', 'self_kiosk', 'handheld']

/**
 * The channel of an order that is simulated after the start. Counters sell only through the demo's users, in their own
 * shifts. Distributors sell nothing, because their commissions are computed from the orders at the start.
 */
function simulatedChannel(channel: string): string {
  if (ON_SITE.includes(channel)) return 'self_kiosk'
  return channel === 'dist' ? 'self' : channel
}

function slotAt(hour: number): string {
  if (hour < 12) return SALE_SLOTS[0]
  return hour < 15 ? SALE_SLOTS[1] : SALE_SLOTS[2]
}

/** Seeds the sales of the past days and of today, and bookings for the next days. */
export function seedOrders(scope: Scope, book: OrderBook): void {
  let dice = createDice(20_27)
  const weighted = <T>(choices: Array<[T, number]>): T => {
    let left = dice.below(choices.reduce((sum, [, weight]) => sum + weight, 0))
    return choices.find(([, weight]) => {
      left -= weight
      return left < 0
    })![0]
  }
  // Reuses 3000 people: making a new one for every ticket would slow down the start.
  const visitors: Person[] = Array.from({ length: 3000 }, () => makeVisitor(dice))
  const types = ticketTypes(scope)
  const now = scope.now()

  for (let offset = -scope.world.pastDays; offset <= DAYS_AHEAD; offset++) {
    const bookDate = scope.day(offset)
    const midnight = new Date(`${bookDate}T00:00:00`).getTime()
    // Each date has its own seed, so that past days look the same when the service restarts on the next day.
    dice = createDice(midnight)
    const count = ordersOn(new Date(midnight))
    for (let i = 0; i < count; i++) {
      const hour = OPENING_HOUR + ((CLOSING_HOUR - OPENING_HOUR) * i) / count
      const visit = midnight + hour * 3600_000 + dice.below(600_000)
      const usualChannel = weighted(CHANNELS)
      const isOnSite = ON_SITE.includes(usualChannel)
      // Half of the advance bookings are made in the last two days before the visit.
      const createTime = isOnSite
        ? visit
        : Math.round(visit - DAYS_AHEAD * DAY_MS * (dice.below(1000) / 1000) ** 3)
      const channel = createTime > now ? simulatedChannel(usualChannel) : usualChannel

      const type = types.find(weighted(TYPES))
      if (!type) continue
      const orderNo = `${orderLetter(channel)}${bookDate.slice(2).replace(/-/g, '')}9${String(i).padStart(4, '0')}`
      const isUsed = dice.chance(0.95)
      const people = Array.from({ length: 1 + dice.below(3) }, () => dice.pick(visitors))
      const order = orderFor(type, people, {
        orderNo,
        channel,
        bookDate,
        createTime,
        payTime: createTime + 20_000,
        slot: type.stockMode === 'SLOT' ? slotAt(hour) : '',
        payMethod: isOnSite && dice.chance(0.25) ? 'cash' : dice.pick(['wx', 'wx', 'wx', 'alipay']),
      })
      if (!isUsed && dice.chance(0.6) && createTime < now) {
        Object.assign(order, { status: STATUS.refunded, refundedCent: order.amountCent })
        for (const ticket of order.tickets) ticket.refunded = true
      }
      if (channel === 'window') {
        order.userId = SELLER_ID
        order.shiftNo = shiftNoOf(SELLER_ID, bookDate)
      }
      const entry = { checkTime: visit + 300_000, gateId: dice.pick(GATES), method: 'qrcode' }
      book.addSimulated(order, isUsed && entry)
    }
  }
}
