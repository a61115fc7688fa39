import { dateOffset } from '@/core/lib/dates'
import type { CheckinDay } from '@/core/records/ec/visitors'

export interface WeekDay {
  date: string
  /** The day of the month. */
  day: number
  done: boolean
  isToday: boolean
}

/** The last seven days including today, with the visitor's check-ins. */
export const lastWeek = (checkins: CheckinDay[]): WeekDay[] =>
  [-6, -5, -4, -3, -2, -1, 0].map((offset) => {
    const date = dateOffset(offset)
    return {
      date,
      day: Number(date.slice(-2)),
      done: checkins.some(({ checkinDate }) => checkinDate === date),
      isToday: offset === 0,
    }
  })
