import { centsOf, formatMoney, type Yuan } from '@/core/lib/money'
import { storageGet, storageSet } from '@/core/lib/storage'
import type { ReportRow } from '@/core/records/reports'

const KEY = 'tp_agency_credit_threshold'

/** In cents: an agency that has so much credit left, or less, raises the alert. 0 stands for no alert. */
export function creditThreshold(): number {
  const yuan = Number(storageGet(KEY, '0'))
  return Number.isFinite(yuan) ? Math.max(0, centsOf(yuan)) : 0
}

/** Kept as it was typed, in yuan, for everybody at this machine. */
export const keepThreshold = (yuan: Yuan | null | undefined): boolean => storageSet(KEY, String(yuan ?? 0))

export const isLow = ({ remainingCent }: ReportRow, threshold: number): boolean =>
  threshold > 0 && Number(remainingCent ?? 0) <= threshold

export const remainingText = ({ agencyName, remainingCent }: ReportRow): string =>
  `${agencyName}：剩余 ${formatMoney(remainingCent ?? 0)}`
