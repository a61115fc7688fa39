import { fromTable } from '@/core/records/common'
import { POI_TYPES } from '@/core/records/ec/guide'

const CODES = new Map(Object.entries(POI_TYPES).map(([code, name]) => [name as string, code]))

/** The code for a typed name or code: "景点" and " scenic" both become "SCENIC". */
export const poiTypeCode = (typed: string): string => CODES.get(typed.trim()) ?? typed.trim().toUpperCase()

export const poiTypeName = (code: string | null | undefined): string =>
  code ? (fromTable(POI_TYPES, code.toUpperCase()) ?? code) : '—'
