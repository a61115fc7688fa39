import { formatDate } from './dates'

// Days are 'YYYY-MM-DD' and months 'YYYY-MM', as the services write them.

/** At noon, so that a step of days across a change of the clock ends on the right day. */
const dateOf = (day: string) => new Date(`${day}T12:00:00`)

/** Whether something is a day that there is: the 30th of February is none. */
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

/** Empty for anything that is no day. */
export const weekdayText = (day: string): string => WEEKDAYS[dateOf(day).getDay()] ?? ''

/** The first day of the week in which a day lies. */
export const mondayOf = (day: string): string => moveDay(day, -((dateOf(day).getDay() + 6) % 7))

/** The weeks of a month from Monday; a day of a neighbouring month is an empty text. */
export function monthWeeks(month: string): string[][] {
  const weeks: string[][] = []
  for (let start = mondayOf(`${month}-01`); monthOf(start) <= month; start = moveDay(start, 7)) {
    weeks.push(
      Array.from({ length: 7 }, (_, weekday) => moveDay(start, weekday)).map((day) =>
        monthOf(day) === month ? day : '',
      ),
    )
  }
  return weeks
}
