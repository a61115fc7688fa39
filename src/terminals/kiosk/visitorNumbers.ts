import { halfWidth } from '@/core/lib/typed'
import type { WindowCartLine } from '../shared/cart'

/* Cleans and checks the numbers that visitors type. Characters that can't be part of a number are removed. */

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
  /** Index of the visitor in the whole cart, from 0. */
  visitor: number
  field: 'idNo' | 'phone'
}

/** Finds the first visitor with an invalid number. Names are optional: the kiosk has no Chinese keyboard. */
export function findHolderFault(lines: WindowCartLine[]): HolderFault | undefined {
  for (const [visitor, { idNo, phone = '' }] of lines.flatMap(({ certs }) => certs).entries()) {
    const holder = `第 ${visitor + 1} 位游客的`
    if (!isIdNo(idNo)) return { sentence: `${holder}身份证号码不正确`, visitor, field: 'idNo' }
    if (!isPhone(phone)) return { sentence: `${holder}手机号码不正确`, visitor, field: 'phone' }
  }
  return undefined
}
