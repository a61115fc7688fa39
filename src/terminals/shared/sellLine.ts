import { orderApi } from '@/core/api/orders'
import { ticketTypeApi } from '@/core/api/tickets'
import { isRefusal } from '@/core/http'
import { type Cents, formatMoney } from '@/core/lib/money'
import { plainCertNo } from '@/core/lib/typed'
import type { OrderCert, PayMethod, TicketOrder, TicketOrderPaid } from '@/core/records/orders'
import { isCardProduct } from '@/core/records/tickets'
import { failureMessage } from '@/core/use/failure'
import type { useCartStore, SaleLine } from './cart'
import type { WindowSaleResult } from './ticketPage'

/** `payStatus` of a paid order. */
const PAID = 1
/** `status` of a cancelled order. */
const CANCELLED = 5

export type UnsoldStatus =
  /** The service refused the order or the payment. */
  | 'refused'
  /** The order costs more or less than the seller saw, so it was not paid. */
  | 'repriced'
  /** No response arrived: the line may be sold and paid for. */
  | 'unknown'
  /** The checkout stopped before this line was sent. */
  | 'unsent'

/** How the attempt to sell a line ended. */
export type LineOutcome =
  { status: 'sold'; result: WindowSaleResult; voiceText?: string } | { status: UnsoldStatus; error: string }

export const UNKNOWN: LineOutcome = { status: 'unknown', error: '结果未知，请重试确认' }

export interface SellOptions {
  payMethod: PayMethod
  /** Cash received for the whole checkout. Default: the order's sum. */
  receivedCent?: Cents
  remark?: string
  /** The visitor agreed to the use of name and ID number. Missing on terminals that don't ask. */
  consentFlag?: boolean
  withKey: ReturnType<typeof useCartStore>['withKey']
  /** True after the seller has stopped the checkout: orders are then no longer paid. */
  isStopped?: () => boolean
}

const cleanCert = ({ name, idNo, phone, certType }: OrderCert): OrderCert => ({
  name: name.trim(),
  idNo: plainCertNo(idNo),
  phone: phone?.trim(),
  certType: certType || 'idcard',
})

/**
 * Kiosk orders always have holders, so that visitors can enter with their ID card and find their order by it. They
 * have no received sum, because the kiosk counts its cash itself.
 */
const isAtKiosk = ({ channel }: SaleLine) => channel === 'self_kiosk'

/** The content of a line's order. As long as it doesn't change, a retry repeats the same order. */
export const orderContentOf = (line: SaleLine) => ({
  ticketTypeId: line.ticketTypeId,
  qty: line.qty,
  certs: line.needRealname || isAtKiosk(line) ? line.certs.map(cleanCert) : [],
  bookDate: line.bookDate || undefined,
  slot: line.slot || undefined,
})

/**
 * Orders and pays one line, or continues an earlier attempt. An order that exists already is paid and not created
 * again: its unpaid tickets count towards the limit per ID card, so a second order could be refused.
 */
export async function sellLine(line: SaleLine, options: SellOptions): Promise<LineOutcome> {
  const content = JSON.stringify(orderContentOf(line))
  // An order that may be paid stays as it is, even if a card that was read late has changed a holder since.
  if (!line.payment && line.order?.content !== content) {
    const failure = await createOrder(line, content, options)
    if (failure) return failure
  }
  return options.isStopped?.() ? UNKNOWN : payOrder(line, line.order!, options)
}

/** Creates the line's order. Returns the outcome if the order must not be paid now. */
async function createOrder(
  line: SaleLine,
  content: string,
  { withKey, remark, consentFlag }: SellOptions,
): Promise<LineOutcome | undefined> {
  const fields = orderContentOf(line)
  try {
    const order = await withKey(line.key, fields, (key) =>
      orderApi.create({ ...fields, channel: line.channel, consentFlag, idempotencyKey: key, remark }, key),
    )
    Object.assign(line, { order: { ...order, content }, payment: undefined })
    return updatePrice(line, order.totalAmountCent)
  } catch (failure) {
    const sentence = failureMessage(failure, '下单失败')
    if (!isRefusal(failure)) return UNKNOWN
    const error = (await nowNeedsNames(line)) ? '现在需要实名，请填写游客信息' : sentence
    return { status: 'refused', error }
  }
}

export const priceChangeText = (shownCent: Cents, nowCent: Cents): string =>
  `应收已由 ${formatMoney(shownCent)} 调整为 ${formatMoney(nowCent)}，请核对后再收款`

/**
 * Compares the order's sum with the one on the screen: prices can change while tickets are in the cart. If they
 * differ, the line gets the new price, and the seller has to confirm it before the payment.
 */
function updatePrice(line: SaleLine, orderedCent: Cents): LineOutcome | undefined {
  const shownCent = line.qty * line.priceCent
  if (orderedCent === shownCent) return undefined
  line.priceCent = Math.round(orderedCent / line.qty)
  return { status: 'repriced', error: priceChangeText(shownCent, orderedCent) }
}

/** Whether the line needs names only since it was added: its day may have become a real-name day. */
async function nowNeedsNames(line: SaleLine): Promise<boolean> {
  if (line.needRealname) return false
  const types = await ticketTypeApi.onSale({ date: line.bookDate, channel: line.channel }).catch(() => null)
  line.needRealname = types?.find((type) => type.ticketTypeId === line.ticketTypeId)?.needRealname ?? false
  return !!line.needRealname
}

type CreatedOrder = NonNullable<SaleLine['order']>

async function payOrder(
  line: SaleLine,
  order: CreatedOrder,
  { payMethod, receivedCent }: SellOptions,
): Promise<LineOutcome> {
  const wasUnknown = !!line.payment
  // An earlier payment without a response may have succeeded, so exactly the same one is sent again.
  line.payment ??= {
    orderNo: order.orderNo,
    payMethod,
    receivedCent:
      payMethod === 'cash' && !isAtKiosk(line) ? (receivedCent ?? order.totalAmountCent) : undefined,
  }
  try {
    return soldOutcomeOf(line, order, await orderApi.pay(line.payment))
  } catch (error) {
    const sentence = failureMessage(error, '支付失败')
    if (!isRefusal(error)) return UNKNOWN
    // The refusal may mean that the order is paid already, or that it waited too long and was cancelled.
    const current = await orderApi.detail(order.orderNo).catch(() => undefined)
    if (current?.payStatus === PAID) return soldOutcomeOf(line, order, paymentOf(current))
    if (!current && wasUnknown) return UNKNOWN
    line.payment = undefined
    if (current?.status === CANCELLED) line.order = undefined
    return { status: 'refused', error: sentence }
  }
}

/** The fields of a payment's response, from an order that was paid earlier. */
const paymentOf = ({ amountCent, bookDate, slot, items = [] }: TicketOrder): Partial<TicketOrderPaid> => ({
  amountCent,
  bookDate,
  slot,
  items: items.map(({ ticketNo }) => ({ itemId: ticketNo, ticketNo })),
})

const soldOutcomeOf = (line: SaleLine, order: CreatedOrder, paid: Partial<TicketOrderPaid>): LineOutcome => ({
  status: 'sold',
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
