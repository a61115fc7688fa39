import { parkNow } from '@/core/lib/dates'
import { plainCertNo } from '@/core/lib/typed'
import type { Traveller } from '@/core/records/ec/orders'
import { CERT_TYPES, type RealnameVisitor } from '@/core/records/travellers'

const GUARDIAN_UNTIL_AGE = 14

/** Year, month and day. */
const birthDateOf = (certNo: string) =>
  [certNo.slice(6, 10), certNo.slice(10, 12), certNo.slice(12, 14)].map(Number) as [number, number, number]

/** Each form needs another part of the ID number to be valid before it derives the age from the number. */
const canDeriveAge = {
  savedTraveller: (certNo: string) => /^\d{8}$/.test(certNo.slice(6, 14)),
  ticket: (certNo: string) => birthDateOf(certNo).every(Boolean),
  appointment: (certNo: string) => /^\d{17}[\dX]$/.test(certNo),
}

/** Whether a traveller needs a guardian. The age is that of today, not of the day of the visit. */
export function isUnder14(certType: string, typedCertNo: string, form: keyof typeof canDeriveAge): boolean {
  const certNo = plainCertNo(typedCertNo)
  if (certType !== 'idcard' || certNo.length !== 18 || !canDeriveAge[form](certNo)) return false
  const [year, month, day] = birthDateOf(certNo)
  const today = parkNow()
  const thisMonth = today.getMonth() + 1
  const isBirthdayAhead = thisMonth < month || (thisMonth === month && today.getDate() < day)
  const age = today.getFullYear() - year - (isBirthdayAhead ? 1 : 0)
  return age < GUARDIAN_UNTIL_AGE
}

/** Type and masked number of a saved traveller's certificate. */
export const savedCertText = ({ certType, certNoMask }: RealnameVisitor): string =>
  `${certType === 'idcard' ? CERT_TYPES.idcard : certType} ${certNoMask}`

/** One traveller in a booking form. */
export interface TravellerLine extends Required<Traveller> {
  /** Id of the saved traveller that was chosen for this line. */
  visitorId?: number
}

export const emptyLine = (): TravellerLine => ({
  name: '',
  certType: 'idcard',
  certNo: '',
  phone: '',
  guardian: '',
})

/** Adds empty lines, or removes the last ones, until there is one for each person. */
export const linesFor = (people: number, lines: TravellerLine[]): TravellerLine[] =>
  Array.from({ length: people }, (_, index) => lines[index] ?? emptyLine())
