import { halfWidth } from '@/core/lib/typed'
import type { WindowCartLine } from '../shared/cart'

/* What visitors type with one finger: whatever can't belong to the number never appears. */

export const ID_LENGTH = 18
export const PHONE_LENGTH = 11

export const cleanIdNo = (typed: string): string =>
  halfWidth(typed)
    .replace(/[^\dx]/gi, '')
    .toUpperCase()
    .slice(0, ID_LENGTH)

export const cleanPhone = (typed: string): string =>
  halfWidth(typed).replace(/\D/g, '').slice(0, PHONE_LENGTH)

export const isIdNo = (text: string): boolean => /^\d{17}[\dX]$/.test(text.trim())
export const isPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text.trim())

export interface HolderFault {
  sentence: string
  /** Counted from 0 over the whole cart. */
  visitor: number
  field: 'idNo' | 'phone'
}

/** The first visitor whose numbers can't be right. Names come from the card; nobody types Chinese here. */
export function holderFault(lines: WindowCartLine[]): HolderFault | undefined {
  for (const [visitor, { idNo, phone = '' }] of lines.flatMap(({ certs }) => certs).entries()) {
    const who = `第 ${visitor + 1} 位游客的`
    if (!isIdNo(idNo)) return { sentence: `${who}身份证号码不正确`, visitor, field: 'idNo' }
    if (!isPhone(phone)) return { sentence: `${who}手机号码不正确`, visitor, field: 'phone' }
  }
  return undefined
}
