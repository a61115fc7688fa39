import type { RepairOrder } from '@/core/records/repairs'
import { REPAIR_STATUS } from '../shared/repairStatus'

/** The form that is open for an order. */
export type Mode = 'CONFIRM' | 'PROGRESS' | 'FINISH' | 'EVALUATE'

/** Cancelled orders are only in the first tab. */
export const TABS: ReadonlyArray<{ label: string; status?: number }> = [
  { label: '全部' },
  { label: '待接单', status: REPAIR_STATUS.dispatched },
  { label: '已确认', status: REPAIR_STATUS.accepted },
  { label: '检修中', status: REPAIR_STATUS.repairing },
  { label: '待复核', status: REPAIR_STATUS.toReview },
  { label: '已完成', status: REPAIR_STATUS.closed },
]

/** Without a status, returns all orders. */
export const ordersIn = (orders: RepairOrder[], status?: number): RepairOrder[] =>
  status === undefined ? orders : orders.filter((order) => order.status === status)

/** Accepted orders count as in repair, also before the repairer has arrived. */
export function countsOf(orders: RepairOrder[]): Record<string, number> {
  const count = (status: number) => ordersIn(orders, status).length
  return {
    待接单: count(REPAIR_STATUS.dispatched),
    检修中: count(REPAIR_STATUS.accepted) + count(REPAIR_STATUS.repairing),
    待复核: count(REPAIR_STATUS.toReview),
  }
}

/** Customers can evaluate an order after the repair is finished. */
export const mayEvaluate = ({ status }: RepairOrder): boolean =>
  status === REPAIR_STATUS.toReview || status === REPAIR_STATUS.closed
