import { NO_VALUE } from '@/core/lib/money'
import { fromTable } from '@/core/records/common'
import { EC_ORDER_STATUS, type EcOrder } from '@/core/records/ec/orders'
import { tagsOf } from '@/core/ui/statusTable'

/** Status tags for merchants: orders that need their action stand out. */
export const MERCHANT_ORDER_TAGS = tagsOf(EC_ORDER_STATUS, {
  0: 'info',
  1: 'warning',
  2: 'warning',
  3: 'primary',
  4: 'success',
  5: 'success',
  6: 'warning',
  7: 'danger',
  8: 'info',
})

export const statusText = ({ status }: EcOrder): string => fromTable(EC_ORDER_STATUS, status) ?? '未知'

/** Amount of the merchant's own items, or else the amount paid. */
export const amountOf = ({ amount, payAmount }: Partial<EcOrder>) => amount ?? payAmount

export const buyerOf = ({ userName, buyerName }: Partial<EcOrder>): string =>
  userName || buyerName || NO_VALUE
