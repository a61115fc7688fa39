/*
 * Decides whether a visitor may pass the gate and keeps a record of the answer. verify has find
 * turn the request into an order with some of its tickets, and admit then refuses them or counts
 * the entry. Only when find has nothing do the otherReaders get the request. The tickets carry the
 * state between scans: usedCount and checkTime, set on entry, decide how the next scan of the same
 * code ends.
 */
import type { Area, Call } from './core/call'
import { fileCall, FileReply } from './core/call'
import { paged } from './core/kept'
import { qrPicture } from './core/qrPicture'
import { maskName } from './core/visitors'
import { records, timeText, type Scope } from './core/world'
import { orderBook, STATUS, type Order, type Ticket } from './orderBook'
import { readTicketCode } from './ticketSales'
import { ticketTypes } from './tickets'

/** The same ticket read twice in a row is one visitor at one gate. */
const DEBOUNCE_MS = 3000
const DAY_MS = 24 * 3600_000

export interface CheckRequest {
  method: string
  qrcode?: string
  idNo?: string
  cardNo?: string
  ticketNo?: string
  phone?: string
  offline?: boolean
  deviceId?: number
  gateId?: number
}

export interface CheckResult {
  valid: boolean
  resultDesc: string
  msg: string
  lightColor: 'green' | 'yellow' | 'red'
  ticketTypeDesc?: string
  qty?: number
  remain?: number | null
  holderName?: string
  bookDate?: string
  orderNo?: string
  voiceText: string
}

interface CheckRecord {
  checkId: number
  time: number
  method: string
  result: CheckResult
}

export const checks = records<CheckRecord>('checkId')

/**
 * The facts come last here, so a caller can replace the preset fields. In passed they come first,
 * so there the preset fields win.
 */
const refused = (msg: string, facts: Partial<CheckResult> = {}): CheckResult => ({
  valid: false,
  resultDesc: '禁止通行',
  msg,
  lightColor: 'red',
  voiceText: msg,
  ...facts,
})

interface Found {
  order: Order
  tickets: Ticket[]
}

/** A kind of code that another area knows: a member card, a team, a shop order. */
export type CodeReader = (call: Call, request: CheckRequest) => CheckResult | undefined
/**
 * The order matters, because verify takes the first answer in the list.
 */
export const otherReaders: CodeReader[] = []

const whole = (order: Order | undefined): Found | undefined => order && { order, tickets: order.tickets }

function ofTicket(scope: Scope, ticketNo: string): Found | undefined {
  const order = orderBook(scope).ofTicket(ticketNo)
  return order && { order, tickets: order.tickets.filter((ticket) => ticket.ticketNo === ticketNo) }
}

/** Today's ticket of a person; one that is still good goes before one that is used up. */
function ofPerson(scope: Scope, fits: (order: Order, ticket: Ticket) => boolean): Found | undefined {
  const found = validDays(scope)
    .flatMap((day) => orderBook(scope).ofDay(day))
    .filter((order) => order.payTime)
    .map((order) => ({ order, tickets: order.tickets.filter((ticket) => fits(order, ticket)) }))
    .filter(({ tickets }) => tickets.length > 0)
  // Without an unused ticket the first match is still returned, so that admit can judge it and
  // give a reason, instead of verify reporting that no ticket was found.
  return (
    found.find(({ tickets }) => tickets.some((ticket) => !ticket.refunded && !ticket.usedCount)) ?? found[0]
  )
}

const validDays = (scope: Scope) => [0, -1, -2].map((offset) => scope.day(offset))

function find(scope: Scope, request: CheckRequest): Found | undefined {
  const code = (request.qrcode ?? request.ticketNo ?? '').trim()
  // A code settles the search: when it matches nothing, idNo and phone aren't tried.
  if (code) {
    // When readTicketCode gives no number, the code itself is taken as the number, in upper case.
    // A ticket number yields just that ticket, an order number all tickets of the order.
    const orderNo = readTicketCode(scope, code) ?? code.toUpperCase()
    return ofTicket(scope, orderNo) ?? whole(orderBook(scope).find(orderNo))
  }
  const idNo = request.idNo?.trim().toUpperCase()
  if (idNo) return ofPerson(scope, (_order, ticket) => ticket.holderIdNo === idNo)
  const phone = request.phone?.trim()
  return phone ? ofPerson(scope, (order) => order.buyerPhone === phone) : undefined
}

/** The last day on which an order's tickets open the gate. */
function lastDayOf(scope: Scope, order: Order): string {
  const type = ticketTypes(scope).find(order.ticketTypeId)
  const days = { SINGLE: 1, DAY2: 2, DAY3: 3, DAYS: type?.validityDays ?? 1, YEAR: 365 }[
    type?.validityType ?? 'SINGLE'
  ]
  // Noon leaves room for a clock change, which could otherwise move the result to a neighbouring
  // date. The booked day counts as the first, so a DAY3 ticket booked for the 1st adds 2 days and
  // ends on the 3rd. The sv-SE locale writes year-month-day, which admit can compare as text.
  const last = new Date(`${order.bookDate}T12:00:00`)
  return new Date(last.getTime() + (days - 1) * DAY_MS).toLocaleDateString('sv-SE')
}

/** Lets the holders of an order's tickets in, or says why not. */
export function admit(scope: Scope, { order, tickets }: Found, request: CheckRequest): CheckResult {
  const facts = {
    ticketTypeDesc: order.ticketTypeName,
    holderName: maskName(tickets[0]?.holderName || order.buyerName),
    bookDate: order.bookDate,
    orderNo: order.orderNo,
  }
  const today = scope.day()
  const valid = tickets.filter((ticket) => !ticket.refunded)
  if (!order.payTime) return refused('订单未支付，请先完成支付', facts)
  // After this line valid holds at least one ticket. Math.max below needs that, as it gives
  // -Infinity for an empty list.
  if (!valid.length) return refused('该票已退款，不能入园', facts)
  if (today < order.bookDate) return refused(`未到游玩日期，请于 ${order.bookDate} 入园`, facts)
  if (today > lastDayOf(scope, order)) return refused('该票已过有效期', facts)

  const now = scope.now()
  const usedToday = (ticket: Ticket) =>
    !!ticket.checkTime && timeText(new Date(ticket.checkTime)).startsWith(today)
  // A ticket enters once a day at most: with maxUseCount 3 and usedCount 1 it is let in if that
  // use was yesterday, but not if it was today.
  const entering = valid.filter((ticket) => ticket.usedCount < ticket.maxUseCount && !usedToday(ticket))
  const remain = (list: Ticket[]) => list.reduce((sum, one) => sum + one.maxUseCount - one.usedCount, 0)
  if (!entering.length) {
    const last = Math.max(...valid.map(({ checkTime = 0 }) => checkTime))
    // A repeated scan gets the green answer again without counting another use. At 2999 ms after
    // the entry it is green, at 3000 ms yellow.
    if (now - last < DEBOUNCE_MS) return passed(facts, valid.length, remain(valid))
    return {
      ...facts,
      valid: false,
      resultDesc: '重复核验',
      msg: `该票已于 ${timeText(new Date(last)).slice(11)} 入园`,
      lightColor: 'yellow',
      remain: remain(valid),
      voiceText: '该票已使用，请勿重复入园',
    }
  }

  for (const ticket of entering) {
    ticket.usedCount += 1
    Object.assign(ticket, { checkTime: now, gateId: request.gateId ?? 1, method: request.method })
  }
  // Refunded tickets don't hold the order back, but a single unused one does. A status other than
  // paid is left as it is.
  if (valid.every((ticket) => ticket.usedCount > 0) && order.status === STATUS.paid)
    order.status = STATUS.verified
  // The loop has already counted this entry, so a ticket with 3 uses shows 2 remaining after its
  // first.
  return passed(facts, entering.length, remain(valid))
}

const passed = (facts: Partial<CheckResult>, qty: number, remain: number): CheckResult => ({
  ...facts,
  valid: true,
  resultDesc: '核验通过',
  msg: `${facts.ticketTypeDesc} ${qty} 人，请通行`,
  lightColor: 'green',
  qty,
  remain,
  voiceText: `${facts.ticketTypeDesc}${qty}人，请通行`,
})

function verify(call: Call): CheckResult {
  const { scope } = call
  const request = call.body<CheckRequest>()
  const found = find(scope, request)
  const result = found
    ? admit(scope, found, request)
    : (otherReaders.map((read) => read(call, request)).find(Boolean) ??
      refused('未找到有效票据，请到售票窗口咨询'))
  checks(scope).add({ time: scope.now(), method: request.method, result })
  return result
}

export const checkArea: Area = {
  'POST /api/v1/check/verify': verify,

  'GET /api/v1/check/records': (call) => {
    const { rows = [], total } = paged(checks(call.scope).all().reverse(), call)
    return {
      total,
      rows: rows.map(({ time, result, ...rest }) => ({ ...rest, ...result, time: timeText(new Date(time)) })),
    }
  },

  'GET /api/v1/check/qrcode': fileCall(({ query }) => {
    const size = Math.min(1000, Math.max(80, Number(query.size) || 320))
    return new FileReply(qrPicture(query.content ?? '', size), 'image/png')
  }),
}
