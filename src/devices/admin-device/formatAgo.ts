import { parkNow } from '@/core/lib/dates'
import { NO_VALUE } from '@/core/lib/money'

const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/**
 * Returns how long ago a local time was, such as "3 分钟前". Future times count as now, because clocks differ.
 */
export function formatAgo(value: string | null | undefined): string {
  const time = Date.parse((value ?? '').replace('T', ' ').replace(/-/g, '/'))
  if (Number.isNaN(time)) return NO_VALUE
  const seconds = Math.max(0, Math.floor((+parkNow() - time) / 1000))
  if (seconds < MINUTE) return `${seconds} 秒前`
  if (seconds < HOUR) return `${Math.floor(seconds / MINUTE)} 分钟前`
  if (seconds < DAY) return `${Math.floor(seconds / HOUR)} 小时前`
  return `${Math.floor(seconds / DAY)} 天前`
}
