import { moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import { EXCHANGE_PAY_METHODS, PAY_METHODS } from '../../src/core/records/orders'
import { remembered, type Scope } from '../core/world'
import { announce } from './orderNews'
import { seedCardOrders } from './cardOrderSeeds'
import { seedOrders } from './orderSeeds'
import { STATUS } from './orderCodes'
import { seedTeamOrders } from './teamOrderSeeds'

export { orderLetter, STATUS } from './orderCodes'

/** An unpaid order holds its tickets for this long. */
export const HELD_MS = 15 * 60_000

const payMethods: Record<string, string> = {
  ...EXCHANGE_PAY_METHODS,
  ...PAY_METHODS,
  credit: '旅行社授信',
}

export const payMethodDesc = (code = ''): string => payMethods[code] ?? code

/** How much of an order was paid in which way. */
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
  /** Of an annual pass, whose days don't follow from how often it is used. */
  lastDay?: string
  /** Empty where the type isn't counted by slot. */
  slot: string
  buyerName: string
  buyerPhone: string
  buyerIdNo: string
  /** Who sold it, or the visitor who bought it. */
  userId?: number
  createTime: number
  payTime?: number
  payMethod?: string
  /** What the buyer's member account gave towards it. */
  memberCent?: number
  /** The cash shift that took the money. */
  shiftNo?: string
  refundedCent: number
  tickets: Ticket[]
  status: number
  remark?: string
  /** The order that took this one's place. */
  exchangedFor?: string
  /** The shop behind it. */
  source?: string
  /** The travel agency on whose credit its group comes; the buyer leads it and lets everybody in. */
  agencyId?: number
}

/**
 * The last day on which an order's tickets open the gate, which each does once a day. What the office has made of
 * their type since doesn't matter to who has bought them.
 */
export function lastDayOf({ bookDate, lastDay, tickets }: Order): string {
  const days = tickets[0]?.maxUseCount ?? 1
  return lastDay ?? (days > 1 ? moveDay(bookDate, days - 1) : bookDate)
}

/** Whether a ticket opens the gate on one of its days. */
export const canEnter = ({ refunded, usedCount, maxUseCount, checkTime }: Ticket, day: string): boolean =>
  !refunded && usedCount < maxUseCount && !(checkTime && formatDate(checkTime) === day)

/** What a ticket has cost. Those of an order bought with a coupon differ by a cent where the sum can't be divided. */
export function centOf({ amountCent, tickets }: Order, ticket: Ticket): number {
  const over = amountCent % tickets.length
  return Math.floor(amountCent / tickets.length) + (over && tickets.indexOf(ticket) < over ? 1 : 0)
}

export type Entry = Required<Pick<Ticket, 'checkTime' | 'gateId' | 'method'>>

/** Counts a use of each ticket. The last entry stands, also when an earlier one comes late. */
export function admitTickets(order: Order, tickets: Ticket[], entry: Entry): void {
  for (const ticket of tickets) {
    ticket.usedCount += 1
    if (entry.checkTime >= (ticket.checkTime ?? 0)) Object.assign(ticket, entry)
  }
  const isOver = order.tickets.every(({ refunded, usedCount }) => refunded || usedCount > 0)
  if (isOver && order.status === STATUS.paid) order.status = STATUS.verified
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
    if (order.status === STATUS.open) this.holdUntilPaid(order)
    if (order.shiftNo) push(this.byShift, order.shiftNo, order)
    for (const { ticketNo } of order.tickets) this.byTicket.set(ticketNo, order)
    return order
  }

  /** What strangers have bought and used, and what they still will, each at its time. */
  expect(order: Order, entry: Entry | false): void {
    const { world } = this.scope
    if (order.createTime <= this.scope.now()) this.add(order)
    else world.meanwhile(order.createTime, () => announce('wanted', this.scope, order))
    if (!entry) return
    world.meanwhile(entry.checkTime, () => {
      if (order.status === STATUS.paid) admitTickets(order, order.tickets, entry)
    })
  }

  /** One capital letter, the day, and a running number: "S27010100042". */
  nextNumber(letter: string): string {
    const day = this.scope.day().slice(2).replace(/-/g, '')
    return `${letter}${day}${String(++this.lastNumber).padStart(5, '0')}`
  }

  find = (orderNo: string): Order | undefined => this.byNumber.get(orderNo)

  ofTicket = (ticketNo: string): Order | undefined => this.byTicket.get(ticketNo)

  ofDay = (date: string): Order[] => this.byDay.get(date) ?? []

  ofShift = (shiftNo: string): Order[] => this.byShift.get(shiftNo) ?? []

  /** The tickets of a type that are gone on a day, in one slot or, with an empty one, in all. */
  taken(ticketTypeId: number, date: string, slot: string): { sold: number; reserved: number } {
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

  /** Gives the places of an unpaid order back. */
  cancel(order: Order): void {
    order.status = STATUS.cancelled
    announce('cancelled', this.scope, order)
  }

  private holdUntilPaid(order: Order): void {
    this.scope.world.at(order.createTime + HELD_MS, () => {
      if (order.status === STATUS.open) this.cancel(order)
    })
  }
}

function push<K, V>(lists: Map<K, V[]>, key: K, value: V): void {
  const list = lists.get(key)
  if (list) list.push(value)
  else lists.set(key, [value])
}

export const orderBook = remembered((scope) => {
  const book = new OrderBook(scope)
  if (scope.seeded) {
    seedOrders(scope, book)
    seedTeamOrders(scope, book)
    seedCardOrders(scope, book)
  }
  return book
})
