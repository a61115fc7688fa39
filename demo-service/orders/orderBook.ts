import { moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import { EXCHANGE_PAY_METHODS, PAY_METHODS } from '../../src/core/records/orders'
import { perScope, type Scope } from '../core/world'
import { notifyOrderListeners } from './orderEvents'
import { seedCardOrders } from './cardOrderSeeds'
import { seedOrders } from './orderSeeds'
import { STATUS } from './orderCodes'
import { seedTeamOrders } from './teamOrderSeeds'

export { orderLetter, STATUS } from './orderCodes'

/** How long an unpaid order reserves its tickets. */
export const PAYMENT_DEADLINE_MS = 15 * 60_000

const payMethods: Record<string, string> = {
  ...EXCHANGE_PAY_METHODS,
  ...PAY_METHODS,
  credit: '旅行社授信',
}

export const payMethodDesc = (code = ''): string => payMethods[code] ?? code

/** The amounts of an order by payment method. */
export const paymentsOf = ({ payTime, payMethod, amountCent, memberCent = 0 }: Order) =>
  [
    { payMethodDesc: payMethodDesc(payMethod), amountCent: amountCent - memberCent },
    { payMethodDesc: payMethodDesc('card'), amountCent: memberCent },
  ].filter((payment) => payTime && payment.amountCent)

export interface Ticket {
  ticketNo: string
  holderName: string
  holderIdNo: string
  usedCount: number
  maxUseCount: number
  refunded?: boolean
  checkTime?: number
  gateId?: number
  method?: string
}

export interface Order {
  orderNo: string
  scenicId: number
  ticketTypeId: number
  ticketTypeName: string
  priceCent: number
  amountCent: number
  channel: string
  bookDate: string
  /** Only for annual passes, whose last day doesn't follow from the number of uses. */
  lastDay?: string
  /** Empty for types whose stock isn't counted by time slot. */
  slot: string
  buyerName: string
  buyerPhone: string
  buyerIdNo: string
  /** The seller, the kiosk, or the visitor who bought it in the app. */
  userId?: number
  createTime: number
  payTime?: number
  payMethod?: string
  /** The part that was paid from the buyer's member account. */
  memberCent?: number
  /** The cash shift that took the money. */
  shiftNo?: string
  refundedCent: number
  tickets: Ticket[]
  status: number
  remark?: string
  /** The number of the order that replaced this one in an exchange. */
  exchangedFor?: string
  /** "shop" for tickets that were sold through the visitor app's shop. */
  source?: string
  /** Only for groups: the travel agency that pays. The buyer leads the group, and the buyer's ID card admits everyone. */
  agencyId?: number
}

/**
 * The last day on which an order's tickets are valid. Each ticket admits once a day, so this follows from its number
 * of uses. Later changes of the ticket type don't affect tickets that are already sold.
 */
export function lastDayOf({ bookDate, lastDay, tickets }: Order): string {
  const days = tickets[0]?.maxUseCount ?? 1
  return lastDay ?? (days > 1 ? moveDay(bookDate, days - 1) : bookDate)
}

/** Whether a ticket can still be used on a day. */
export const canEnter = ({ refunded, usedCount, maxUseCount, checkTime }: Ticket, day: string): boolean =>
  !refunded && usedCount < maxUseCount && !(checkTime && formatDate(checkTime) === day)

/** The price paid for a ticket. If the total can't be divided evenly, the first tickets cost a cent more. */
export function ticketCentOf({ amountCent, tickets }: Order, ticket: Ticket): number {
  const remainingCents = amountCent % tickets.length
  return (
    Math.floor(amountCent / tickets.length) +
    (remainingCents && tickets.indexOf(ticket) < remainingCents ? 1 : 0)
  )
}

export type Entry = Required<Pick<Ticket, 'checkTime' | 'gateId' | 'method'>>

/** Counts an entry for each ticket. An older entry that is uploaded late doesn't replace a newer one. */
export function admitTickets(order: Order, tickets: Ticket[], entry: Entry): void {
  for (const ticket of tickets) {
    ticket.usedCount += 1
    if (entry.checkTime >= (ticket.checkTime ?? 0)) Object.assign(ticket, entry)
  }
  const haveAllEntered = order.tickets.every(({ refunded, usedCount }) => refunded || usedCount > 0)
  if (haveAllEntered && order.status === STATUS.paid) order.status = STATUS.verified
}

export const checkedTickets = (order: Order) => order.tickets.filter((ticket) => ticket.usedCount > 0)

/** The ticket orders of a tenant. Stock, reports, shifts and the gate all count from them. */
export class OrderBook {
  readonly orders: Order[] = []
  private readonly byNumber = new Map<string, Order>()
  private readonly byDay = new Map<string, Order[]>()
  private readonly byShift = new Map<string, Order[]>()
  private readonly byTicket = new Map<string, Order>()
  private lastNumber = 0

  constructor(private readonly scope: Scope) {}

  add(order: Order): Order {
    this.orders.push(order)
    this.byNumber.set(order.orderNo, order)
    push(this.byDay, order.bookDate, order)
    if (order.status === STATUS.open) this.cancelIfUnpaid(order)
    if (order.shiftNo) push(this.byShift, order.shiftNo, order)
    for (const { ticketNo } of order.tickets) this.byTicket.set(ticketNo, order)
    return order
  }

  /** Adds a seeded order with its entry to the park. Future ones are simulated when their time comes. */
  addSimulated(order: Order, entry: Entry | false): void {
    const { world } = this.scope
    if (order.createTime <= this.scope.now()) this.add(order)
    else world.simulateAt(order.createTime, () => notifyOrderListeners('attempted', this.scope, order))
    if (!entry) return
    world.simulateAt(entry.checkTime, () => {
      if (order.status === STATUS.paid) admitTickets(order, order.tickets, entry)
    })
  }

  /** Capital letters, the day, and a running number: "W27010100042". */
  nextNumber(letters: string): string {
    const day = this.scope.day().slice(2).replace(/-/g, '')
    return `${letters}${day}${String(++this.lastNumber).padStart(5, '0')}`
  }

  find = (orderNo: string): Order | undefined => this.byNumber.get(orderNo)

  findByTicket = (ticketNo: string): Order | undefined => this.byTicket.get(ticketNo)

  ofDay = (date: string): Order[] => this.byDay.get(date) ?? []

  ofShift = (shiftNo: string): Order[] => this.byShift.get(shiftNo) ?? []

  /** The number of sold and reserved tickets of a type on a day, in one slot, or in all if `slot` is empty. */
  ticketCounts(ticketTypeId: number, date: string, slot: string): { sold: number; reserved: number } {
    let sold = 0
    let reserved = 0
    for (const order of this.ofDay(date)) {
      if (order.ticketTypeId !== ticketTypeId || (slot && order.slot !== slot)) continue
      if (order.status === STATUS.open) reserved += order.tickets.length
      else if (order.status !== STATUS.cancelled) sold += order.tickets.filter((one) => !one.refunded).length
    }
    return { sold, reserved }
  }

  markPaid(order: Order, payment: Pick<Order, 'payMethod' | 'shiftNo'>): void {
    Object.assign(order, payment, { status: STATUS.paid, payTime: this.scope.now() })
    if (order.shiftNo) push(this.byShift, order.shiftNo, order)
  }

  /** Cancels an unpaid order, which releases its tickets. */
  cancel(order: Order): void {
    order.status = STATUS.cancelled
    notifyOrderListeners('cancelled', this.scope, order)
  }

  private cancelIfUnpaid(order: Order): void {
    this.scope.world.runAt(order.createTime + PAYMENT_DEADLINE_MS, () => {
      if (order.status === STATUS.open) this.cancel(order)
    })
  }
}

function push<K, V>(lists: Map<K, V[]>, key: K, value: V): void {
  const list = lists.get(key)
  if (list) list.push(value)
  else lists.set(key, [value])
}

export const orderBook = perScope((scope) => {
  const book = new OrderBook(scope)
  if (scope.isSeeded) {
    seedOrders(scope, book)
    seedTeamOrders(scope, book)
    seedCardOrders(scope, book)
  }
  return book
})
