/*
 * Formats the validity of a pass as "start ~ end", with NO_VALUE for a missing or empty date.
 */
import { NO_VALUE } from '@/core/lib/money'
import type { AnnualPassRecord } from '@/core/records/annualPasses'

export const validityText = ({ validStart, validEnd }: AnnualPassRecord): string =>
  `${validStart || NO_VALUE} ~ ${validEnd || NO_VALUE}`
