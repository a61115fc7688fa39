/*
 * Checks the week grid of a month and the steps between days, weeks and months, mostly at the ends
 * of months and years.
 */
import { describe, expect, it } from 'vitest'
import { mondayOf, monthWeeks, moveDay, moveMonth, weekdayText } from './calendar'

describe('the calendar', () => {
  it.each([
    { month: '2026-06', begins: 'on a Monday', blanks: 0, days: 30, weeks: 5 },
    { month: '2026-02', begins: 'on a Sunday', blanks: 6, days: 28, weeks: 5 },
    { month: '2024-02', begins: 'on a Thursday of a leap year', blanks: 3, days: 29, weeks: 5 },
    { month: '2026-12', begins: 'on a Tuesday, last of its year', blanks: 1, days: 31, weeks: 5 },
    { month: '2026-08', begins: 'on a Saturday', blanks: 5, days: 31, weeks: 6 },
  ])('shows $month, which begins $begins, in $weeks weeks', ({ month, blanks, days, weeks }) => {
    const cells = monthWeeks(month).flat()
    // Weeks start on Monday, so the index of the first day equals the blanks before it. February
    // 2026 has 6 blanks and 28 days, which fill 34 of 35 cells.
    expect(cells.indexOf(`${month}-01`)).toBe(blanks)
    expect(cells.filter(Boolean).at(-1)).toBe(`${month}-${days}`)
    expect([cells.filter(Boolean).length, cells.length]).toEqual([days, weeks * 7])
  })

  it('moves days and months across the end of a month or year', () => {
    expect([moveDay('2026-12-31', 1), moveDay('2026-03-01', -1)]).toEqual(['2027-01-01', '2026-02-28'])
    expect([moveMonth('2026-12', 1), moveMonth('2026-01', -1)]).toEqual(['2027-01', '2025-12'])
  })
})

// Friday is day 5, so its Monday lies (5 + 6) % 7 = 4 days back, in the previous year.
it.each([
  ['2026-03-08', '周日', '2026-03-02'],
  ['2026-03-09', '周一', '2026-03-09'],
  ['2027-01-01', '周五', '2026-12-28'],
])('%s is a %s, and its week began on %s', (day, weekday, monday) => {
  expect([weekdayText(day), mondayOf(day)]).toEqual([weekday, monday])
})
