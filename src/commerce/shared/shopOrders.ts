/* Status tags of shop orders for administrators. Merchants see other colours. */
import { EC_ORDER_STATUS, isShippedStatus, type EcOrder } from '@/core/records/ec/orders'
import { tagsOf, type StatusTable } from '@/core/ui/statusTable'

export const ORDER_TAGS = tagsOf(EC_ORDER_STATUS, {
  0: 'warning',
  1: 'primary',
  2: 'primary',
  3: 'info',
  4: 'success',
  5: 'success',
  6: 'warning',
  7: 'info',
  8: 'info',
})

export const PAY_TAGS: StatusTable = {
  0: { text: '未支付', type: 'warning' },
  1: { text: '已支付', type: 'success' },
  2: { text: '已退款', type: 'info' },
}

/** Only 1 means verified. */
export const isVerified = ({ verifyStatus }: { verifyStatus?: number }): boolean => Number(verifyStatus) === 1

/** Whether one of the numbers contains the search text, ignoring case. */
export function matchesNumber(typed: string, ...numbers: string[]): boolean {
  const wanted = typed.trim().toLowerCase()
  return numbers.some((number) => number.toLowerCase().includes(wanted))
}

/**
 * Text of an empty table. The number search covers only the loaded page, so the text mentions the other
 * pages.
 */
export const emptyText = (text: string, loaded: unknown[]): string =>
  loaded.length ? `${text}（只在本页中查找，可翻页再找）` : text

/**
 * Whether an order was shipped with this tracking number. The status counts only if the service sends no
 * number: an order that also has items to be used stays "待使用" after shipping.
 */
export function wasShippedAs(trackingNo: string, order?: Pick<EcOrder, 'status' | 'trackingNo'>): boolean {
  if (!order) return false
  if (!order.trackingNo) return isShippedStatus(order.status)
  return order.trackingNo.split(/[、，,\s]+/).includes(trackingNo)
}
