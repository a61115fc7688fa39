import { plainCertNo } from '@/core/lib/typed'
import type { Traveller } from '@/core/records/ec/orders'
import type { Problems } from '@/visitor/ui'
import { isUnder14, type TravellerLine } from '../shared/travellers'

const MOST_TICKETS = 10

/** How many tickets one order may have. */
export const mostTickets = (stockLeft: number | null | undefined): number =>
  Math.max(1, Math.min(Number(stockLeft ?? 0), MOST_TICKETS))

export const isComplete = ({ name, certNo }: TravellerLine): boolean => !!name.trim() && !!plainCertNo(certNo)

export const needsGuardian = ({ certType, certNo }: TravellerLine): boolean =>
  isUnder14(certType, certNo, 'ticket')

/** The name of a traveller's field among those of all; positions count from 1. */
export const fieldOf = (position: number, field: keyof TravellerLine) => `${field} ${position}`

/** The first thing that keeps these travellers from being booked, at its field. */
export function problemsOf(lines: TravellerLine[]): Problems | undefined {
  for (const [index, line] of lines.entries()) {
    const position = index + 1
    if (!line.name.trim()) return { [fieldOf(position, 'name')]: `请填写出行人 ${position} 的姓名` }
    if (!plainCertNo(line.certNo)) {
      return { [fieldOf(position, 'certNo')]: `请填写出行人 ${position} 的证件号` }
    }
    if (needsGuardian(line) && !line.guardian.trim()) {
      return { [fieldOf(position, 'guardian')]: `出行人 ${position} 未满 14 周岁，须填写监护人姓名` }
    }
  }
  const numbers = lines.map(({ certNo }) => plainCertNo(certNo))
  const again = numbers.findIndex((number, i) => numbers.indexOf(number) < i)
  return again < 0 ? undefined : { [fieldOf(again + 1, 'certNo')]: '同一证件不能重复添加为多位出行人' }
}

export const travellersOf = (lines: TravellerLine[]): Traveller[] =>
  lines.map(({ name, certType, certNo, phone, guardian }) => ({
    name: name.trim(),
    certType,
    certNo: plainCertNo(certNo),
    phone,
    guardian,
  }))
