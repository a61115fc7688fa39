import type { OrderQueryField } from '@/core/records/orders'

export interface CodeMatch {
  field: Exclude<OrderQueryField, 'name'>
  value: string
}

const SHORTEST_CODE = 8

/** Checked in this order, and before `ORDER_NUMBER`: a ticket number also looks like an order number. */
const PATTERNS: Array<[RegExp, CodeMatch['field']]> = [
  [/^TP1\./, 'qrcode'],
  [/^TK[A-Z\d]{8,}/i, 'ticketNo'],
  [/^1\d{10}$/, 'phone'],
  [/^\d{17}[\dX]$/i, 'idNo'],
]
const ORDER_NUMBER = /^[A-Z]{1,3}\d{8,}$/i

const withoutBreaks = (text: string) => text.trim().replace(/[\r\n\t]/g, '')

/**
 * Finds out by its pattern whether a scanned or typed text is a ticket code, an order number, a phone number or an ID
 * number. Returns undefined if it is none of these.
 */
export function recogniseCode(text: string): CodeMatch | undefined {
  const value = withoutBreaks(text)
  const field = PATTERNS.find(([pattern]) => pattern.test(value))?.[1]
  if (field) return { field, value }
  return ORDER_NUMBER.test(value) ? { field: 'orderNo', value: value.toUpperCase() } : undefined
}

/** Like `recogniseCode`, but any other text of 8 or more characters counts as an order number. */
export function classifyCode(text: string): CodeMatch | undefined {
  const value = withoutBreaks(text)
  return recogniseCode(value) ?? (value.length >= SHORTEST_CODE ? { field: 'orderNo', value } : undefined)
}
