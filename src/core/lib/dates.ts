import { serviceNow } from '@/core/http/serviceClock'
import { NO_VALUE } from './money'

const PARK_ZONE_MINUTES = 8 * 60

const twoDigits = (part: number) => String(part).padStart(2, '0')

/** A moment as the clocks of the park show it, wherever this machine stands. */
function atPark(milliseconds: number): Date {
  const time = new Date(milliseconds)
  time.setMinutes(time.getMinutes() + time.getTimezoneOffset() + PARK_ZONE_MINUTES)
  return time
}

/** What the park's clocks show now: this machine's may be wrong, by a day or by a zone. */
export const parkNow = () => atPark(serviceNow())

/** A plain date or a date-time without zone is the park's; a text of digits is a count of milliseconds. */
function pointInTime(value: Date | number | string): Date {
  if (value instanceof Date) return value
  if (typeof value === 'number' || /^\d+$/.test(value)) return atPark(Number(value))
  return new Date(/^\d{4}-\d\d-\d\d$/.test(value) ? `${value}T00:00` : value.replace(' ', 'T'))
}

/** The time of day: 08:05:09. Now when no point in time is given. */
export const clockTime = (time = parkNow()): string =>
  [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(':')

function dateTimeAt(milliseconds: number): string {
  const time = atPark(milliseconds)
  return Number.isNaN(time.getTime()) ? NO_VALUE : `${formatDate(time)} ${clockTime(time)}`
}

/** The date at the park: 2026-01-31. Today when no point in time is given. */
export function formatDate(value: Date | number | string | null = parkNow()): string {
  const time = pointInTime(value ?? '')
  if (Number.isNaN(time.getTime())) return NO_VALUE
  const year = String(time.getFullYear()).padStart(4, '0')
  return `${year}-${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`
}

/** Shows milliseconds as 2026-01-31 08:05:09, and a date-time text as it stands, without "T" and fractions. */
export function formatDateTime(value: number | string | null | undefined): string {
  if (!value) return NO_VALUE
  if (typeof value === 'number' || /^\d+$/.test(value)) return dateTimeAt(Number(value))
  return value.replace('T', ' ').replace(/\.\d+$/, '')
}

/** The same without seconds. */
export const formatMinute = (value: number | string | null | undefined): string =>
  formatDateTime(value).slice(0, 16)

/** For calendars: the days before today. */
export const isPast = (day: Date): boolean => formatDate(day) < formatDate()

/** From six days ago to today. */
export const lastWeek = (): [string, string] => [dateOffset(-6), dateOffset(0)]

/** The date at the park so many days after today, or before it. */
export function dateOffset(days: number): string {
  const date = parkNow()
  date.setDate(date.getDate() + days)
  return formatDate(date)
}
