import type { TicketOrder } from '@/core/records/orders'
import { cleanIdNo, cleanPhone, isIdNo, isPhone } from './typed'

/** How visitors say who they are. */
export const PICK_WAYS = { card: '放置身份证', idNo: '输入证件号', phone: '订票手机号' } as const

export interface Identity {
  way: keyof typeof PICK_WAYS
  text: string
}

export const cleanIdentity = ({ way, text }: Identity): string =>
  way === 'phone' ? cleanPhone(text) : cleanIdNo(text)

export function identityFault({ way, text }: Identity): string {
  const isByPhone = way === 'phone'
  if (!text.trim()) return isByPhone ? '请输入订票手机号' : '请输入身份证号码'
  if (isByPhone) return isPhone(text) ? '' : '手机号码格式不正确'
  return isIdNo(text) ? '' : '身份证号码格式不正确'
}

const PAID = 1
const VERIFIED = 2

/** Paid, and good today or later. */
export const isCollectable = ({ payStatus, status, bookDate }: TicketOrder, today: string): boolean =>
  payStatus === 1 && [PAID, VERIFIED].includes(status) && (bookDate ?? '') >= today

export const personsIn = (orders: TicketOrder[]): number =>
  orders.reduce((sum, { personCount }) => sum + (Number(personCount) || 0), 0)
