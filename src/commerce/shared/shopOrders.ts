/* How the order centre shows shop orders. The counter and the visitor app have colours of their own. */
import { EC_ORDER_STATUS, isSent, type EcOrder } from '@/core/records/ec/orders'
import { tagsOf, type StatusTable } from '@/core/ui/statusTable'

export const ORDER_TAGS = tagsOf(EC_ORDER_STATUS, {
  ...{ 0: 'warning', 1: 'primary', 2: 'primary', 3: 'info', 4: 'success' },
  ...{ 5: 'success', 6: 'warning', 7: 'info', 8: 'info' },
})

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

/**
 * Whether an order was sent under this waybill number. Its state says so only where the service names no number:
 * one that also holds something to be used stays "待使用" after its parcel has left.
 */
export function wasSentAs(trackingNo: string, order?: Pick<EcOrder, 'status' | 'trackingNo'>): boolean {
  if (!order) return false
  if (!order.trackingNo) return isSent(order.status)
  return order.trackingNo.split(/[、，,\s]+/).includes(trackingNo)
}
