import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import { fromTable } from '../../src/core/records/common'
import type {
  TicketOrder,
  TicketOrderCreated,
  TicketOrderCreateRequest,
  TicketOrderPaid,
  TicketOrderPayRequest,
} from '../../src/core/records/orders'
import { PAY_METHODS, TICKET_ORDER_STATUS } from '../../src/core/records/orders'
import { CARD_KINDS } from '../../src/core/records/tickets'
import type { Area, Call } from '../core/call'
import { paged } from '../core/kept'
import { qrPicture } from '../core/qrPicture'
import { refuse } from '../core/refusal'
import { maskId, maskName, maskPhone } from '../core/visitors'
import { remembered, type Scope } from '../core/world'
import { followTicketExchange } from '../ec/orders/shopOrders'
import { orderBook, payMethodDesc, STATUS, type Order } from './orderBook'
import { giveBack, refundableCent } from '../refunds/refundBook'
import { saleModeOf } from '../saleModes/saleModes'
import { gates, scenicAreas } from '../scenic/scenic'
import { openShiftOf } from '../shifts/shifts'
import { leftOf } from '../stock/stock'
import { categoryDesc, channelName, ticketTypes, validityDesc } from '../tickets/tickets'
import {
  createOrder,
  holdOf,
  isSoldOn,
  lastDayOf,
  needsHolders,
  payOrder,
  readTicketCode,
  ticketCode,
} from './ticketSales'

const timeOf = (time: number | undefined) => (time ? formatDateTime(time) : undefined)

const gateCode = (gateId: number) => `G${String(gateId).padStart(3, '0')}`

const checkedTickets = (order: Order) => order.tickets.filter((ticket) => ticket.usedCount > 0)

/** An order as lists show it; personal data is masked here, not in the client. */
function orderView(scope: Scope, order: Order): TicketOrder {
  const checked = checkedTickets(order)
  const last = checked.reduce(
    (latest, ticket) => ((ticket.checkTime ?? 0) > (latest?.checkTime ?? 0) ? ticket : latest),
    checked[0],
  )
  const gateNames = [...new Set(checked.map(({ gateId }) => gates(scope).find(gateId)?.name ?? ''))].filter(
    Boolean,
  )
  return {
    orderNo: order.orderNo,
    channelName: channelName(order.channel),
    scenicId: order.scenicId,
    scenicName: scenicAreas(scope).find(order.scenicId)?.name ?? '',
    ticketTypeId: order.ticketTypeId,
    ticketTypeName: order.ticketTypeName,
    personCount: order.tickets.length,
    amountCent: order.amountCent,
    amountYuan: yuanOf(order.amountCent),
    refundAmountCent: order.refundedCent,
    payStatus: order.payTime ? 1 : 0,
    payStatusDesc: order.payTime ? '已支付' : '待支付',
    status: order.status,
    statusDesc: fromTable(TICKET_ORDER_STATUS, order.status) ?? '',
    checkCount: checked.length,
    checkGateName: gateNames[0],
    checkGates: gateNames,
    checkTime: timeOf(last?.checkTime),
    checkMethod: last?.method,
    bookDate: order.bookDate,
    slot: order.slot,
    buyerName: maskName(order.buyerName),
    buyerPhone: maskPhone(order.buyerPhone),
    idNo: maskId(order.buyerIdNo),
    createTime: timeOf(order.createTime)!,
    exchanged: !!order.exchangedFor,
    qrcode: order.payTime ? ticketCode(scope, order.orderNo) : undefined,
  }
}

const ticketState = (ticket: Order['tickets'][number]) =>
  ticket.refunded ? '已退款' : ticket.usedCount >= ticket.maxUseCount ? '已核销' : '未使用'

function detailView(scope: Scope, order: Order): TicketOrder & { qrcodeImageBase64?: string } {
  const list = orderView(scope, order)
  const gate = gates(scope)
    .all()
    .find(({ name }) => name === list.checkGateName)
  return {
    ...list,
    checkGateCode: gate && gateCode(gate.gateId),
    checkGateLocation: gate?.location ?? undefined,
    qrcodeImageBase64: list.qrcode && qrPicture(list.qrcode).toString('base64'),
    items: order.tickets.map((ticket) => ({
      ticketNo: ticket.ticketNo,
      ticketTypeName: order.ticketTypeName,
      holderName: maskName(ticket.holderName),
      priceCent: order.priceCent,
      amountCent: order.priceCent,
      usedCount: ticket.usedCount,
      maxUseCount: ticket.maxUseCount,
      checkTime: timeOf(ticket.checkTime),
      checkGateName: gates(scope).find(ticket.gateId)?.name,
      statusDesc: ticketState(ticket),
    })),
    payments: order.payTime
      ? [
          {
            payNo: `P${order.orderNo}`,
            payMethodDesc: payMethodDesc(order.payMethod),
            amountCent: order.amountCent,
            payTime: timeOf(order.payTime),
          },
        ]
      : [],
  }
}

/** Same key, same answer: a repeated press must not sell twice. */
const answeredKeys = remembered(() => new Map<string, string>())

function create(call: Call): TicketOrderCreated {
  const { scope, user, headers } = call
  const request = call.body<TicketOrderCreateRequest>()
  const given = headers.get('idempotency-key') ?? request.idempotencyKey
  const key = given && `${user.userId} ${given}`
  const before = key && answeredKeys(scope).get(key)
  const order = before ? orderBook(scope).find(before)! : createOrder(scope, request, user)
  if (key) answeredKeys(scope).set(key, order.orderNo)
  return { ...pictureOf(scope, order), orderNo: order.orderNo, totalAmountCent: order.amountCent }
}

function pictureOf(scope: Scope, order: Order) {
  const qrcode = ticketCode(scope, order.orderNo)
  return { qrcode, qrcodeImageBase64: qrPicture(qrcode).toString('base64') }
}

function pay({ scope, user, body }: Call): TicketOrderPaid {
  const { orderNo, payMethod, receivedCent } = body<TicketOrderPayRequest>()
  if (!Object.hasOwn(PAY_METHODS, payMethod)) refuse('不支持的支付方式')
  const order = payOrder(scope, orderNo, payMethod, { receivedCent, caller: user })
  return {
    ...pictureOf(scope, order),
    amountCent: order.amountCent,
    bookDate: order.bookDate,
    slot: order.slot,
    items: order.tickets.map(({ ticketNo }) => ({ itemId: ticketNo, ticketNo })),
    saleMode: saleModeOf(scope, order.scenicId, order.bookDate).mode,
    sellTime: timeOf(order.payTime),
    // A card counts from the day on which it is activated.
    validUntil: ticketTypes(scope).find(order.ticketTypeId)?.cardKind ? undefined : lastDayOf(scope, order),
    voiceText: `出票成功，${order.ticketTypeName} ${order.tickets.length} 张，请收好票据`,
  }
}

const has = (text: string | null | undefined, part: string) => !!text && text.includes(part)

/** One search field each, as the counter asks for them. */
const FINDERS: Record<string, (scope: Scope, order: Order, value: string) => boolean> = {
  orderNo: (_scope, order, value) => order.orderNo === value.toUpperCase(),
  ticketNo: (_scope, order, value) => order.tickets.some(({ ticketNo }) => ticketNo === value.toUpperCase()),
  idNo: (_scope, order, value) =>
    order.buyerIdNo === value.toUpperCase() ||
    order.tickets.some(({ holderIdNo }) => holderIdNo === value.toUpperCase()),
  phone: (_scope, order, value) => order.buyerPhone === value,
  name: (_scope, order, value) =>
    has(order.buyerName, value) || order.tickets.some(({ holderName }) => has(holderName, value)),
  qrcode: (scope, order, value) => order.orderNo === readTicketCode(scope, value),
}

/** Only what was asked for is put in order: the book holds some thirty thousand. */
const newestOf = (scope: Scope, wanted: (order: Order) => unknown) =>
  orderBook(scope)
    .orders.filter(wanted)
    .sort((a, b) => b.createTime - a.createTime)

function page(call: Call) {
  const { scope, query } = call
  const { keyword, channel, status, dateFrom, dateTo, checkStatus, checkGate } = query
  const from = dateFrom ? new Date(`${dateFrom}T00:00:00`).getTime() : 0
  const to = dateTo ? new Date(`${dateTo}T23:59:59.999`).getTime() : Infinity
  const gateIds = checkGate
    ? gates(scope)
        .where(
          ({ gateId, name, location }) =>
            gateCode(gateId) === checkGate.toUpperCase() || has(name, checkGate) || has(location, checkGate),
        )
        .map(({ gateId }) => gateId)
    : []
  const found = newestOf(
    scope,
    (order) =>
      order.createTime >= from &&
      order.createTime <= to &&
      (!keyword ||
        has(order.orderNo, keyword.toUpperCase()) ||
        has(order.buyerPhone, keyword) ||
        has(order.buyerName, keyword)) &&
      (!channel || order.channel === channel) &&
      (!status || String(order.status) === status) &&
      (!checkStatus || (checkStatus === 'CHECKED') === checkedTickets(order).length > 0) &&
      (!checkGate || order.tickets.some(({ gateId }) => gateId && gateIds.includes(gateId))),
  )
  const { rows = [], total } = paged(found, call)
  return { rows: rows.map((order) => orderView(scope, order)), total }
}

function myFlow(call: Call) {
  const { scope, user, query } = call
  const { dateFrom = '', dateTo = '', keyword } = query
  const dayOf = (order: Order) => timeOf(order.createTime)!.slice(0, 10)
  const mine = newestOf(scope, (order) => {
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
  const { rows = [], total } = paged(mine, call)
  return {
    rows: rows.map((order) => orderView(scope, order)),
    total,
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

interface ExchangeRequest {
  orderNo: string
  newTicketTypeId: number
  newBookDate?: string | null
  newSlot?: string | null
  payMethod: string
  receivedCent?: number | null
  reason?: string
}

/** Gives the old tickets back in full and sells new ones to the same people. */
function exchange({ scope, user, body, may }: Call) {
  const request = body<ExchangeRequest>()
  if (!may('order:exchange')) refuse('当前账号没有换票权限')
  const old = orderBook(scope).find(request.orderNo) ?? refuse('订单不存在')
  if (checkedTickets(old).length) refuse('已核销的票不可换')
  const backCent = refundableCent(scope, old)
  if (old.status !== STATUS.paid || !backCent) refuse('该订单不能换票')

  // The old tickets are given back first, so that their places and the holders' allowance are free.
  const shiftNo = openShiftOf(scope, user.userId)?.shiftNo
  const reason = request.reason || '窗口换票'
  const tickets = old.tickets.map((ticket) => ({ ...ticket }))
  for (const ticket of old.tickets) ticket.refunded = true
  let fresh: Order
  try {
    fresh = createOrder(
      scope,
      {
        ticketTypeId: request.newTicketTypeId,
        qty: tickets.length,
        certs: tickets
          .filter(({ holderIdNo }) => holderIdNo)
          .map(({ holderName, holderIdNo }) => ({
            name: holderName,
            idNo: holderIdNo,
            phone: old.buyerPhone,
            certType: 'idcard',
          })),
        channel: 'window',
        bookDate: request.newBookDate ?? old.bookDate,
        slot: request.newSlot ?? undefined,
        remark: reason,
      },
      user,
    )
  } finally {
    old.tickets = tickets
  }
  const diffCent = fresh.amountCent - backCent
  if (request.payMethod === 'cash' && diffCent > 0 && (request.receivedCent ?? diffCent) < diffCent) {
    fresh.status = STATUS.cancelled
    refuse('实收现金不足')
  }

  // Only the difference moves, so both sides are booked to where it goes: a drawer holds what it should.
  const payMethod = diffCent > 0 ? request.payMethod : diffCent < 0 ? 'cash' : old.payMethod!
  giveBack(scope, old, { amountCent: backCent, type: 'FULL', reason, shiftNo, payMethod })
  payOrder(scope, fresh.orderNo, payMethod, { caller: user })
  old.exchangedFor = fresh.orderNo
  followTicketExchange(scope, old, fresh)

  const direction = diffCent > 0 ? 'COLLECT_FROM_GUEST' : diffCent < 0 ? 'REFUND_TO_GUEST' : 'EVEN'
  const words = { COLLECT_FROM_GUEST: '请补收', REFUND_TO_GUEST: '请退还游客', EVEN: '' }[direction]
  return {
    oldOrderNo: old.orderNo,
    newOrderNo: fresh.orderNo,
    refundAmountYuan: yuanOf(backCent),
    newAmountYuan: yuanOf(fresh.amountCent),
    diffDirection: direction,
    diffYuan: yuanOf(Math.abs(diffCent)),
    voiceText: `换票成功${words && `，${words} ${yuanOf(Math.abs(diffCent))} 元`}`,
  }
}

export const orderArea: Area = {
  'GET /api/v1/ticket-type/list': ({ scope, query }) => {
    const date = query.date || scope.day()
    const channel = query.channel || 'window'
    return ticketTypes(scope)
      .where(
        (type) =>
          isSoldOn(scope, type, channel) && (!query.scenicId || String(type.scenicId) === query.scenicId),
      )
      .sort((a, b) => a.sortNo - b.sortNo)
      .map((type) => {
        const stockLeft = leftOf(scope, type, date, query.slot)
        return {
          ticketTypeId: type.ticketTypeId,
          name: type.name,
          category: type.category,
          categoryDesc: categoryDesc(type),
          isCard: type.category === 'card',
          cardKind: type.cardKind,
          cardKindDesc: type.cardKind ? CARD_KINDS[type.cardKind] : undefined,
          maxMembers: type.maxMembers,
          priceCent: type.priceCent,
          priceYuan: yuanOf(type.priceCent),
          stockLeft,
          sellable: stockLeft > 0 && date >= scope.day(),
          needRealname: needsHolders(scope, type, date) ? 1 : 0,
          validityTypeDesc: validityDesc(type),
        }
      })
  },

  'POST /api/v1/order/create': create,
  'POST /api/v1/order/pay': pay,
  'GET /api/v1/order/page': page,
  'GET /api/v1/order/my-flow': myFlow,
  'POST /api/v1/order/exchange': exchange,

  'GET /api/v1/order/query': ({ scope, query }) => {
    const [field, value] =
      Object.entries(query).find(([key, text]) => key in FINDERS && text.trim()) ?? refuse('请输入检索内容')
    if (field === 'qrcode' && !readTicketCode(scope, value.trim())) refuse('不是本景区的票面二维码')
    return newestOf(scope, (order) => FINDERS[field]!(scope, order, value.trim()))
      .slice(0, Number(query.limit) || 50)
      .map((order) => orderView(scope, order))
  },

  'GET /api/v1/order/detail': ({ scope, query }) =>
    detailView(scope, orderBook(scope).find(query.orderNo ?? '') ?? refuse('订单不存在')),

  'GET /api/v1/order/idHold': ({ scope, query }) =>
    holdOf(scope, query.idNo ?? '', query.date || scope.day()),

  'GET /api/v1/order/exchange/list': (call) =>
    paged(
      newestOf(call.scope, (order) => order.exchangedFor).map((order) => ({
        ...orderView(call.scope, order),
        newOrderNo: order.exchangedFor,
      })),
      call,
    ),
}
