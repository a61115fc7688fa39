import type { StatusTable } from '@/core/ui/statusTable'

/** Colours for the urgency of alarms and repairs. Levels not listed here are shown as a warning. */
export const LEVEL_TAGS: StatusTable = { 1: { type: 'info' }, 3: { type: 'danger' } }
