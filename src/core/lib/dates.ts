import { serviceNow } from '@/core/http/serviceClock'
import { NO_VALUE } from './money'

const PARK_ZONE_MINUTES = 8 * 60

const twoDigits = (part: number) => String(part).padStart(2, '0')

/** A Date whose local hours show the park's time (UTC+8), whatever this machine's time zone is. */
function atPark(milliseconds: number): Date {
  const time = new Date(milliseconds)
  time.setMinutes(time.getMinutes() + time.getTimezoneOffset() + PARK_ZONE_MINUTES)
  return time
}

/** The park's current time; this machine's clock and time zone may be wrong. */
export const parkNow = () => atPark(serviceNow())

/**
 * A date or date-time without a time zone is the park's. Numbers, also as texts, are milliseconds since 1970.
 */
function pointInTime(value: Date | number | string): Date {
  if (value instanceof Date) return value
  if (typeof value === 'number' || /^\d+$/.test(value)) return atPark(Number(value))
  return new Date(/^\d{4}-\d\d-\d\d$/.test(value) ? `${value}T00:00` : value.replace(' ', 'T'))
}

/** Time of day like "08:05:09"; the current one by default. */
export const clockTime = (time = parkNow()): string =>
  [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(':')

function dateTimeAt(milliseconds: number): string {
  const time = atPark(milliseconds)
  return Number.isNaN(time.getTime()) ? NO_VALUE : `${formatDate(time)} ${clockTime(time)}`
}

/** Date at the park like "2026-01-31"; today's by default. */
export function formatDate(value: Date | number | string | null = parkNow()): string {
  const time = pointInTime(value ?? '')
  if (Number.isNaN(time.getTime())) return NO_VALUE
  const year = String(time.getFullYear()).padStart(4, '0')
  return `${year}-${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`
}

/**
 * Milliseconds since 1970 become "2026-01-31 08:05:09". A date-time text only loses its "T" and fractions of
 * a second.
 */
export function formatDateTime(value: number | string | null | undefined): string {
  if (!value) return NO_VALUE
  if (typeof value === 'number' || /^\d+$/.test(value)) return dateTimeAt(Number(value))
  return value.replace('T', ' ').replace(/\.\d+$/, '')
}

/** Like `formatDateTime`, without seconds: "2026-01-31 08:05". */
export const formatMinute = (value: number | string | null | undefined): string =>
  formatDateTime(value).slice(0, 16)

/** Whether a day is before today; for date pickers. */
export const isPast = (day: Date): boolean => formatDate(day) < formatDate()

/** The first and the last of the past seven days, today included. */
export const lastWeek = (): [string, string] => [dateOffset(-6), dateOffset(0)]

/** The date at the park `days` after today; a negative number gives an earlier date. */
export function dateOffset(days: number): string {
  const date = parkNow()
  date.setDate(date.getDate() + days)
  return formatDate(date)
}
