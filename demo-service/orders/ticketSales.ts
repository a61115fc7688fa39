/*
 * Selling tickets: the rules behind the window, the kiosk, the handheld, the visitor app, agencies
 * and outside channels. Everything that they can't decide for themselves is decided here.
 */
import { createHmac, randomBytes } from 'node:crypto'
import { ALL_SLOTS, type OrderCert } from '../../src/core/records/orders'
import { SALE_MODES } from '../../src/core/records/saleModes'
import { issueCard } from '../cards/cardBook'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { isIdNumber, personOf } from '../core/visitors'
import { remembered, type Scope } from '../core/world'
import { saleModeOf } from '../saleModes/saleModeCalendar'
import { requireShift } from '../shifts/shiftBook'
import { findSlot, slotQuota } from '../stock/quotas'
import { closedFor } from '../tenants/tenantBook'
import { authorisedChannels } from '../tickets/channels'
import { channelsOf, ticketTypes, type TypeRecord } from '../tickets/ticketTypes'
import { lastDayOf, orderBook, orderLetter, STATUS, type Order } from './orderBook'
import { orderFor } from './orderCodes'
import { announce, type OrderListener } from './orderNews'

const SOLD_IN_A_SHIFT = ['window', 'handheld']
const PAID_ON_THE_SPOT = [...SOLD_IN_A_SHIFT, 'self_kiosk']
const MOST_TICKETS = 200

export interface SaleRequest {
  ticketTypeId: unknown
  qty: number
  certs?: OrderCert[]
  channel: string
  bookDate?: string
  slot?: string
  remark?: string
  /** When it was sold, if that was earlier, where no network was. */
  time?: number
  /** The shop behind it. */
  source?: string
  /** A group on a travel agency's credit, at the agency's own price for each person. */
  agency?: { agencyId: number; priceCent: number }
  /** Who buys, when that isn't the first holder. */
  buyer?: Pick<Order, 'buyerName' | 'buyerPhone' | 'buyerIdNo'>
}

type DatedSale = SaleRequest & { bookDate: string }

const modeOf = (scope: Scope, type: TypeRecord, date: string) =>
  type.modeOverride ?? saleModeOf(scope, type.scenicId, date).mode

const isCard = (type?: TypeRecord) => type?.category === 'card'

/** A reservation day wants a holder for every ticket, unless the type has a mode of its own; a card always does. */
export const needsHolders = (scope: Scope, type: TypeRecord, date: string): boolean =>
  modeOf(scope, type, date) === 'REALNAME' || type.needRealname === 1 || isCard(type)

export function isSoldOn(scope: Scope, type: TypeRecord, channel: string): boolean {
  // A kiosk or a handheld can't activate a card.
  const limit = isCard(type) ? ['window'] : channelsOf(type)
  const authorised = authorisedChannels(scope, type.scenicId)
  return type.status === 1 && authorised.has(channel) && (!limit.length || limit.includes(channel))
}

/** Strangers get only what anybody could buy at that moment. */
export const strangerListener: OrderListener = {
  wanted(scope, order) {
    const type = ticketTypes(scope).find(order.ticketTypeId)
    // An agency's groups have prices of their own.
    const isPriced = !!order.agencyId || type?.priceCent === order.priceCent
    if (!type || !isPriced || !isSoldOn(scope, type, order.channel)) return
    if (closedFor(scope, '/api/v1/order', null)) return
    const { left } = slotQuota(scope, type, order.bookDate, order.slot || ALL_SLOTS)
    if (left >= order.tickets.length) orderBook(scope).add(order)
  },
}

/** Whoever pays on the spot pays at once, or starts anew: what was declined must not count against them. */
const isLeftUnpaid = ({ status, channel }: Order): boolean =>
  status === STATUS.open && PAID_ON_THE_SPOT.includes(channel)

/** How many tickets an ID number holds for a day, and how many it may hold. */
export function holdOf(scope: Scope, idNo: string, date: string, perCertLimit = limitOn(scope, date)) {
  const heldCount = orderBook(scope)
    .ofDay(date)
    .filter((order) => order.status !== STATUS.cancelled && !isLeftUnpaid(order))
    .flatMap((order) => order.tickets)
    .filter((ticket) => !ticket.refunded && ticket.holderIdNo === idNo).length
  return { heldCount, limit: perCertLimit, remain: Math.max(0, perCertLimit - heldCount) }
}

const limitOn = (scope: Scope, date: string) => saleModeOf(scope, 1, date).perCertLimit

/** Whoever is named counts against the day's allowance, also where nobody has to be. */
function checkHolders(scope: Scope, type: TypeRecord, { bookDate: date, certs = [], qty }: DatedSale): void {
  const required = needsHolders(scope, type, date)
  if (required && certs.length < qty) refuse(`「${type.name}」需要实名，请为每张票填写一位游客`)
  const limit = SALE_MODES[modeOf(scope, type, date)].perCertLimit
  const wanted = new Map<string, number>()
  for (const { name, idNo, certType } of certs.map(tidy).slice(0, qty)) {
    // Kiosks and handhelds send a holder for every ticket.
    if (!required && !idNo) continue
    if (!name?.trim() || !idNo?.trim()) refuse('请填写每位游客的姓名与证件号')
    if ((certType || 'idcard') === 'idcard' && idNo.length === 18 && !isIdNumber(idNo)) {
      refuse(`证件号 ${idNo} 不正确，请核对`)
    }
    wanted.set(idNo, (wanted.get(idNo) ?? 0) + 1)
  }
  for (const [idNo, count] of wanted) {
    if (count > holdOf(scope, idNo, date, limit).remain) {
      refuse(`证件尾号 ${idNo.slice(-4)} 在 ${date} 最多可购 ${limit} 张，已达上限`)
    }
  }
}

/** Makes an order and holds its tickets until it is paid. */
export function createOrder(scope: Scope, request: SaleRequest, caller: Caller | null): Order {
  const sale = { ...request, bookDate: request.bookDate || scope.day() }
  if (sale.bookDate < scope.day()) refuse('游玩日期已过')
  if (PAID_ON_THE_SPOT.includes(sale.channel)) cancelAbandoned(scope, sale)
  if (sale.channel === 'self_kiosk') {
    sale.certs = sale.certs?.map((cert) => named(scope, tidy(cert)))
  }
  return addOrder(scope, { ...sale, slot: checkSale(scope, sale, caller) }, caller)
}

/** Nobody types Chinese at a kiosk: there the number says who it is. */
const named = (scope: Scope, cert: OrderCert): OrderCert =>
  cert.name || !cert.idNo ? cert : { ...cert, name: personOf(cert.idNo, scope.day()).name }

/** Gives back the places of what the same people left unpaid. */
function cancelAbandoned(scope: Scope, { bookDate, certs = [] }: DatedSale): void {
  const idNos = new Set(certs.map((cert) => tidy(cert).idNo).filter(Boolean))
  for (const order of orderBook(scope).ofDay(bookDate)) {
    if (isLeftUnpaid(order) && order.tickets.some(({ holderIdNo }) => idNos.has(holderIdNo)))
      orderBook(scope).cancel(order)
  }
}

/** Refuses what may not be sold; gives the slot in which there is room. */
export function checkSale(scope: Scope, sale: DatedSale, caller: Caller | null): string {
  const { ticketTypeId, qty, channel, bookDate, slot, time = scope.now() } = sale
  const type = ticketTypes(scope).get(ticketTypeId)
  if (!Number.isInteger(qty) || qty < 1 || qty > MOST_TICKETS) refuse('张数不正确')
  if (!isSoldOn(scope, type, channel)) refuse(`「${type.name}」当前不在该渠道销售`)
  if (SOLD_IN_A_SHIFT.includes(channel) && caller) requireShift(scope, caller)
  checkHolders(scope, type, sale)
  return findSlot(scope, type, { date: bookDate, qty, slot, time })
}

const tidy = (cert: OrderCert): OrderCert => ({ ...cert, idNo: cert.idNo?.trim().toUpperCase() })

/** Writes an order down that may be sold, or was sold already where no network was. */
export function addOrder(
  scope: Scope,
  request: DatedSale & { slot: string; orderNo?: string },
  caller: Caller | null,
): Order {
  const type = ticketTypes(scope).get(request.ticketTypeId)
  const { channel, qty, bookDate, slot, agency, remark, source, buyer } = request
  // Whoever is signed in at a counter sells; only the visitor's own phone buys.
  const visitor = channel === 'self' ? caller : undefined
  const certs = (request.certs ?? []).map(tidy)
  const people = Array.from({ length: qty }, (_, i) => certs[i] ?? {})
  const orderNo = request.orderNo ?? orderBook(scope).nextNumber(orderLetter(channel))
  const order = orderFor(type, people, {
    ...{ orderNo, channel, bookDate, slot, remark, source, ...agency, userId: caller?.userId },
    ...{ createTime: scope.now(), status: STATUS.open },
  })
  order.buyerName ||= visitor?.realName ?? ''
  order.buyerPhone ||= visitor?.phone ?? ''
  return orderBook(scope).add(Object.assign(order, buyer))
}

/** Whether an order's tickets open the gate on a day. Member cards are checked by their own rules. */
export const isValidOn = (scope: Scope, order: Order, day: string): boolean =>
  !!order.payTime &&
  order.bookDate <= day &&
  day <= lastDayOf(order) &&
  !isCard(ticketTypes(scope).find(order.ticketTypeId))

/** Takes the payment of an order; a second time it only answers again. */
export function payOrder(
  scope: Scope,
  orderNo: string,
  payMethod: string,
  { receivedCent, caller }: { receivedCent?: number; caller?: Caller | null } = {},
): Order {
  const order = orderBook(scope).find(orderNo) ?? refuse('订单不存在')
  if (order.payTime) return order
  if (order.status === STATUS.cancelled) refuse('订单超时未支付，已自动取消，请重新下单')
  if (payMethod === 'cash' && (receivedCent ?? order.amountCent) < order.amountCent) refuse('实收现金不足')
  const shift = SOLD_IN_A_SHIFT.includes(order.channel) && caller ? requireShift(scope, caller) : undefined
  orderBook(scope).markPaid(order, { payMethod, shiftNo: shift?.shiftNo })
  if (isCard(ticketTypes(scope).find(order.ticketTypeId))) issueCards(scope, order, caller)
  announce('paid', scope, order)
  return order
}

/** A sold card product is a member card, not yet activated, whose number stands on the ticket. */
function issueCards(scope: Scope, order: Order, caller?: Caller | null): void {
  for (const ticket of order.tickets) {
    const card = issueCard(
      scope,
      {
        cardProductId: order.ticketTypeId,
        memberName: ticket.holderName,
        memberPhone: order.buyerPhone,
        certNo: ticket.holderIdNo,
        saleChannel: 'window',
        issueMode: 'OFFLINE',
        orderNo: order.orderNo,
      },
      { operatorName: caller?.realName },
    )
    ticket.ticketNo = card.cardNo
  }
}

const codeKey = remembered(() => randomBytes(16))

const signed = (scope: Scope, orderNo: string) =>
  createHmac('sha256', codeKey(scope)).update(orderNo).digest('base64url').slice(0, 12)

/** What the QR code on a ticket says. */
export const ticketCode = (scope: Scope, orderNo: string): string =>
  `TP1.${orderNo}.${signed(scope, orderNo)}`

/** The order number of a ticket's QR code, when this park signed it. */
export function readTicketCode(scope: Scope, content: string): string | undefined {
  const [mark, orderNo, signature] = content.split('.')
  return mark === 'TP1' && orderNo && signature === signed(scope, orderNo) ? orderNo : undefined
}
