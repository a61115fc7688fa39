import type { OrderQueryField } from '@/core/records/orders'

export interface CodeMatch {
  field: Exclude<OrderQueryField, 'name'>
  value: string
}

const SHORTEST_CODE = 8

/** The first form that fits decides: a ticket number, for instance, also looks like an order number. */
const FORMS: Array<[RegExp, CodeMatch['field']]> = [
  [/^TP1\./, 'qrcode'],
  [/^TK[A-Z\d]{8,}/i, 'ticketNo'],
  [/^1\d{10}$/, 'phone'],
  [/^\d{17}[\dX]$/i, 'idNo'],
]
const ORDER_NUMBER = /^[A-Z]{1,3}\d{8,}$/i

const readable = (text: string) => text.trim().replace(/[\r\n\t]/g, '')

/** Tells by its form what a visitor's ticket, phone number or ID card says; nothing when it is none of these. */
export function knownCode(text: string): CodeMatch | undefined {
  const value = readable(text)
  const field = FORMS.find(([form]) => form.test(value))?.[1]
  if (field) return { field, value }
  return ORDER_NUMBER.test(value) ? { field: 'orderNo', value: value.toUpperCase() } : undefined
}

/** The same where any other long code is taken for an order's number. */
export function classifyCode(text: string): CodeMatch | undefined {
  const value = readable(text)
  return knownCode(value) ?? (value.length >= SHORTEST_CODE ? { field: 'orderNo', value } : undefined)
}
