/* How the order centre shows shop orders. The counter and the visitor app have colours of their own. */
import { EC_ORDER_STATUS, type EcOrder } from '@/core/records/ec/orders'
import type { StatusTable } from '@/core/ui/statusTable'

export const ORDER_TAGS = {
  0: { text: EC_ORDER_STATUS[0], type: 'warning' },
  1: { text: EC_ORDER_STATUS[1], type: 'primary' },
  2: { text: EC_ORDER_STATUS[2], type: 'primary' },
  3: { text: EC_ORDER_STATUS[3], type: 'info' },
  4: { text: EC_ORDER_STATUS[4], type: 'success' },
  5: { text: EC_ORDER_STATUS[5], type: 'success' },
  6: { text: EC_ORDER_STATUS[6], type: 'warning' },
  7: { text: EC_ORDER_STATUS[7], type: 'info' },
  8: { text: EC_ORDER_STATUS[8], type: 'info' },
} as const satisfies StatusTable

export const PAY_TAGS: StatusTable = {
  0: { text: '未支付', type: 'warning' },
  1: { text: '已支付', type: 'success' },
  2: { text: '已退款', type: 'info' },
}

/** Everything but 1 is not verified yet. */
export const isVerified = ({ verifyStatus }: { verifyStatus?: number }): boolean => Number(verifyStatus) === 1

/** Whether one of the numbers holds what was typed, in whatever case. */
export function holdsNumber(typed: string, ...numbers: string[]): boolean {
  const wanted = typed.trim().toLowerCase()
  return numbers.some((number) => number.toLowerCase().includes(wanted))
}

/** What an empty table says. The number box looks at the loaded page only: there may be more on the others. */
export const emptyText = (text: string, loaded: unknown[]): string =>
  loaded.length ? `${text}（只在本页中查找，可翻页再找）` : text

/** On its way, and arrived. */
const SENT = [3, 4]

/**
 * Whether an order was sent under this waybill number. Its state says so only where the service names no number:
 * one that also holds something to be used stays "待使用" after its parcel has left.
 */
export function wasSentAs(trackingNo: string, order?: Pick<EcOrder, 'status' | 'trackingNo'>): boolean {
  if (!order) return false
  if (!order.trackingNo) return SENT.includes(order.status)
  return order.trackingNo.split(/[、，,\s]+/).includes(trackingNo)
}
