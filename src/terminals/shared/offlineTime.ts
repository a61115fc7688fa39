import { formatDate, formatDateTime } from '@/core/lib/dates'

/** The time of an offline record: in UTC, but without a time zone, such as "2027-01-31 01:05:00". */
export const utcText = (time: number): string => new Date(time).toISOString().slice(0, 19).replace('T', ' ')

const pointInTime = (occurredAt: string): number => new Date(`${occurredAt.replace(' ', 'T')}Z`).getTime()

export const localTime = (occurredAt: string): string => formatDateTime(pointInTime(occurredAt))

export const localDay = (occurredAt: string): string => formatDate(pointInTime(occurredAt))
