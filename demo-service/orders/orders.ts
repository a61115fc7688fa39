/*
 * Serves the requests about ticket orders: selling, paying, exchanging, searching and showing
 * them. `orderArea` ties each route to its handler and to the roles or permissions that may call
 * it. A sale takes two requests: `create` stores an order and returns its number, and `pay` needs
 * that number. The handlers check what depends on the caller, leave the rules of a sale to
 * `createOrder` and `payOrder`, and answer searches through `orderView`, which masks personal
 * data.
 */
import { yuanOf } from '../../src/core/lib/money'
import { PAY_METHODS, type TicketOrderCreated, type TicketOrderPaid } from '../../src/core/records/orders'
import { COUNTER_ROLES, SELLER_ROLES } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { cents, day, objectOf, id, arrayOf, oneOf, optional, withMessage, text, integer } from '../core/input'
import { paged } from '../core/lists'
import { once } from '../core/once'
import { qrPicture } from '../core/qrPicture'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { ticketOrdersOf } from '../ec/orders/shopOrders'
import { saleModeOf } from '../saleModes/saleModeCalendar'
import { gates } from '../scenic/scenicAreas'
import { ticketTypes } from '../tickets/ticketTypes'
import { exchange } from './exchange'
import { holder } from './holders'
import { checkedTickets, lastDayOf, orderBook, type Order } from './orderBook'
import { detailView, gateCode, orderView, timeOf } from './orderViews'
import { createOrder, purchaseLimitOf, payOrder, readTicketCode, ticketCode } from './ticketSales'

/**
 * The shape that `read` demands of a sale. The quantity starts at 1. Holders, day, slot and remark
 * may be missing, so `createOrder` has to cope without them.
 */
const sale = {
  ticketTypeId: id,
  qty: withMessage('张数不正确', integer(1)),
  certs: optional(arrayOf(objectOf(holder))),
  channel: text(20),
  bookDate: withMessage('游玩日期不正确', optional(day)),
  slot: optional(text(40)),
  remark: optional(text(200)),
}

function create({ scope, user, read }: Call): TicketOrderCreated {
  const request = read(sale)
  // The client sends the channel itself, so it is compared with the role before `createOrder`
  // stores anything.
  if (user.roleCode === 'KIOSK' && request.channel !== 'self_kiosk') refuse('自助机只能在自助机渠道售票')
  const order = createOrder(scope, request, user)
  return { ...pictureOf(scope, order), orderNo: order.orderNo, totalAmountCent: order.amountCent }
}

/**
 * Creating and paying both answer with this code, which is derived from the order number alone
 * within a scope.
 */
function pictureOf(scope: Scope, order: Order) {
  const qrcode = ticketCode(scope, order.orderNo)
  return { qrcode, qrcodeImageBase64: qrPicture(qrcode).toString('base64') }
}

const payment = {
  orderNo: text(40),
  payMethod: withMessage('不支持的支付方式', oneOf(PAY_METHODS)),
  receivedCent: optional(cents),
}

function pay({ scope, user, read }: Call): TicketOrderPaid {
  const { orderNo, payMethod, receivedCent } = read(payment)
  // Refuses before `payOrder` runs, so the order isn't touched and can still be paid in another
  // way.
  if (payMethod === 'card') refuse('没有指定会员卡，未扣款，请换其他方式收款')
  const order = payOrder(scope, orderNo, payMethod, { receivedCent, caller: user })
  return {
    ...pictureOf(scope, order),
    amountCent: order.amountCent,
    bookDate: order.bookDate,
    slot: order.slot,
    items: order.tickets.map(({ ticketNo }) => ({ itemId: ticketNo, ticketNo })),
    saleMode: saleModeOf(scope, order.scenicId, order.bookDate).mode,
    sellTime: timeOf(order.payTime),
    // The validity of a member card begins only with its activation.
    validUntil: ticketTypes(scope).find(order.ticketTypeId)?.cardKind ? undefined : lastDayOf(order),
    voiceText: `出票成功，${order.ticketTypeName} ${order.tickets.length} 张，请收好票据`,
  }
}

const contains = (text: string | null | undefined, part: string) => !!text && text.includes(part)

/** How each search field of the counter finds orders. */
const FINDERS: Record<string, (scope: Scope, order: Order, value: string) => boolean> = {
  // The order number has to match as a whole here, while the keyword of `page` also accepts a part
  // of it.
  orderNo: (scope, order, value) => ticketOrdersOf(scope, value.toUpperCase()).includes(order.orderNo),
  ticketNo: (_scope, order, value) => order.tickets.some(({ ticketNo }) => ticketNo === value.toUpperCase()),
  idNo: (_scope, order, value) =>
    order.buyerIdNo === value.toUpperCase() ||
    order.tickets.some(({ holderIdNo }) => holderIdNo === value.toUpperCase()),
  phone: (_scope, order, value) => order.buyerPhone === value,
  name: (_scope, order, value) =>
    contains(order.buyerName, value) || order.tickets.some(({ holderName }) => contains(holderName, value)),
  qrcode: (scope, order, value) => order.orderNo === readTicketCode(scope, value),
}

/** Matching orders, the newest first. Filters before it sorts, because there are some 30,000 orders. */
const newestOf = (scope: Scope, isWanted: (order: Order) => unknown) =>
  orderBook(scope)
    .orders.filter(isWanted)
    .sort((a, b) => b.createTime - a.createTime)

function page(call: Call) {
  const { scope, query } = call
  const { keyword, channel, status, dateFrom, dateTo, checkStatus, checkGate } = query
  // Both bounds are local times. A missing one becomes 0 or Infinity, so the comparison below
  // needs no special case, and the last day counts to its final millisecond.
  const from = dateFrom ? new Date(`${dateFrom}T00:00:00`).getTime() : 0
  const to = dateTo ? new Date(`${dateTo}T23:59:59.999`).getTime() : Infinity
  // Accepts a whole gate code in either case, such as `g002`, or a part of the name or location.
  // If no gate matches, the list stays empty and no order passes the gate filter.
  const gateIds = checkGate
    ? gates(scope)
        .where(
          ({ gateId, name, location }) =>
            gateCode(gateId) === checkGate.toUpperCase() ||
            contains(name, checkGate) ||
            contains(location, checkGate),
        )
        .map(({ gateId }) => gateId)
    : []
  const numbers = keyword ? ticketOrdersOf(scope, keyword.trim().toUpperCase()) : []
  // A filter that is missing or empty lets the order pass. For `checkStatus`, `CHECKED` wants at
  // least one checked ticket, and another value wants none.
  const isWanted = (order: Order) =>
    order.createTime >= from &&
    order.createTime <= to &&
    (!keyword ||
      numbers.some((number) => contains(order.orderNo, number)) ||
      contains(order.buyerPhone, keyword) ||
      contains(order.buyerName, keyword)) &&
    (!channel || order.channel === channel) &&
    (!status || String(order.status) === status) &&
    (!checkStatus || (checkStatus === 'CHECKED') === checkedTickets(order).length > 0) &&
    (!checkGate || order.tickets.some(({ gateId }) => gateId && gateIds.includes(gateId)))
  return paged(newestOf(scope, isWanted), call, (order) => orderView(scope, order))
}

function myOrders(call: Call) {
  const { scope, user, query } = call
  const { dateFrom = '', dateTo = '', keyword } = query
  // The first ten characters are the day, which is compared as text with `dateFrom` and `dateTo`.
  const dayOf = (order: Order) => timeOf(order.createTime)!.slice(0, 10)
  const mine = newestOf(scope, (order) => {
    // Leaves out unpaid orders, because the sums below count money that was taken.
    if (order.userId !== user.userId || !order.payTime) return false
    const day = dayOf(order)
    return (
      (!dateFrom || day >= dateFrom) &&
      (!dateTo || day <= dateTo) &&
      (!keyword || order.orderNo.includes(keyword.toUpperCase()))
    )
  })
  const sale = mine.reduce((sum, order) => sum + order.amountCent, 0)
  const refunded = mine.reduce((sum, order) => sum + order.refundedCent, 0)
  // The summary covers all of `mine`, not just the page shown. Without `dateFrom` it begins on the
  // day of the oldest order, which comes last in this sorting. With no orders it falls back to
  // today.
  return {
    ...paged(mine, call, (order) => orderView(scope, order)),
    summary: {
      orderCount: mine.length,
      ticketCount: mine.reduce((sum, order) => sum + order.tickets.length, 0),
      saleAmountYuan: yuanOf(sale),
      refundAmountYuan: yuanOf(refunded),
      netAmountYuan: yuanOf(sale - refunded),
      exchangeCount: mine.filter((order) => order.exchangedFor).length,
      dateFrom: dateFrom || (mine.length ? dayOf(mine.at(-1)!) : scope.day()),
      dateTo: dateTo || scope.day(),
    },
  }
}

function find({ scope, user, query }: Call) {
  // Uses the first parameter that is a search field and isn't blank; others, such as `limit`, are
  // passed over. `Object.hasOwn` keeps inherited names such as `toString` from counting as a
  // field.
  const [field, value] =
    Object.entries(query).find(([key, text]) => Object.hasOwn(FINDERS, key) && text.trim()) ??
    refuse('请输入检索内容')
  if (user.roleCode === 'KIOSK' && !['idNo', 'phone'].includes(field)) refuse('请用证件号或订票手机号查询')
  // Without this check an unreadable code would give an empty list instead of a reason.
  if (field === 'qrcode' && !readTicketCode(scope, value.trim())) refuse('不是本景区的票面二维码')
  // Cuts after sorting, so the newest orders remain, and builds views for those alone. A limit
  // that is missing, 0 or not a number becomes 50.
  return newestOf(scope, (order) => FINDERS[field]!(scope, order, value.trim()))
    .slice(0, Number(query.limit) || 50)
    .map((order) => orderView(scope, order))
}

/**
 * `once` wraps the two requests that make new orders, so that a repeated one doesn't sell again.
 * Repeated payments are left to `payOrder`.
 */
export const orderArea: Area = {
  ...allow([...SELLER_ROLES, 'KIOSK'], {
    'POST /api/v1/order/create': once(create),
    'POST /api/v1/order/pay': pay,
  }),
  'POST /api/v1/order/exchange': allow('order:exchange', once(exchange)),
  'GET /api/v1/order/page': allow(['menu:order:list', 'menu:order'], page),
  ...allow([...COUNTER_ROLES, 'KIOSK', 'menu:order:list', 'menu:order:refund'], {
    'GET /api/v1/order/query': find,
    'GET /api/v1/order/detail': ({ scope, query }) =>
      detailView(scope, orderBook(scope).find(query.orderNo ?? '') ?? refuse('订单不存在')),
    'GET /api/v1/order/idHold': ({ scope, query }) =>
      purchaseLimitOf(scope, query.idNo ?? '', query.date || scope.day()),
  }),
  'GET /api/v1/order/my-flow': allow(COUNTER_ROLES, myOrders),
}
