import type { RepairOrder, RepairOrderStatus } from '@/core/records/repairs'

/** The status codes of repair orders by name. */
export const REPAIR_STATUS = {
  dispatched: 0,
  accepted: 1,
  repairing: 2,
  toReview: 3,
  closed: 4,
  cancelled: 5,
} as const satisfies Record<string, RepairOrderStatus>

/** Neither closed nor cancelled. */
export const isOpen = ({ status }: RepairOrder): boolean =>
  status !== REPAIR_STATUS.closed && status !== REPAIR_STATUS.cancelled
