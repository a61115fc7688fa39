import { fromTable } from '@/core/records/common'
import { POI_TYPES } from '@/core/records/ec/guide'

const CODES = new Map(Object.entries(POI_TYPES).map(([code, name]) => [name as string, code]))

/** People write a type by its name or its code, in letters of any size. */
export const poiTypeCode = (written: string): string =>
  CODES.get(written.trim()) ?? written.trim().toUpperCase()

export const poiTypeName = (code: string | null | undefined): string =>
  code ? (fromTable(POI_TYPES, code.toUpperCase()) ?? code) : '—'
