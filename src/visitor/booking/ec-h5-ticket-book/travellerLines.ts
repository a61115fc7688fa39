/*
 * Checks the travellers in the booking form and turns them into the records of an order.
 * `problemsOf` reports one problem at a time, under a key that names field and position. Checks
 * and order share `plainCertNo`, so the number that is compared is also the one that is sent.
 */
import { plainCertNo } from '@/core/lib/typed'
import type { Traveller } from '@/core/records/ec/orders'
import type { Problems } from '@/visitor/ui'
import { isUnder14, type TravellerLine } from '../shared/travellers'

/**
 * Caps even a larger stock, so 25 left gives 10. The result never falls below 1, even for a stock
 * of 0 or none.
 */
const MAX_TICKETS = 10

/** The largest number of tickets in one order. */
export const maxTicketsOf = (stockLeft: number | null | undefined): number =>
  Math.max(1, Math.min(Number(stockLeft ?? 0), MAX_TICKETS))

export const isComplete = ({ name, certNo }: TravellerLine): boolean => !!name.trim() && !!plainCertNo(certNo)

export const needsGuardian = ({ certType, certNo }: TravellerLine): boolean =>
  isUnder14(certType, certNo, 'ticket')

/** Key of a traveller's field in `Problems`, such as "name 1". Positions begin at 1. */
export const problemKeyOf = (position: number, field: keyof TravellerLine) => `${field} ${position}`

/** The first problem, with the field that it belongs to. */
export function problemsOf(lines: TravellerLine[]): Problems | undefined {
  for (const [index, line] of lines.entries()) {
    const position = index + 1
    if (!line.name.trim()) return { [problemKeyOf(position, 'name')]: `请填写出行人 ${position} 的姓名` }
    if (!plainCertNo(line.certNo)) {
      return { [problemKeyOf(position, 'certNo')]: `请填写出行人 ${position} 的证件号` }
    }
    if (needsGuardian(line) && !line.guardian.trim()) {
      return { [problemKeyOf(position, 'guardian')]: `出行人 ${position} 未满 14 周岁，须填写监护人姓名` }
    }
  }
  // Reached only when every line has a number, so two empty fields can't count as duplicates.
  const numbers = lines.map(({ certNo }) => plainCertNo(certNo))
  // Finds the first number that also occurs earlier. For A, B, A that is index 2, reported as
  // "certNo 3".
  const duplicate = numbers.findIndex((number, i) => numbers.indexOf(number) < i)
  if (duplicate < 0) return undefined
  return { [problemKeyOf(duplicate + 1, 'certNo')]: '同一证件不能重复添加为多位出行人' }
}

export const travellersOf = (lines: TravellerLine[]): Traveller[] =>
  lines.map(({ name, certType, certNo, phone, guardian }) => ({
    name: name.trim(),
    certType,
    certNo: plainCertNo(certNo),
    phone,
    guardian,
  }))
