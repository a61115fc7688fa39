import { formatDate } from '../../src/core/lib/dates'
import { refuse } from './refusal'
import type { Scope } from './world'

const MAX_RANGE_DAYS = 366

/** Yesterday at a time like "17:00", for seeded work that is still open today. */
export const yesterdayAt = (scope: Scope, clock: string): number =>
  new Date(`${scope.day(-1)}T${clock}`).getTime()

/** Whole days from today to a day; negative once it has passed. */
export const daysUntil = (scope: Scope, day: string): number =>
  Math.round((Date.parse(day) - Date.parse(scope.day())) / 86_400_000)

/** Every day from the first to the last, both included. Empty when the last is before the first. */
export function daysBetween(from: string, to: string): string[] {
  const days: string[] = []
  for (const date = new Date(`${from}T12:00`); formatDate(date) <= to; date.setDate(date.getDate() + 1)) {
    if (days.push(formatDate(date)) > MAX_RANGE_DAYS) refuse('日期区间不能超过一年')
  }
  return days
}

/** Minutes from midnight to a time like "09:30". */
export const minutesOf = (clock: string): number => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3, 5))

/** The time as "09:30", from minutes since midnight. */
export const clockOf = (minutes: number): string =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':')
