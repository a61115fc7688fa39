import { type Cents, centsOf, type Yuan } from '@/core/lib/money'
import { plainCertNo } from '@/core/lib/typed'
import type { PayMethod } from '@/core/records/orders'
import { sumOf, type WindowCartLine } from '../shared/cart'
import type { HolderPlace } from '../shared/idCard'

const ID_LENGTHS = [18, 15]

export interface CheckoutForm {
  method: PayMethod
  /** Cash, as typed. */
  receivedYuan?: Yuan | null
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

/**
 * The form for the next checkout. Most customers hand over notes, so cash begins at a whole yuan. Of lines
 * without an answer the exact sum was kept, no change is due for it, and they are paid as before.
 */
export function startCheckout(lines: WindowCartLine[], before: CheckoutForm): CheckoutForm {
  const yuan = sumOf(lines) / 100
  const isKept = lines.some(({ unknown }) => unknown)
  const isCashHeld = lines.some(({ heldCent }) => heldCent)
  const sentMethod = lines.find(({ payment }) => payment)?.payment?.payMethod
  const method = isCashHeld ? 'cash' : (sentMethod ?? before.method)
  return { ...before, method, receivedYuan: isKept ? yuan : Math.ceil(yuan), consent: true }
}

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
  totalCent: Cents,
  form: CheckoutForm,
): CheckoutFault | undefined {
  const fault = holderFault(lines)
  if (fault) return fault
  if (!form.consent) return { sentence: '请先确认已取得游客的信息采集同意', field: FIELDS.consent }
  if (form.method === 'cash' && receivedCentOf(form) < totalCent)
    return { sentence: '实收现金不足', field: FIELDS.cash }
  return undefined
}
