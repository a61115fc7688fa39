import type { StatusTable } from '@/core/ui/statusTable'

/** How urgent alarms and repairs are; whatever is neither the most nor the least so warns. */
export const LEVEL_TAGS: StatusTable = { 1: { type: 'info' }, 3: { type: 'danger' } }
