import { weekdayText } from '@/core/lib/calendar'
import { formatDate } from '@/core/lib/dates'

export const dayLabel = (date: string): string => (date === formatDate() ? '今天' : weekdayText(date))

/** 03 月 09 日 周二 */
export const longDayText = (date: string): string =>
  weekdayText(date) && `${date.slice(5, 7)} 月 ${date.slice(8, 10)} 日 ${weekdayText(date)}`
