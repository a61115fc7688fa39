import { parkNow } from '@/core/lib/dates'

const MINUTE_S = 60
const HOUR_S = 60 * MINUTE_S
const DAY_S = 24 * HOUR_S

/** Time since a local time such as "2027-01-31 08:05:09"; '' if it is in the future or invalid. */
export function agoText(time: string | null | undefined): string {
  // Older phones can't parse a date with dashes and a time.
  const seconds = (+parkNow() - Date.parse((time ?? '').replaceAll('-', '/'))) / 1000
  if (!(seconds >= 0)) return ''
  if (seconds < MINUTE_S) return '刚刚'
  if (seconds < HOUR_S) return `${Math.floor(seconds / MINUTE_S)} 分钟前`
  if (seconds < DAY_S) return `${Math.floor(seconds / HOUR_S)} 小时前`
  return `${Math.floor(seconds / DAY_S)} 天前`
}
