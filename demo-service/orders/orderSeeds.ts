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

/** More visitors in the warm months, at weekends and on the big holidays. */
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

/** Plausible sales of the past days and of today, with bookings for the next ones. */
export function seedOrders(scope: Scope, book: OrderBook): void {
  let dice = createDice(20_27)
  const weighted = <T>(choices: Array<[T, number]>): T => {
    let left = dice.below(choices.reduce((sum, [, weight]) => sum + weight, 0))
    return choices.find(([, weight]) => (left -= weight) < 0)![0]
  }
  // A few thousand regulars; making a new person for every ticket would cost the start its speed.
  const visitors: Person[] = Array.from({ length: 3000 }, () => makeVisitor(dice))
  const types = ticketTypes(scope)
  const now = scope.now()

  for (let offset = -scope.world.pastDays; offset <= DAYS_AHEAD; offset++) {
    const bookDate = scope.day(offset)
    const midnight = new Date(`${bookDate}T00:00:00`).getTime()
    // A past day must not change at midnight.
    dice = createDice(midnight)
    const count = ordersOn(new Date(midnight))
    for (let i = 0; i < count; i++) {
      const hour = OPENING_HOUR + ((CLOSING_HOUR - OPENING_HOUR) * i) / count
      const visit = midnight + hour * 3600_000 + dice.below(600_000)
      const wanted = weighted(CHANNELS)
      const atTheGate = ['window', 'self_kiosk', 'handheld'].includes(wanted)
      // Half of those who book ahead do so in the last two days.
      const createTime = atTheGate
        ? visit
        : Math.round(visit - DAYS_AHEAD * DAY_MS * (dice.below(1000) / 1000) ** 3)
      // From now on nobody sells at the counters but the demo's own staff, in shifts of their own, and no distributor,
      // whose commissions are made of the orders until now.
      const later = atTheGate ? 'self_kiosk' : wanted === 'dist' ? 'self' : wanted
      const channel = createTime > now ? later : wanted

      const type = types.find(weighted(TYPES))
      if (!type) continue
      const orderNo = `${orderLetter(channel)}${bookDate.slice(2).replace(/-/g, '')}9${String(i).padStart(4, '0')}`
      const comes = dice.chance(0.95)
      const people = Array.from({ length: 1 + dice.below(3) }, () => dice.pick(visitors))
      const order = orderFor(type, people, {
        ...{ orderNo, channel, bookDate, createTime, payTime: createTime + 20_000 },
        slot: type.stockMode === 'SLOT' ? SALE_SLOTS[hour < 12 ? 0 : hour < 15 ? 1 : 2] : '',
        payMethod: atTheGate && dice.chance(0.25) ? 'cash' : dice.pick(['wx', 'wx', 'wx', 'alipay']),
      })
      if (!comes && dice.chance(0.6) && createTime < now) {
        Object.assign(order, { status: STATUS.refunded, refundedCent: order.amountCent })
        for (const ticket of order.tickets) ticket.refunded = true
      }
      if (channel === 'window') {
        order.userId = SELLER_ID
        order.shiftNo = shiftNoOf(SELLER_ID, bookDate)
      }
      const entry = { checkTime: visit + 300_000, gateId: dice.pick(GATES), method: 'qrcode' }
      book.expect(order, comes && entry)
    }
  }
}
