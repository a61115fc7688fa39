import { formatDateTime } from '@/core/lib/dates'
import { formatThousands, type Figure } from '@/core/lib/money'

export const countText = (count: Figure): string => formatThousands(count ?? 0)

/** A share of 0.4567 as 45.7%. */
export const rateText = (share: number | null | undefined): string =>
  share ? `${(share * 100).toFixed(1)}%` : '0%'

/** Month, day and minute; nothing for what hasn't happened yet. */
export const shortTime = (time: string | null | undefined): string =>
  time ? formatDateTime(time).slice(5, 16) : ''
