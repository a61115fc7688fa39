import type { TicketOrder } from '@/core/records/orders'
import { cleanIdNo, cleanPhone, isIdNo, isPhone } from './visitorNumbers'

/** Ways to find the visitor's orders. */
export const PICK_WAYS = { card: '放置身份证', idNo: '输入证件号', phone: '订票手机号' } as const

export interface Identity {
  way: keyof typeof PICK_WAYS
  text: string
}

export const cleanIdentity = ({ way, text }: Identity): string =>
  way === 'phone' ? cleanPhone(text) : cleanIdNo(text)

/** Returns why the text can't be searched, or an empty text. */
export function identityFault({ way, text }: Identity): string {
  const isByPhone = way === 'phone'
  if (!text.trim()) return isByPhone ? '请输入订票手机号' : '请输入身份证号码'
  if (isByPhone) return isPhone(text) ? '' : '手机号码格式不正确'
  return isIdNo(text) ? '' : '身份证号码格式不正确'
}

/** `payStatus` of a paid order. */
const PAID = 1
/** `status` of orders whose tickets can be printed: paid (1) and used (2). */
const PRINTABLE_STATUSES = [1, 2]

/** Whether an order's tickets can be printed: it is paid, not refunded, and valid today or later. */
export const isCollectable = ({ payStatus, status, bookDate }: TicketOrder, today: string): boolean =>
  payStatus === PAID && PRINTABLE_STATUSES.includes(status) && (bookDate ?? '') >= today

export const personCountOf = (orders: TicketOrder[]): number =>
  orders.reduce((sum, { personCount }) => sum + (Number(personCount) || 0), 0)
