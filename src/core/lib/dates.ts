import { NO_VALUE } from './money'

const twoDigits = (part: number) => String(part).padStart(2, '0')

/** A plain date or a date-time without zone means local time; a text of digits is a count of milliseconds. */
function pointInTime(value: Date | number | string): Date {
  if (typeof value !== 'string') return new Date(value)
  if (/^\d+$/.test(value)) return new Date(Number(value))
  return new Date(/^\d{4}-\d\d-\d\d$/.test(value) ? `${value}T00:00` : value.replace(' ', 'T'))
}

/** The time of day: 08:05:09. Now when no point in time is given. */
export const clockTime = (time: Date = new Date()): string =>
  [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(':')

function dateTimeAt(milliseconds: number): string {
  const time = new Date(milliseconds)
  return Number.isNaN(time.getTime()) ? NO_VALUE : `${formatDate(time)} ${clockTime(time)}`
}

/** The local date: 2026-01-31. Today when no point in time is given. */
export function formatDate(value: Date | number | string | null = new Date()): string {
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

/** The local date so many days after today, or after another moment, or before it. */
export function dateOffset(days: number, from = Date.now()): string {
  const date = new Date(from)
  date.setDate(date.getDate() + days)
  return formatDate(date)
}
