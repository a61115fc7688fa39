import { parkNow } from '@/core/lib/dates'
import { plainCertNo } from '@/core/lib/typed'
import type { Traveller } from '@/core/records/ec/orders'
import { CERT_TYPES, type RealnameVisitor } from '@/core/records/travellers'

const GUARDIAN_UNTIL = 14

const birthDateOf = (certNo: string) =>
  [certNo.slice(6, 10), certNo.slice(10, 12), certNo.slice(12, 14)].map(Number) as [number, number, number]

/** How much of a number must be sound before a form reads an age from it. */
const READABLE = {
  savedTraveller: (certNo: string) => /^\d{8}$/.test(certNo.slice(6, 14)),
  ticket: (certNo: string) => birthDateOf(certNo).every(Boolean),
  appointment: (certNo: string) => /^\d{17}[\dX]$/.test(certNo),
}

/** Whether a traveller needs a guardian. Counted on today's date, not on the day of the visit. */
export function isUnder14(certType: string, typedCertNo: string, form: keyof typeof READABLE): boolean {
  const certNo = plainCertNo(typedCertNo)
  if (certType !== 'idcard' || certNo.length !== 18 || !READABLE[form](certNo)) return false
  const [year, month, day] = birthDateOf(certNo)
  const today = parkNow()
  const thisMonth = today.getMonth() + 1
  const birthdayAhead = thisMonth < month || (thisMonth === month && today.getDate() < day)
  return today.getFullYear() - year - (birthdayAhead ? 1 : 0) < GUARDIAN_UNTIL
}

/** The certificate of a saved traveller, as far as the service shows it. */
export const savedCertText = ({ certType, certNoMask }: RealnameVisitor): string =>
  `${certType === 'idcard' ? CERT_TYPES.idcard : certType} ${certNoMask}`

/** What is typed about somebody who comes along. */
export interface TravellerLine extends Required<Traveller> {
  /** The saved traveller it was taken from. */
  visitorId?: number
}

export const emptyLine = (): TravellerLine => ({
  name: '',
  certType: 'idcard',
  certNo: '',
  phone: '',
  guardian: '',
})

/** One line for each person: blank ones are added, or the last ones go. */
export const linesFor = (people: number, lines: TravellerLine[]): TravellerLine[] =>
  Array.from({ length: people }, (_, index) => lines[index] ?? emptyLine())
