/*
 * The rules for selling tickets, shared by all channels: window, kiosk, handheld, visitor app, agencies and external
 * platforms. All of them are checked here, whatever a client has checked before.
 */
import { createHmac, randomBytes } from 'node:crypto'
import { ALL_SLOTS, type OrderCert } from '../../src/core/records/orders'
import { SALE_MODES } from '../../src/core/records/saleModes'
import { issueCard } from '../cards/cardBook'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { isIdNumber, personOf } from '../core/visitors'
import { perScope, type Scope } from '../core/world'
import { saleModeOf } from '../saleModes/saleModeCalendar'
import { requireShift } from '../shifts/shiftBook'
import { findSlot, slotQuota } from '../stock/quotas'
import { whyClosed } from '../tenants/tenantBook'
import { authorisedChannels } from '../tickets/channels'
import { channelsOf, ticketTypes, type TypeRecord } from '../tickets/ticketTypes'
import { lastDayOf, orderBook, orderLetter, STATUS, type Order } from './orderBook'
import { orderFor } from './orderCodes'
import { notifyOrderListeners, type OrderListener } from './orderEvents'

const SOLD_IN_A_SHIFT = ['window', 'handheld']
const PAID_ON_THE_SPOT = [...SOLD_IN_A_SHIFT, 'self_kiosk']
const MAX_TICKETS = 200

export interface SaleRequest {
  ticketTypeId: unknown
  qty: number
  certs?: OrderCert[]
  channel: string
  bookDate?: string
  slot?: string
  remark?: string
  /** When it was sold; only for sales that were made offline. */
  time?: number
  /** "shop" for tickets that are sold through the visitor app's shop. */
  source?: string
  /** Only for groups: the travel agency that pays, and its price for each person. */
  agency?: { agencyId: number; priceCent: number }
  /** The buyer, if it isn't the first holder. */
  buyer?: Pick<Order, 'buyerName' | 'buyerPhone' | 'buyerIdNo'>
}

type DatedSale = SaleRequest & { bookDate: string }

const modeOf = (scope: Scope, type: TypeRecord, date: string) =>
  type.modeOverride ?? saleModeOf(scope, type.scenicId, date).mode

const isCard = (type?: TypeRecord) => type?.category === 'card'

/**
 * Whether every ticket needs a holder: on real-name days, for real-name types and for member cards. A type can have a
 * sale mode of its own, which then counts instead of the day's.
 */
export const needsHolders = (scope: Scope, type: TypeRecord, date: string): boolean =>
  modeOf(scope, type, date) === 'REALNAME' || type.needRealname === 1 || isCard(type)

export function isSoldOn(scope: Scope, type: TypeRecord, channel: string): boolean {
  // Member cards are only sold at windows, because kiosks and handhelds can't activate them.
  const limit = isCard(type) ? ['window'] : channelsOf(type)
  const authorised = authorisedChannels(scope, type.scenicId)
  return type.status === 1 && authorised.has(channel) && (!limit.length || limit.includes(channel))
}

/** Adds a simulated order only if its tickets are really on sale and in stock at that moment. */
export const simulatedSalesListener: OrderListener = {
  attempted(scope, order) {
    const type = ticketTypes(scope).find(order.ticketTypeId)
    // An agency's groups have prices of their own.
    const isPriced = !!order.agencyId || type?.priceCent === order.priceCent
    if (!type || !isPriced || !isSoldOn(scope, type, order.channel)) return
    if (whyClosed(scope, '/api/v1/order', null)) return
    const { left } = slotQuota(scope, type, order.bookDate, order.slot || ALL_SLOTS)
    if (left >= order.tickets.length) orderBook(scope).add(order)
  },
}

/**
 * Whether an on-site sale was never paid. Buyers there pay at once, so its payment was declined. It must not count
 * against their limit when they buy again.
 */
const isLeftUnpaid = ({ status, channel }: Order): boolean =>
  status === STATUS.open && PAID_ON_THE_SPOT.includes(channel)

/** How many tickets an ID number holds for a day, and how many it may hold. */
export function purchaseLimitOf(
  scope: Scope,
  idNo: string,
  date: string,
  perCertLimit = limitOn(scope, date),
) {
  const heldCount = orderBook(scope)
    .ofDay(date)
    .filter((order) => order.status !== STATUS.cancelled && !isLeftUnpaid(order))
    .flatMap((order) => order.tickets)
    .filter((ticket) => !ticket.refunded && ticket.holderIdNo === idNo).length
  return { heldCount, limit: perCertLimit, remain: Math.max(0, perCertLimit - heldCount) }
}

const limitOn = (scope: Scope, date: string) => saleModeOf(scope, 1, date).perCertLimit

/** Checks the holders and their daily limit. Holders count against it even where they are optional. */
function checkHolders(scope: Scope, type: TypeRecord, { bookDate: date, certs = [], qty }: DatedSale): void {
  const required = needsHolders(scope, type, date)
  if (required && certs.length < qty) refuse(`「${type.name}」需要实名，请为每张票填写一位游客`)
  const limit = SALE_MODES[modeOf(scope, type, date)].perCertLimit
  const countByIdNo = new Map<string, number>()
  for (const { name, idNo, certType } of certs.map(withCleanIdNo).slice(0, qty)) {
    // Kiosks and handhelds send a holder for every ticket, which is empty where none is needed.
    if (!required && !idNo) continue
    if (!name?.trim() || !idNo?.trim()) refuse('请填写每位游客的姓名与证件号')
    const isIdCard = (certType || 'idcard') === 'idcard' && idNo.length === 18
    if (isIdCard && !isIdNumber(idNo)) {
      refuse(`证件号 ${idNo} 不正确，请核对`)
    }
    countByIdNo.set(idNo, (countByIdNo.get(idNo) ?? 0) + 1)
  }
  for (const [idNo, count] of countByIdNo) {
    if (count > purchaseLimitOf(scope, idNo, date, limit).remain) {
      refuse(`证件尾号 ${idNo.slice(-4)} 在 ${date} 最多可购 ${limit} 张，已达上限`)
    }
  }
}

/** Creates an order and reserves its tickets until it is paid. */
export function createOrder(scope: Scope, request: SaleRequest, caller: Caller | null): Order {
  const sale = { ...request, bookDate: request.bookDate || scope.day() }
  if (sale.bookDate < scope.day()) refuse('游玩日期已过')
  if (PAID_ON_THE_SPOT.includes(sale.channel)) cancelAbandoned(scope, sale)
  if (sale.channel === 'self_kiosk') {
    sale.certs = sale.certs?.map((cert) => withName(scope, withCleanIdNo(cert)))
  }
  return addOrder(scope, { ...sale, slot: checkSale(scope, sale, caller) }, caller)
}

/** Kiosks send no names, because visitors can't type Chinese there. The ID number gives the name. */
const withName = (scope: Scope, cert: OrderCert): OrderCert =>
  cert.name || !cert.idNo ? cert : { ...cert, name: personOf(cert.idNo, scope.day()).name }

/** Cancels on-site orders that the same people left unpaid, which releases their tickets. */
function cancelAbandoned(scope: Scope, { bookDate, certs = [] }: DatedSale): void {
  const idNos = new Set(certs.map((cert) => withCleanIdNo(cert).idNo).filter(Boolean))
  for (const order of orderBook(scope).ofDay(bookDate)) {
    if (isLeftUnpaid(order) && order.tickets.some(({ holderIdNo }) => idNos.has(holderIdNo)))
      orderBook(scope).cancel(order)
  }
}

/** Refuses a sale that breaks a rule. Returns the slot in which the tickets are available. */
export function checkSale(scope: Scope, sale: DatedSale, caller: Caller | null): string {
  const { ticketTypeId, qty, channel, bookDate, slot, time = scope.now() } = sale
  const type = ticketTypes(scope).get(ticketTypeId)
  if (!Number.isInteger(qty) || qty < 1 || qty > MAX_TICKETS) refuse('张数不正确')
  if (!isSoldOn(scope, type, channel)) refuse(`「${type.name}」当前不在该渠道销售`)
  if (SOLD_IN_A_SHIFT.includes(channel) && caller) requireShift(scope, caller)
  checkHolders(scope, type, sale)
  return findSlot(scope, type, { date: bookDate, qty, slot, time })
}

const withCleanIdNo = (cert: OrderCert): OrderCert => ({ ...cert, idNo: cert.idNo?.trim().toUpperCase() })

/** Stores an order that `checkSale` has accepted, or that was already sold offline. */
export function addOrder(
  scope: Scope,
  request: DatedSale & { slot: string; orderNo?: string },
  caller: Caller | null,
): Order {
  const type = ticketTypes(scope).get(request.ticketTypeId)
  const { channel, qty, bookDate, slot, agency, remark, source, buyer } = request
  // Only in the visitor app is the signed-in user the buyer. Elsewhere it is the seller.
  const visitor = channel === 'self' ? caller : undefined
  const certs = (request.certs ?? []).map(withCleanIdNo)
  const people = Array.from({ length: qty }, (_, index) => certs[index] ?? {})
  const orderNo = request.orderNo ?? orderBook(scope).nextNumber(orderLetter(channel))
  const order = orderFor(type, people, {
    orderNo,
    channel,
    bookDate,
    slot,
    remark,
    source,
    ...agency,
    userId: caller?.userId,
    createTime: scope.now(),
    status: STATUS.open,
  })
  order.buyerName ||= visitor?.realName ?? ''
  order.buyerPhone ||= visitor?.phone ?? ''
  return orderBook(scope).add(Object.assign(order, buyer))
}

/** Whether an order's tickets are valid on a day. Member cards have rules of their own. */
export const isValidOn = (scope: Scope, order: Order, day: string): boolean =>
  !!order.payTime &&
  order.bookDate <= day &&
  day <= lastDayOf(order) &&
  !isCard(ticketTypes(scope).find(order.ticketTypeId))

/** Marks an order as paid. When it is paid already, only returns it. */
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
  notifyOrderListeners('paid', scope, order)
  return order
}

/** Issues a member card for each ticket of a card product. The ticket gets the number of the card. */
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

const codeKey = perScope(() => randomBytes(16))

const signatureOf = (scope: Scope, orderNo: string) =>
  createHmac('sha256', codeKey(scope)).update(orderNo).digest('base64url').slice(0, 12)

/** The content of a ticket's QR code. */
export const ticketCode = (scope: Scope, orderNo: string): string =>
  `TP1.${orderNo}.${signatureOf(scope, orderNo)}`

/** The order number in a ticket's QR code. Undefined when this park didn't sign the code. */
export function readTicketCode(scope: Scope, content: string): string | undefined {
  const [mark, orderNo, signature] = content.split('.')
  return mark === 'TP1' && orderNo && signature === signatureOf(scope, orderNo) ? orderNo : undefined
}
