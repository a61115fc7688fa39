import type { RepairOrder } from '@/core/records/repairs'

/** What an order is about to be told: nothing as long as it is only looked at. */
export type Mode = 'CONFIRM' | 'PROGRESS' | 'FINISH' | 'EVALUATE'

/** Cancelled orders have no tab of their own. */
export const TABS: ReadonlyArray<{ label: string; status?: number }> = [
  { label: '全部' },
  { label: '待接单', status: 0 },
  { label: '已确认', status: 1 },
  { label: '检修中', status: 2 },
  { label: '待复核', status: 3 },
  { label: '已完成', status: 4 },
]

/** The orders of a tab; all without a status. */
export const ordersIn = (orders: RepairOrder[], status?: number): RepairOrder[] =>
  status === undefined ? orders : orders.filter((order) => order.status === status)

/** An order that was taken on is work to do, whether the repairer has arrived or not. */
export const countsOf = (orders: RepairOrder[]): Record<string, number> => ({
  待接单: ordersIn(orders, 0).length,
  检修中: ordersIn(orders, 1).length + ordersIn(orders, 2).length,
  待复核: ordersIn(orders, 3).length,
})

/** The customer has a say once the work is done. */
export const mayEvaluate = ({ status }: RepairOrder): boolean => status === 3 || status === 4
