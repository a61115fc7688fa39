import { orderApi } from '@/core/api/orders'
import { isRefusal } from '@/core/http'
import { centsOf, yuanOf } from '@/core/lib/money'
import { plainCertNo } from '@/core/lib/typed'
import type { OrderCert, PayMethod, TicketOrderCreateRequest } from '@/core/records/orders'
import { isCardProduct } from '@/core/records/tickets'
import { failureSentence } from '@/core/use/failure'
import type { useCartStore, WindowCartLine } from '../shared/cart'
import type { WindowSaleResult } from '../shared/ticketPage'

/** What every window says of an ID card; the service decides by the day's own limit. */
export const TICKETS_PER_ID = 3

const ID_LENGTHS = [18, 15]

export interface CheckoutForm {
  method: PayMethod
  /** Cash, as typed. */
  receivedYuan?: number | null
  remark: string
  /** The visitor agreed to the use of name and number. */
  consent: boolean
}

export interface CheckoutFailure {
  key: string
  name: string
  error: string
  /** The service decided so; anything else may work the next time. */
  refused: boolean
}

export interface SaleOutcome {
  results: WindowSaleResult[]
  failures: CheckoutFailure[]
  voiceText: string
  /** Cash to hand back. */
  changeCent: number
}

/** The ticket that a holder is for: its line in the cart, and its place there from 0. */
export interface HolderPlace {
  key: string
  holder: number
}

/** What keeps a checkout from being sent, and the control that mends it. */
export interface CheckoutFault {
  sentence: string
  field: string
}

export const FIELDS = { cash: 'checkout-cash', consent: 'checkout-consent', submit: 'checkout-submit' }

/** The id of a holder's input. */
export const holderField = ({ key, holder }: HolderPlace, part: 'name' | 'idNo'): string =>
  `${key}-${holder}-${part}`

export const receivedCentOf = ({ method, receivedYuan }: CheckoutForm): number =>
  method === 'cash' ? centsOf(receivedYuan) : 0

/** The first holder who is not named in full. */
export function holderFault(lines: WindowCartLine[]): (CheckoutFault & { place: HolderPlace }) | undefined {
  for (const line of lines) {
    if (!line.needRealname) continue
    for (let holder = 0; holder < line.qty; holder++) {
      const place = { key: line.key, holder }
      const { name = '', idNo = '' } = line.certs[holder] ?? {}
      const who = `「${line.name}」第 ${holder + 1} 位`
      if (!name.trim() || !idNo.trim()) {
        const field = holderField(place, name.trim() ? 'idNo' : 'name')
        return { sentence: `${who}游客的姓名与证件号未填完整`, field, place }
      }
      if (!ID_LENGTHS.includes(plainCertNo(idNo).length))
        return { sentence: `${who}证件号长度不正确`, field: holderField(place, 'idNo'), place }
    }
  }
  return undefined
}

export function validateCheckout(
  lines: WindowCartLine[],
  totalCent: number,
  form: CheckoutForm,
): CheckoutFault | undefined {
  const fault = holderFault(lines)
  if (fault) return fault
  if (!form.consent) return { sentence: '请先确认已取得游客的信息采集同意', field: FIELDS.consent }
  if (form.method === 'cash' && receivedCentOf(form) < totalCent)
    return { sentence: '实收现金不足', field: FIELDS.cash }
  return undefined
}

const trimmed = ({ name, idNo, phone, certType }: OrderCert): OrderCert => ({
  name: name.trim(),
  idNo: plainCertNo(idNo),
  phone: phone?.trim(),
  certType: certType || 'idcard',
})

/** What is ordered. As long as this is the same, a repeated order is the same order. */
export const orderedBy = (line: WindowCartLine) => ({
  ticketTypeId: line.ticketTypeId,
  qty: line.qty,
  certs: line.needRealname ? line.certs.map(trimmed) : [],
  bookDate: line.bookDate,
  slot: line.slot || undefined,
})

type WithKey = ReturnType<typeof useCartStore>['withKey']

/**
 * Orders and pays one line. Both steps share the line's key: after a time-out the same order is
 * found again and its payment is only confirmed.
 */
const sellLine = (line: WindowCartLine, form: CheckoutForm, withKey: WithKey) =>
  withKey(line.key, orderedBy(line), async (idempotencyKey) => {
    const request: TicketOrderCreateRequest = {
      ...orderedBy(line),
      channel: 'window',
      consentFlag: true,
      idempotencyKey,
      remark: form.remark.trim() || undefined,
    }
    const created = await orderApi.create(request, idempotencyKey)
    const paid = await orderApi.pay({
      orderNo: created.orderNo,
      payMethod: form.method,
      receivedCent: form.method === 'cash' ? receivedCentOf(form) : undefined,
    })
    const result: WindowSaleResult = {
      orderNo: created.orderNo,
      ticketTypeName: line.name,
      isCard: isCardProduct(line),
      cardKindDesc: line.cardKindDesc,
      qty: line.qty,
      amountCent: paid.amountCent ?? created.totalAmountCent,
      bookDate: paid.bookDate || line.bookDate,
      slot: paid.slot || line.slot,
      qrcode: paid.qrcode || created.qrcode,
      qrcodeImageBase64: paid.qrcodeImageBase64 || created.qrcodeImageBase64,
      items: paid.items ?? [],
      saleMode: paid.saleMode,
      sellTime: paid.sellTime,
      validUntil: paid.validUntil,
    }
    return { result, voiceText: paid.voiceText }
  })

export const amountOf = (results: WindowSaleResult[]): number =>
  results.reduce((sum, { amountCent }) => sum + amountCent, 0)

export const ticketsOf = (results: WindowSaleResult[]): number =>
  results.reduce((sum, { qty }) => sum + qty, 0)

/** Sells the cart line by line. A line that was sold leaves the cart at once, a failed one stays for a retry. */
export async function sellCart(
  cart: ReturnType<typeof useCartStore>,
  form: CheckoutForm,
): Promise<SaleOutcome> {
  const outcome: SaleOutcome = { results: [], failures: [], voiceText: '', changeCent: 0 }
  for (const line of [...cart.lines]) {
    try {
      const { result, voiceText } = await sellLine(line, form, cart.withKey)
      outcome.results.push(result)
      if (voiceText) outcome.voiceText = voiceText
      cart.remove(line.key)
    } catch (error) {
      outcome.failures.push({
        key: line.key,
        name: line.name,
        error: failureSentence(error, '下单失败'),
        refused: isRefusal(error),
      })
    }
  }
  outcome.changeCent = Math.max(0, receivedCentOf(form) - amountOf(outcome.results))
  return outcome
}

/** What is spoken when tickets were issued. */
export function saleAnnouncement({ results, failures, voiceText, changeCent }: SaleOutcome): string {
  const names = [...new Set(results.map(({ ticketTypeName }) => ticketTypeName).filter(Boolean))]
  const types = names.length > 2 ? `${names[0]}等 ${names.length} 种票` : names.join('、')
  const change = changeCent ? `，找零 ${yuanOf(changeCent)} 元` : ''
  const sentence =
    voiceText.trim() ||
    `出票成功，${types}共 ${ticketsOf(results)} 张，应收 ${yuanOf(amountOf(results))} 元${change}`
  return failures.length ? `${sentence}。另有 ${failures.length} 个票型下单失败` : sentence
}
