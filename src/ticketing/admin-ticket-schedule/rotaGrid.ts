import { mondayOf, moveDay, weekdayText } from '@/core/lib/calendar'
import type { RotaEntry, RotaRange } from '@/core/records/rota'

/** Monday and Sunday of the week of a day. */
export function weekOf(day: string): [from: string, to: string] {
  const monday = mondayOf(day)
  return [monday, moveDay(monday, 6)]
}

export interface RotaGrid {
  days: Array<{ date: string; label: string; weekday: string }>
  people: Array<{
    staffNo: string
    staffName: string
    /** One entry per day, undefined on a day off. */
    entries: Array<RotaEntry | undefined>
  }>
}

/** One row per staff number. If a day has several entries, the last one counts. */
export function gridOf({ dates, items = [] }: RotaRange): RotaGrid {
  const people = new Map<string, { staffName: string; byDay: Map<string, RotaEntry> }>()
  for (const entry of items) {
    const person = people.get(entry.staffNo) ?? { staffName: entry.staffName, byDay: new Map() }
    person.byDay.set(entry.scheduleDate, entry)
    people.set(entry.staffNo, person)
  }
  return {
    days: dates.map((date) => ({
      date,
      label: `${Number(date.slice(5, 7))}/${Number(date.slice(8, 10))}`,
      weekday: weekdayText(date),
    })),
    people: [...people].map(([staffNo, { staffName, byDay }]) => ({
      staffNo,
      staffName,
      entries: dates.map((date) => byDay.get(date)),
    })),
  }
}
