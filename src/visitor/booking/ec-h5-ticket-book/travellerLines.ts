import { plainCertNo } from '@/core/lib/typed'
import type { Traveller } from '@/core/records/ec/orders'
import { isUnder14 } from '../shared/travellers'

const MOST_TICKETS = 10

/** What is typed about one traveller. */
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

/** How many tickets one order may have. */
export const mostTickets = (stockLeft: number | null | undefined): number =>
  Math.max(1, Math.min(Number(stockLeft ?? 0), MOST_TICKETS))

export const isComplete = ({ name, certNo }: TravellerLine): boolean => !!name.trim() && !!plainCertNo(certNo)

export const needsGuardian = ({ certType, certNo }: TravellerLine): boolean =>
  isUnder14(certType, certNo, 'ticket')

/** The first thing that keeps these travellers from being booked, in a sentence. */
export function problemOf(lines: TravellerLine[]): string | undefined {
  for (const [index, line] of lines.entries()) {
    const position = index + 1
    if (!line.name.trim()) return `请填写出行人 ${position} 的姓名`
    if (!plainCertNo(line.certNo)) return `请填写出行人 ${position} 的证件号`
    if (needsGuardian(line) && !line.guardian.trim()) {
      return `出行人 ${position} 未满 14 周岁，须填写监护人姓名`
    }
  }
  const numbers = new Set(lines.map(({ certNo }) => plainCertNo(certNo)))
  return numbers.size < lines.length ? '同一证件不能重复添加为多位出行人' : undefined
}

export const travellersOf = (lines: TravellerLine[]): Traveller[] =>
  lines.map(({ name, certType, certNo, phone, guardian }) => ({
    name: name.trim(),
    certType,
    certNo: plainCertNo(certNo),
    phone,
    guardian,
  }))
