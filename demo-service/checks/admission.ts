/* Who is let in: the gate, the counter and the order centre all ask here. */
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

interface Found {
  order: Order
  tickets: Ticket[]
}

function ofTicket(scope: Scope, ticketNo: string): Found | undefined {
  const order = orderBook(scope).ofTicket(ticketNo)
  return order && { order, tickets: order.tickets.filter((ticket) => ticket.ticketNo === ticketNo) }
}

const validOf = (tickets: Ticket[]) => tickets.filter(({ refunded }) => !refunded)

/** When the last of these tickets let somebody in. */
const lastEntry = (tickets: Ticket[]) => Math.max(...tickets.map(({ checkTime = 0 }) => checkTime))

const enteredJustNow = (scope: Scope, tickets: Ticket[]) => scope.now() - lastEntry(tickets) < DEBOUNCE_MS

/** The entrances that a ticket may not be used beside, when the gate that reads it is none of them. */
function otherEntrances(scope: Scope, { ticketTypeId }: Order, { gateId }: CheckRequest): number[] {
  const type = ticketTypes(scope).find(ticketTypeId)
  const entrances = type ? gatesOf(type) : []
  return gateId && !entrances.includes(gateId) ? entrances : []
}

/**
 * Of several tickets the one that says most: it has just let its holder in, whose code was read twice, it lets
 * them in now, did so today, does so at another gate, or at least wasn't given back.
 */
function bestOf(scope: Scope, request: CheckRequest, found: Found[]): Found | undefined {
  const today = scope.day()
  const worth = ({ order, tickets }: Found) => {
    const valid = validOf(tickets)
    if (!valid.length) return 0
    if (!isValidOn(scope, order, today)) return 1
    if (otherEntrances(scope, order, request).length) return 2
    if (enteredJustNow(scope, valid)) return 5
    return valid.some((ticket) => canEnter(ticket, today)) ? 4 : 3
  }
  return found.sort((a, b) => worth(b) - worth(a))[0]
}

/** Today's ticket of a person, or one that has just ended: whoever comes too late is told so. */
function ofPerson(
  scope: Scope,
  request: CheckRequest,
  fits: (order: Order, ticket: Ticket) => boolean,
): Found | undefined {
  const [today, lately] = [scope.day(), scope.day(-2)]
  const found = orderBook(scope)
    .orders.filter(
      (order) =>
        !!order.payTime &&
        order.bookDate <= today &&
        order.tickets.some((ticket) => fits(order, ticket)) &&
        lastDayOf(order) >= lately,
    )
    .map((order) => ({ order, tickets: order.tickets.filter((ticket) => fits(order, ticket)) }))
  return bestOf(scope, request, found.reverse())
}

/** Their own ticket; the leader of an agency's group brings everybody in. */
function ofHolder(scope: Scope, request: CheckRequest, idNo: string): Found | undefined {
  const number = idNo.trim().toUpperCase()
  return ofPerson(
    scope,
    request,
    (order, ticket) => ticket.holderIdNo === number || (!!order.agencyId && order.buyerIdNo === number),
  )
}

function ofOrder(scope: Scope, request: CheckRequest, orderNo: string): Found | undefined {
  const orders = ticketOrdersOf(scope, orderNo).flatMap((one) => orderBook(scope).find(one) ?? [])
  return bestOf(
    scope,
    request,
    orders.map((order) => ({ order, tickets: order.tickets })),
  )
}

function find(scope: Scope, request: CheckRequest): Found | undefined {
  // The ID number beside a card names one of its members, not the holder of a ticket.
  if (request.cardNo) return undefined
  const code = (request.qrcode ?? request.ticketNo ?? '').trim()
  if (code) {
    const orderNo = readTicketCode(scope, code) ?? code.toUpperCase()
    // The reader beside the scanner types an ID card's number into the same box.
    return ofTicket(scope, orderNo) ?? ofOrder(scope, request, orderNo) ?? ofHolder(scope, request, code)
  }
  if (request.idNo) return ofHolder(scope, request, request.idNo)
  const phone = request.phone?.trim()
  return phone ? ofPerson(scope, request, (order) => order.buyerPhone === phone) : undefined
}

/** Lets the holders of an order's tickets in, or says why not. */
function admit(scope: Scope, { order, tickets }: Found, request: CheckRequest): CheckResult {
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
      // Others of the order may have come before them, each with a code of their own.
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
  const found = find(scope, request)
  return found && admit(scope, found, request)
}

/**
 * Finds what a code stands for, and lets it in or says why not. Somebody's old ticket must not keep them out when
 * they also have a pass.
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
