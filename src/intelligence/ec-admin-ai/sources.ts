import { fromTable } from '@/core/records/common'
import { KB_SOURCE_TYPES } from '@/core/records/ec/assistant'
import type { StatusTable } from '@/core/ui/statusTable'

/** Tag colours of entries and feeds; the service sends the text as `statusText`. */
export const STATE_TONES: StatusTable = { 1: { type: 'success' }, 2: { type: 'danger' } }

/** "文档", "视频" …; an unknown type is shown as its code. */
export const sourceName = (type: string | undefined): string => fromTable(KB_SOURCE_TYPES, type) ?? type ?? ''
