import { weekdayText } from '@/core/lib/calendar'
import type { ShowSession } from '@/core/records/ec/bookings'

export interface ProgrammeDay {
  /** Like "2027-03-09". Empty for sessions without a date. */
  date: string
  /** Like "09". */
  day: string
  /** Like "3 月 · 周二". */
  month: string
  sessions: ShowSession[]
}

/** Groups the sessions by day, in the order of the service. */
export function programmeOf(sessions: ShowSession[]): ProgrammeDay[] {
  const days = new Map<string, ShowSession[]>()
  for (const session of sessions) {
    const date = session.sessionDate ?? ''
    days.set(date, [...(days.get(date) ?? []), session])
  }
  return [...days].map(([date, ofDay]) => ({
    date,
    day: date.slice(8, 10) || '--',
    month: [`${Number(date.slice(5, 7)) || '--'} 月`, weekdayText(date)].filter(Boolean).join(' · '),
    sessions: ofDay,
  }))
}
