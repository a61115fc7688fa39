/* Checks tickets, cards, passes and bookings at the entrance, for gates, counters and the order centre. */
import { formatDateTime } from '../../src/core/lib/dates'
import type { Call } from '../core/call'
import { maskName } from '../core/visitors'
import { type Scope } from '../core/world'
import { ticketOrdersOf } from '../ec/orders/shopOrders'
import { admitTickets, canEnter, lastDayOf, orderBook, type Order, type Ticket } from '../orders/orderBook'
import { isValidOn, readTicketCode } from '../orders/ticketSales'
import { gates } from '../scenic/scenicAreas'
import { gatesOf, ticketTypes } from '../tickets/ticketTypes'
import { readBooking } from './bookingCheck'
import { readCard } from './cardCheck'
import {
  admitted,
  DEBOUNCE_MS,
  refused,
  repeated,
  type CheckRequest,
  type CheckResult,
  type CodeReader,
} from './checkResult'
import { readPass } from './passCheck'

interface TicketMatch {
  order: Order
  tickets: Ticket[]
}

function findByTicket(scope: Scope, ticketNo: string): TicketMatch | undefined {
  const order = orderBook(scope).findByTicket(ticketNo)
  return order && { order, tickets: order.tickets.filter((ticket) => ticket.ticketNo === ticketNo) }
}

const validOf = (tickets: Ticket[]) => tickets.filter(({ refunded }) => !refunded)

/** The time of the latest entry with these tickets. */
const lastEntry = (tickets: Ticket[]) => Math.max(...tickets.map(({ checkTime = 0 }) => checkTime))

const enteredJustNow = (scope: Scope, tickets: Ticket[]) => scope.now() - lastEntry(tickets) < DEBOUNCE_MS

/** The gates where the ticket is valid, when the gate that scanned it isn't one of them. Otherwise empty. */
function otherEntrances(scope: Scope, { ticketTypeId }: Order, { gateId }: CheckRequest): number[] {
  const type = ticketTypes(scope).find(ticketTypeId)
  const entrances = type ? gatesOf(type) : []
  return gateId && !entrances.includes(gateId) ? entrances : []
}

/**
 * Picks the ticket that decides the result. The order of preference: just used (its code was scanned twice),
 * usable now, already used, valid at another gate, not valid today, refunded.
 */
function bestOf(scope: Scope, request: CheckRequest, matches: TicketMatch[]): TicketMatch | undefined {
  const today = scope.day()
  const worth = ({ order, tickets }: TicketMatch) => {
    const valid = validOf(tickets)
    if (!valid.length) return 0
    if (!isValidOn(scope, order, today)) return 1
    if (otherEntrances(scope, order, request).length) return 2
    if (enteredJustNow(scope, valid)) return 5
    return valid.some((ticket) => canEnter(ticket, today)) ? 4 : 3
  }
  return matches.sort((a, b) => worth(b) - worth(a))[0]
}

/** The best ticket of a person for today. Those of the last two days are included, to say that they have expired. */
function findByPerson(
  scope: Scope,
  request: CheckRequest,
  fits: (order: Order, ticket: Ticket) => boolean,
): TicketMatch | undefined {
  const today = scope.day()
  const lately = scope.day(-2)
  const matches = orderBook(scope)
    .orders.filter(
      (order) =>
        !!order.payTime &&
        order.bookDate <= today &&
        order.tickets.some((ticket) => fits(order, ticket)) &&
        lastDayOf(order) >= lately,
    )
    .map((order) => ({ order, tickets: order.tickets.filter((ticket) => fits(order, ticket)) }))
  return bestOf(scope, request, matches.reverse())
}

/** Finds a visitor's ticket by ID number. The number of an agency group's leader finds the whole group. */
function findByHolder(scope: Scope, request: CheckRequest, idNo: string): TicketMatch | undefined {
  const number = idNo.trim().toUpperCase()
  return findByPerson(
    scope,
    request,
    (order, ticket) => ticket.holderIdNo === number || (!!order.agencyId && order.buyerIdNo === number),
  )
}

function findByOrder(scope: Scope, request: CheckRequest, orderNo: string): TicketMatch | undefined {
  const orders = ticketOrdersOf(scope, orderNo).flatMap((one) => orderBook(scope).find(one) ?? [])
  return bestOf(
    scope,
    request,
    orders.map((order) => ({ order, tickets: order.tickets })),
  )
}

function findTickets(scope: Scope, request: CheckRequest): TicketMatch | undefined {
  // With a card number, the ID number is that of a card member, not of a ticket holder.
  if (request.cardNo) return undefined
  const code = (request.qrcode ?? request.ticketNo ?? '').trim()
  if (code) {
    const orderNo = readTicketCode(scope, code) ?? code.toUpperCase()
    // ID card readers type the number into the same input as the code scanner.
    return (
      findByTicket(scope, orderNo) ??
      findByOrder(scope, request, orderNo) ??
      findByHolder(scope, request, code)
    )
  }
  if (request.idNo) return findByHolder(scope, request, request.idNo)
  const phone = request.phone?.trim()
  return phone ? findByPerson(scope, request, (order) => order.buyerPhone === phone) : undefined
}

/** Admits the holders of the tickets, or returns the reason for a refusal. */
function admit(scope: Scope, { order, tickets }: TicketMatch, request: CheckRequest): CheckResult {
  const facts = {
    ticketTypeDesc: order.ticketTypeName,
    holderName: maskName(tickets[0]?.holderName || order.buyerName),
    bookDate: order.bookDate,
    orderNo: order.orderNo,
  }
  const today = scope.day()
  const valid = validOf(tickets)
  if (!order.payTime) return refused('订单未支付，请先完成支付', facts)
  if (ticketTypes(scope).find(order.ticketTypeId)?.category === 'card') {
    return refused('会员卡请凭卡号入园，未激活的请先到售票窗口或闸机激活', facts)
  }
  if (!valid.length) return refused('该票已退款，不能入园', facts)
  if (today < order.bookDate) return refused(`未到游玩日期，请于 ${order.bookDate} 入园`, facts)
  if (today > lastDayOf(order)) return refused('该票已过有效期', facts)
  const entrances = otherEntrances(scope, order, request)
  if (entrances.length) {
    const names = entrances.flatMap((gateId) => gates(scope).find(gateId)?.name ?? [])
    return refused(`该票不能从此处入园，请前往${names.join('、') || '指定入口'}`, facts)
  }

  const now = scope.now()
  const entering = valid.filter((ticket) => canEnter(ticket, today))
  const remain = (list: Ticket[]) => list.reduce((sum, one) => sum + one.maxUseCount - one.usedCount, 0)
  if (!entering.length) {
    if (enteredJustNow(scope, valid)) {
      // Counts only this scan: others of the order may have entered earlier with codes of their own.
      const entered = valid.filter(({ checkTime }) => checkTime === lastEntry(valid))
      return passed(facts, entered.length, remain(valid))
    }
    const msg = `该票已于 ${formatDateTime(lastEntry(valid)).slice(11)} 入园`
    return repeated(msg, { ...facts, remain: remain(valid) })
  }

  admitTickets(order, entering, { checkTime: now, gateId: request.gateId ?? 1, method: request.method })
  return passed(facts, entering.length, remain(valid))
}

const passed = (facts: Partial<CheckResult>, qty: number, remain: number): CheckResult =>
  admitted({
    ...facts,
    msg: `${facts.ticketTypeDesc} ${qty} 人，请通行`,
    qty,
    remain,
    voiceText: `${facts.ticketTypeDesc}${qty}人，请通行`,
  })

const readTicket: CodeReader = ({ scope }, request) => {
  const match = findTickets(scope, request)
  return match && admit(scope, match, request)
}

/**
 * Tries a code as ticket, card, annual pass and booking until one admits the visitor. So an expired ticket
 * doesn't keep out a visitor who also has a pass.
 */
export function check(call: Call, request: CheckRequest): CheckResult {
  let refusal: CheckResult | undefined
  for (const read of [readTicket, readCard, readPass, readBooking]) {
    const result = read(call, request)
    if (result?.valid) return result
    refusal ??= result
  }
  return refusal ?? refused('未找到有效票据，请到售票窗口咨询')
}
