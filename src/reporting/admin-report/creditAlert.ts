import { centsOf, formatMoney, type Yuan } from '@/core/lib/money'
import { storageGet, storageSet } from '@/core/lib/storage'
import type { ReportRow } from '@/core/records/reports'

const KEY = 'tp_agency_credit_threshold'

/** In cents. Agencies with at most this much credit left trigger the alert. 0 turns it off. */
export function creditThreshold(): number {
  const yuan = Number(storageGet(KEY, '0'))
  return Number.isFinite(yuan) ? Math.max(0, centsOf(yuan)) : 0
}

/** Stored in yuan in this browser, for all of its users. */
export const saveThreshold = (yuan: Yuan | null | undefined): boolean => storageSet(KEY, String(yuan ?? 0))

export const isCreditLow = ({ remainingCent }: ReportRow, threshold: number): boolean =>
  threshold > 0 && Number(remainingCent ?? 0) <= threshold

export const remainingText = ({ agencyName, remainingCent }: ReportRow): string =>
  `${agencyName}：剩余 ${formatMoney(remainingCent ?? 0)}`
