import { formatDate } from '@/core/lib/dates'

const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

/** The weekday of a date such as 2027-03-09; empty for anything that is no date. */
export const weekdayText = (date: string): string => WEEKDAYS[new Date(`${date}T00:00`).getDay()] ?? ''

export const dayLabel = (date: string): string => (date === formatDate() ? '今天' : weekdayText(date))

/** 03 月 09 日 周二 */
export const longDayText = (date: string): string =>
  weekdayText(date) && `${date.slice(5, 7)} 月 ${date.slice(8, 10)} 日 ${weekdayText(date)}`
