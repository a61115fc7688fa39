import type { MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Scope } from '../../core/world'
import { serviceRows } from './serviceRows'
import { shopOrders } from './shopOrders'
import { shopRow } from './shopOrderViews'

/** Everything that a visitor has ordered or booked, the latest first. */
export function ordersOf(scope: Scope, userId: number): MyOrderRow[] {
  const shopRows = shopOrders(scope)
    .where((order) => order.userId === userId)
    .map((order) => shopRow(scope, order))
  return [...shopRows, ...serviceRows(scope, userId)].sort((a, b) => b.createTime.localeCompare(a.createTime))
}
