import { fromTable } from '@/core/records/common'
import { KB_SOURCE_TYPES } from '@/core/records/ec/assistant'
import type { StatusTable } from '@/core/ui/statusTable'

/** The colours of an entry's or a feed's state; its words come with it. */
export const STATE_TONES: StatusTable = { 1: { type: 'success' }, 2: { type: 'danger' } }

/** Where something comes from, in words. */
export const sourceName = (type: string | undefined): string => fromTable(KB_SOURCE_TYPES, type) ?? type ?? ''
