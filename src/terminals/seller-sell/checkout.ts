import { type Cents, centsOf, formatMoney, type Yuan } from '@/core/lib/money'
import { plainCertNo } from '@/core/lib/typed'
import { PAY_METHODS, type PayMethod } from '@/core/records/orders'
import { paidSumOf, unpaidSumOf, type WindowCartLine } from '../shared/cart'
import { isLoadingName, type HolderPosition } from '../shared/idCard'

const ID_LENGTHS = [18, 15]
const PAY_CODES = Object.keys(PAY_METHODS) as PayMethod[]

export interface CheckoutForm {
  method: PayMethod
  /** Cash in yuan, as typed. */
  receivedYuan?: Yuan | null
  /** Cash received in an earlier attempt that was not given back. */
  keptCent?: Cents
  remark: string
  /** The visitor agreed to the use of name and ID number. */
  consent: boolean
}

/** Why a checkout can't be submitted, and the id of the field to correct. */
export interface CheckoutFault {
  sentence: string
  field: string
}

export const FIELDS = {
  cash: 'checkout-cash',
  remark: 'checkout-remark',
  consent: 'checkout-consent',
  submit: 'checkout-submit',
}

/** The holder whose row has the focus. */
export interface FocusedHolder extends HolderPosition {
  /** The seller has clicked the name or ID number of a complete holder: the next ID card replaces this holder. */
  isToReplace: boolean
}

/** The element id of a holder's input. */
export const holderField = ({ key, holder }: HolderPosition, part: 'name' | 'idNo' | 'phone'): string =>
  `${key}-${holder}-${part}`

export const receivedCentOf = ({ method, receivedYuan }: CheckoutForm): number =>
  method === 'cash' ? centsOf(receivedYuan) : 0

/** The sum that the customer still has to pay. In cash, change that was not given back counts as paid. */
export function dueCentOf(lines: WindowCartLine[], { method, keptCent = 0 }: CheckoutForm): Cents {
  const changeCent = method === 'cash' ? keptCent - paidSumOf(lines, 'cash') : 0
  return Math.max(0, unpaidSumOf(lines) - changeCent)
}

/** What the customer paid, or may have paid, in an earlier attempt, such as "微信 ¥60.00、现金 ¥45.00". */
export const earlierPaymentsText = (lines: WindowCartLine[], { keptCent }: CheckoutForm): string =>
  PAY_CODES.map((code) => ({ code, cent: code === 'cash' ? keptCent : paidSumOf(lines, code) }))
    .filter(({ cent }) => cent)
    .map(({ code, cent }) => `${PAY_METHODS[code]} ${formatMoney(cent)}`)
    .join('、')

/**
 * Returns the form for the next attempt. While something has to be paid, the payment method is the one chosen last;
 * otherwise that of the lines with an unknown result. Cash is rounded up to a whole yuan, because most customers pay
 * with notes. By default, `keptCent` is the sum of the lines that may have been paid in cash.
 */
export function nextCheckoutForm(
  lines: WindowCartLine[],
  previous: CheckoutForm,
  keptCent = paidSumOf(lines, 'cash'),
): CheckoutForm {
  const earlierMethod = lines.find(({ paidBy }) => paidBy)?.paidBy
  const method = unpaidSumOf(lines) ? previous.method : (earlierMethod ?? previous.method)
  const form = { ...previous, method, keptCent, consent: true }
  return { ...form, receivedYuan: Math.ceil(dueCentOf(lines, form) / 100) }
}

const hasIdLength = (idNo: string): boolean => ID_LENGTHS.includes(plainCertNo(idNo).length)

/** Whether a scanned code can be that of an ID card, and not that of a ticket. */
export const isIdNumber = (code: string): boolean => /^\d+X?$/i.test(code) && hasIdLength(code)

type HolderFault = CheckoutFault & { position: HolderPosition }

function faultOfHolder(line: WindowCartLine, holder: number): HolderFault | undefined {
  const position = { key: line.key, holder }
  const cert = line.certs[holder]
  // The name is being loaded, so the seller can go on with another holder.
  if (cert && isLoadingName(cert)) return undefined
  const { name = '', idNo = '' } = cert ?? {}
  const holderText = `「${line.name}」第 ${holder + 1} 位`
  if (!name.trim() || !idNo.trim()) {
    const field = holderField(position, name.trim() ? 'idNo' : 'name')
    return { sentence: `${holderText}游客的姓名与证件号未填完整`, field, position }
  }
  if (hasIdLength(idNo)) return undefined
  return { sentence: `${holderText}证件号长度不正确`, field: holderField(position, 'idNo'), position }
}

/** Whether name and ID number of a holder are filled in. */
export const isHolderComplete = (line: WindowCartLine, holder: number): boolean =>
  !faultOfHolder(line, holder)

/** Finds the first holder whose name or ID number is missing or wrong. `preferred` is checked before all others. */
export function findHolderFault(
  lines: WindowCartLine[],
  preferred?: HolderPosition,
): HolderFault | undefined {
  const faults = lines
    .filter(({ needRealname }) => needRealname)
    .flatMap((line) => Array.from({ length: line.qty }, (_, holder) => faultOfHolder(line, holder)))
    .filter((fault) => fault !== undefined)
  const isPreferred = ({ position }: HolderFault) =>
    position.key === preferred?.key && position.holder === preferred.holder
  return faults.find(isPreferred) ?? faults[0]
}

/** Returns undefined if the form can be submitted. */
export function validateCheckout(
  lines: WindowCartLine[],
  dueCent: Cents,
  form: CheckoutForm,
): CheckoutFault | undefined {
  const fault = findHolderFault(lines)
  if (fault) return fault
  if (!form.consent) return { sentence: '请先确认已取得游客的信息采集同意', field: FIELDS.consent }
  if (form.method === 'cash' && receivedCentOf(form) < dueCent)
    return { sentence: '实收现金不足', field: FIELDS.cash }
  return undefined
}
