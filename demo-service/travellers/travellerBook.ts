import { CERT_TYPES } from '../../src/core/records/travellers'
import { createDice } from '../core/dice'
import { oneOf, optional, withMessage, text, type Fields } from '../core/input'
import { refuse } from '../core/refusal'
import { isIdNumber, makeVisitor } from '../core/visitors'
import { records, type Scope } from '../core/world'

export const ADULT_FROM = 14

export interface SavedTraveller {
  id: number
  userId: number
  name: string
  certType: string
  certNo: string
  phone: string
  guardian: string
  useCount: number
  lastUseTime?: number
}

const DAY_MS = 86_400_000

/** Seeded travellers of other visitors. */
function travellersOfOthers(scope: Scope): Array<Partial<SavedTraveller>> {
  const dice = createDice(117)
  const others = Array.from({ length: 26 }, () => {
    const { name, idNo: certNo, phone } = makeVisitor(dice)
    const useCount = dice.below(6)
    const lastUseTime = useCount ? scope.now() - Math.round((1 + dice.below(300) / 10) * DAY_MS) : undefined
    return { userId: 0, name, certType: 'idcard', certNo, phone, guardian: '', useCount, lastUseTime }
  })
  const [parent] = others
  const child = { name: '叶小满', certNo: '330106201706121041', phone: '', guardian: parent!.name }
  return [...others, { ...parent, ...child }]
}

/** Travellers that visitors have saved. Their names and numbers are masked in all responses. */
export const travellers = records<SavedTraveller>(
  'id',
  (scope) => [
    {
      userId: 9,
      name: '叶初晴',
      certType: 'idcard',
      certNo: '330203199405120025',
      phone: '13900010009',
      guardian: '',
      useCount: 3,
    },
    ...travellersOfOthers(scope),
  ],
  '出行人不存在',
)

/** The age in whole years on a day, from an ID card number. Undefined for other documents. */
export function ageOf(certType: string, certNo: string, today: string): number | undefined {
  if (certType !== 'idcard' || !/^\d{17}[\dX]$/.test(certNo)) return undefined
  const birthday = certNo.slice(6, 14)
  const day = today.replace(/-/g, '')
  return Number(day.slice(0, 4)) - Number(birthday.slice(0, 4)) - (day.slice(4) < birthday.slice(4) ? 1 : 0)
}

/** The fields of a traveller in a request. The number is stored without blanks and in capital letters. */
export const traveller: Fields<Pick<SavedTraveller, 'name' | 'certType' | 'certNo' | 'phone' | 'guardian'>> =
  {
    name: withMessage('请填写出行人的姓名与证件号', text(40)),
    certType: optional(oneOf(CERT_TYPES), 'idcard'),
    certNo: (value, name, call) =>
      withMessage('请填写出行人的姓名与证件号', text(40))(value, name, call).replace(/\s/g, '').toUpperCase(),
    phone: optional(text(20), ''),
    guardian: optional(text(40), ''),
  }

export type TravellerFields = Pick<SavedTraveller, keyof typeof traveller>

/** Checks the travellers of a booking. No two of them may have the same document. */
export function checkTravellers(travellers: TravellerFields[], today: string): void {
  for (const traveller of travellers) checkCertificate(traveller)
  for (const traveller of travellers) checkGuardian(traveller, today)
  if (new Set(travellers.map(({ certNo }) => certNo)).size < travellers.length)
    refuse('同一证件不能重复添加为多位出行人')
}

/** Checks one traveller. The client makes the same checks, but the service doesn't rely on them. */
export function checkTraveller(traveller: TravellerFields, today: string): void {
  checkCertificate(traveller)
  checkGuardian(traveller, today)
}

function checkCertificate({ name, certType, certNo }: TravellerFields): void {
  if (certType === 'idcard' && !isIdNumber(certNo)) refuse(`「${name}」的身份证号不正确，请核对`)
}

function checkGuardian({ name, certType, certNo, guardian }: TravellerFields, today: string): void {
  const age = ageOf(certType, certNo, today)
  const isMinor = age !== undefined && age < ADULT_FROM
  if (isMinor && !guardian) {
    refuse(`「${name}」未满 14 周岁，须填写监护人姓名`)
  }
}
