import { type Cents, centsOf, formatMoney, type Yuan } from '@/core/lib/money'
import { plainCertNo } from '@/core/lib/typed'
import { PAY_METHODS, type PayMethod } from '@/core/records/orders'
import { paidIn, unpaidIn, type WindowCartLine } from '../shared/cart'
import type { HolderPlace } from '../shared/idCard'

const ID_LENGTHS = [18, 15]
const PAY_CODES = Object.keys(PAY_METHODS) as PayMethod[]

export interface CheckoutForm {
  method: PayMethod
  /** Cash, as typed. */
  receivedYuan?: Yuan | null
  /** Cash of an earlier try that was not handed back. */
  keptCent?: Cents
  remark: string
  /** The visitor agreed to the use of name and number. */
  consent: boolean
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

/** What the customer still has to pay. Change that was not handed back counts as paid. */
export function dueCentOf(lines: WindowCartLine[], { method, keptCent = 0 }: CheckoutForm): Cents {
  const changeCent = method === 'cash' ? keptCent - paidIn(lines, 'cash') : 0
  return Math.max(0, unpaidIn(lines) - changeCent)
}

/** What the customer gave, or may have given, in an earlier try: 微信 ¥60.00、现金 ¥45.00. */
export const paidBefore = (lines: WindowCartLine[], { keptCent }: CheckoutForm): string =>
  PAY_CODES.map((code) => ({ code, cent: code === 'cash' ? keptCent : paidIn(lines, code) }))
    .filter(({ cent }) => cent)
    .map(({ code, cent }) => `${PAY_METHODS[code]} ${formatMoney(cent)}`)
    .join('、')

/**
 * The form for the next try. The rest is paid as was chosen last, whatever paid for the lines without an answer.
 * Most customers hand over notes, so cash begins at a whole yuan. Of an earlier checkout only the exact sum of
 * lines without an answer was kept.
 */
export function startCheckout(
  lines: WindowCartLine[],
  before: CheckoutForm,
  keptCent = paidIn(lines, 'cash'),
): CheckoutForm {
  const method = (!unpaidIn(lines) && lines.find(({ paidBy }) => paidBy)?.paidBy) || before.method
  const form = { ...before, method, keptCent, consent: true }
  return { ...form, receivedYuan: Math.ceil(dueCentOf(lines, form) / 100) }
}

export const isFullId = (idNo: string): boolean => ID_LENGTHS.includes(plainCertNo(idNo).length)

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
      if (!isFullId(idNo))
        return { sentence: `${who}证件号长度不正确`, field: holderField(place, 'idNo'), place }
    }
  }
  return undefined
}

export function validateCheckout(
  lines: WindowCartLine[],
  dueCent: Cents,
  form: CheckoutForm,
): CheckoutFault | undefined {
  const fault = holderFault(lines)
  if (fault) return fault
  if (!form.consent) return { sentence: '请先确认已取得游客的信息采集同意', field: FIELDS.consent }
  if (form.method === 'cash' && receivedCentOf(form) < dueCent)
    return { sentence: '实收现金不足', field: FIELDS.cash }
  return undefined
}
