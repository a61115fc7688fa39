import { formatDate } from './dates'

// Days are 'YYYY-MM-DD' and months 'YYYY-MM', as the services write them.

/** At noon, so that adding days gives the right date when daylight saving time begins or ends. */
const dateOf = (day: string) => new Date(`${day}T12:00:00`)

/** Whether a value is an existing date like "2027-01-31"; "2027-02-30" isn't. */
export const isDay = (text: unknown): text is string =>
  typeof text === 'string' && /^\d{4}-\d\d-\d\d$/.test(text) && moveDay(text, 0) === text

export const monthOf = (day: string) => day.slice(0, 7)

export function moveDay(day: string, days: number): string {
  const date = dateOf(day)
  date.setDate(date.getDate() + days)
  return formatDate(date)
}

export function moveMonth(month: string, months: number): string {
  const date = dateOf(`${month}-01`)
  date.setMonth(date.getMonth() + months)
  return monthOf(formatDate(date))
}

const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

/** Like "周一"; empty for an invalid date. */
export const weekdayText = (day: string): string => WEEKDAYS[dateOf(day).getDay()] ?? ''

/** The Monday of the week that contains `day`. */
export const mondayOf = (day: string): string => moveDay(day, -((dateOf(day).getDay() + 6) % 7))

/** The weeks of a month, each with 7 days from Monday. Days of other months are empty texts. */
export function monthWeeks(month: string): string[][] {
  const weeks: string[][] = []
  for (let start = mondayOf(`${month}-01`); monthOf(start) <= month; start = moveDay(start, 7)) {
    const days = Array.from({ length: 7 }, (_, weekday) => moveDay(start, weekday))
    weeks.push(days.map((day) => (monthOf(day) === month ? day : '')))
  }
  return weeks
}
