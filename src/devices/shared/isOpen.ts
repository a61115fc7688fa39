import type { RepairOrder } from '@/core/records/repairs'

/** Neither closed nor cancelled. */
export const isOpen = ({ status }: RepairOrder): boolean => status !== 4 && status !== 5
