import { formatDate } from '@/core/lib/dates'
import { weekdayText } from '@/core/lib/calendar'
import { NO_VALUE } from '@/core/lib/money'

/** "今天" or the weekday. */
export const dayLabel = (date: string): string => (date === formatDate() ? '今天' : weekdayText(date))

/** Like "03 月 09 日". An incomplete date is returned unchanged. */
export const dayText = (date = ''): string =>
  date.length < 10 ? date || NO_VALUE : `${date.slice(5, 7)} 月 ${date.slice(8, 10)} 日`

/** Like "03 月 09 日 周二". Empty for an invalid date. */
export const longDayText = (date: string): string =>
  weekdayText(date) && `${dayText(date)} ${weekdayText(date)}`
