import { formatDateTime } from '@/core/lib/dates'
import { formatThousands, type NumberLike } from '@/core/lib/money'

export const countText = (count: NumberLike): string => formatThousands(count ?? 0)

/** For example "45.7%" for 0.4567. */
export const rateText = (share: number | null | undefined): string =>
  share ? `${(share * 100).toFixed(1)}%` : '0%'

/** Month, day, hour and minute. Empty without a time. */
export const shortTime = (time: string | null | undefined): string =>
  time ? formatDateTime(time).slice(5, 16) : ''
