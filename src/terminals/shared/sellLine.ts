import { orderApi } from '@/core/api/orders'
import { ticketTypeApi } from '@/core/api/tickets'
import { isRefusal } from '@/core/http'
import { type Cents, formatMoney } from '@/core/lib/money'
import { plainCertNo } from '@/core/lib/typed'
import type { OrderCert, PayMethod, TicketOrder, TicketOrderPaid } from '@/core/records/orders'
import { isCardProduct } from '@/core/records/tickets'
import { failureSentence } from '@/core/use/failure'
import type { useCartStore, SaleLine } from './cart'
import type { WindowSaleResult } from './ticketPage'

const CANCELLED = 5

/** Why a line is still unsold after its turn. */
export type Unsold =
  /** The service said no. */
  | 'refused'
  /** The order costs another sum than the seller saw, and was not paid. */
  | 'repriced'
  /** Nobody answered: it may be sold, and paid for. */
  | 'unknown'
  /** The checkout ended before it. */
  | 'unsent'

export type LineEnd =
  { end: 'sold'; result: WindowSaleResult; voiceText?: string } | { end: Unsold; error: string }

export const UNKNOWN: LineEnd = { end: 'unknown', error: '结果未知，请重试确认' }

export interface Selling {
  payMethod: PayMethod
  /** Cash of the whole checkout; left out, the order's own sum. */
  receivedCent?: Cents
  remark?: string
  /** The visitor agreed to the use of name and number, where somebody asked. */
  consentFlag?: boolean
  withKey: ReturnType<typeof useCartStore>['withKey']
  /** Nothing more may be paid for once the seller has stopped. */
  isStopped?: () => boolean
}

const trimmed = ({ name, idNo, phone, certType }: OrderCert): OrderCert => ({
  name: name.trim(),
  idNo: plainCertNo(idNo),
  phone: phone?.trim(),
  certType: certType || 'idcard',
})

/**
 * At a kiosk every visitor gives a number, by which the ticket is picked up and the gate opens. Its cash box
 * counts the money itself.
 */
const isAtKiosk = ({ channel }: SaleLine) => channel === 'self_kiosk'

/** What is ordered. As long as this is the same, a repeated order is the same order. */
export const orderedBy = (line: SaleLine) => ({
  ticketTypeId: line.ticketTypeId,
  qty: line.qty,
  certs: line.needRealname || isAtKiosk(line) ? line.certs.map(trimmed) : [],
  bookDate: line.bookDate || undefined,
  slot: line.slot || undefined,
})

/**
 * Orders and pays one line, and goes on where an earlier try ended. An order that stands is paid and not
 * made again: the visitor's own unpaid tickets would count against the ID card.
 */
export async function sellLine(line: SaleLine, selling: Selling): Promise<LineEnd> {
  const content = JSON.stringify(orderedBy(line))
  // What may be paid for is asked for as it was: a card that was looked up late may have changed its holder since.
  if (!line.payment && line.order?.content !== content) {
    const hindrance = await makeOrder(line, content, selling)
    if (hindrance) return hindrance
  }
  return selling.isStopped?.() ? UNKNOWN : payOrder(line, line.order!, selling)
}

/** Gives what keeps the new order from being paid. */
async function makeOrder(
  line: SaleLine,
  content: string,
  { withKey, remark, consentFlag }: Selling,
): Promise<LineEnd | undefined> {
  const wanted = orderedBy(line)
  try {
    const order = await withKey(line.key, wanted, (key) =>
      orderApi.create({ ...wanted, channel: line.channel, consentFlag, idempotencyKey: key, remark }, key),
    )
    Object.assign(line, { order: { ...order, content }, payment: undefined })
    return takePrice(line, order.totalAmountCent)
  } catch (error) {
    const sentence = failureSentence(error, '下单失败')
    if (!isRefusal(error)) return UNKNOWN
    return { end: 'refused', error: (await asksForNames(line)) ? '现在需要实名，请填写游客信息' : sentence }
  }
}

export const newSum = (shownCent: Cents, nowCent: Cents): string =>
  `应收已由 ${formatMoney(shownCent)} 调整为 ${formatMoney(nowCent)}，请核对后再收款`

/** The office changes prices while tickets wait in the cart. Nobody pays another sum than the one shown. */
function takePrice(line: SaleLine, orderedCent: Cents): LineEnd | undefined {
  const shownCent = line.qty * line.priceCent
  if (orderedCent === shownCent) return undefined
  line.priceCent = Math.round(orderedCent / line.qty)
  return { end: 'repriced', error: newSum(shownCent, orderedCent) }
}

/** The day can have become a real-name day while the tickets waited in the cart. */
async function asksForNames(line: SaleLine): Promise<boolean> {
  if (line.needRealname) return false
  const types = await ticketTypeApi.onSale({ date: line.bookDate, channel: line.channel }).catch(() => null)
  line.needRealname = types?.find((type) => type.ticketTypeId === line.ticketTypeId)?.needRealname ?? false
  return !!line.needRealname
}

type StandingOrder = NonNullable<SaleLine['order']>

async function payOrder(
  line: SaleLine,
  order: StandingOrder,
  { payMethod, receivedCent }: Selling,
): Promise<LineEnd> {
  const wasUnknown = !!line.payment
  // A payment without an answer may have gone through: only the same one can be asked for again.
  line.payment ??= {
    orderNo: order.orderNo,
    payMethod,
    receivedCent:
      payMethod === 'cash' && !isAtKiosk(line) ? (receivedCent ?? order.totalAmountCent) : undefined,
  }
  try {
    return sold(line, order, await orderApi.pay(line.payment))
  } catch (error) {
    const sentence = failureSentence(error, '支付失败')
    if (!isRefusal(error)) return UNKNOWN
    // The refusal may mean that the order is paid already, or that it waited too long and was cancelled.
    const now = await orderApi.detail(order.orderNo).catch(() => undefined)
    if (now?.payStatus === 1) return sold(line, order, paidBefore(now))
    if (!now && wasUnknown) return UNKNOWN
    line.payment = undefined
    if (now?.status === CANCELLED) line.order = undefined
    return { end: 'refused', error: sentence }
  }
}

const paidBefore = ({ amountCent, bookDate, slot, items = [] }: TicketOrder): Partial<TicketOrderPaid> => ({
  amountCent,
  bookDate,
  slot,
  items: items.map(({ ticketNo }) => ({ itemId: ticketNo, ticketNo })),
})

const sold = (line: SaleLine, order: StandingOrder, paid: Partial<TicketOrderPaid>): LineEnd => ({
  end: 'sold',
  voiceText: paid.voiceText,
  result: {
    orderNo: order.orderNo,
    ticketTypeName: line.name,
    isCard: isCardProduct(line),
    cardKindDesc: line.cardKindDesc,
    qty: line.qty,
    amountCent: paid.amountCent ?? order.totalAmountCent,
    bookDate: paid.bookDate || line.bookDate,
    slot: paid.slot || line.slot,
    qrcode: paid.qrcode || order.qrcode,
    qrcodeImageBase64: paid.qrcodeImageBase64 || order.qrcodeImageBase64,
    items: paid.items ?? [],
    saleMode: paid.saleMode,
    sellTime: paid.sellTime,
    validUntil: paid.validUntil,
  },
})
