import { NO_VALUE } from '@/core/lib/money'
import { fromTable } from '@/core/records/common'
import { EC_ORDER_STATUS, type EcOrder } from '@/core/records/ec/orders'
import type { StatusTable } from '@/core/ui/statusTable'

export const TO_SHIP = 2

/** In the colours of a merchant: what waits for it stands out. */
export const ORDER_STATES = {
  0: { text: EC_ORDER_STATUS[0], type: 'info' },
  1: { text: EC_ORDER_STATUS[1], type: 'warning' },
  2: { text: EC_ORDER_STATUS[2], type: 'warning' },
  3: { text: EC_ORDER_STATUS[3], type: 'primary' },
  4: { text: EC_ORDER_STATUS[4], type: 'success' },
  5: { text: EC_ORDER_STATUS[5], type: 'success' },
  6: { text: EC_ORDER_STATUS[6], type: 'warning' },
  7: { text: EC_ORDER_STATUS[7], type: 'danger' },
  8: { text: EC_ORDER_STATUS[8], type: 'info' },
} as const satisfies StatusTable

export const statusText = ({ status }: EcOrder): string => fromTable(ORDER_STATES, status)?.text ?? '未知'

/** What the merchant's own part of the order came to. */
export const amountOf = ({ amount, payAmount }: Partial<EcOrder>) => amount ?? payAmount

export const buyerOf = ({ userName, buyerName }: Partial<EcOrder>): string =>
  userName || buyerName || NO_VALUE
