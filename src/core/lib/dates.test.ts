/*
 * Checks that dates and times show as the park's, UTC+8, whatever the machine's zone. Cases that
 * depend on today freeze the clock first, and a hook gives the real one back afterwards. Texts
 * without a zone keep their digits, while milliseconds are converted.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { clockTime, dateOffset, formatDate, formatDateTime, isPast } from './dates'

const morning = new Date(2026, 0, 31, 8, 5, 9)
/**
 * The same clock time as `morning`, but as a fixed instant: `morning` takes its hours from the
 * machine's zone.
 */
const atPark = Date.parse('2026-01-31T08:05:09+08:00')

afterEach(() => vi.useRealTimers())

// 0, "" and NaN are dropped as falsy. 9e15 gets further, but lies beyond the 8.64e15 milliseconds
// that a Date can hold.
test.each([
  [atPark, '2026-01-31 08:05:09'],
  [String(atPark), '2026-01-31 08:05:09'],
  ['2026-01-31T08:30:00.123', '2026-01-31 08:30:00'],
  ['2026-01-31T08:30:00Z', '2026-01-31 08:30:00Z'],
  ['2026-01-31 08:30', '2026-01-31 08:30'],
  [0, '—'],
  ['', '—'],
  [null, '—'],
  [NaN, '—'],
  [9e15, '—'],
])('formatDateTime shows %j as %s', (value, shown) => expect(formatDateTime(value)).toBe(shown))

test.each([
  [morning, '2026-01-31'],
  [atPark, '2026-01-31'],
  ['2026-01-31', '2026-01-31'],
  ['2026-01-31 23:59:59', '2026-01-31'],
  [null, '—'],
  ['待定', '—'],
])('formatDate shows %j as %s', (value, shown) => expect(formatDate(value)).toBe(shown))

test.each([
  ['2026-12-31', 1, '2027-01-01'],
  ['2026-03-01', -1, '2026-02-28'],
  ['2028-03-01', -1, '2028-02-29'],
  ['2026-05-05', 0, '2026-05-05'],
])('dateOffset on %s, moved by %i days, is %s', (today, days, shown) => {
  // Half an hour before the park's midnight, so a clock running ahead of the park would already be
  // on the next date.
  vi.useFakeTimers({ now: new Date(`${today}T23:30:00+08:00`) })
  expect(dateOffset(days)).toBe(shown)
})

test('isPast is true for yesterday, and still false for today late in the evening', () => {
  vi.useFakeTimers({ now: Date.parse('2026-05-05T23:30:00+08:00') })
  expect([4, 5, 6].map((day) => isPast(new Date(2026, 4, day)))).toEqual([true, false, false])
})

test.each(['America/Los_Angeles', 'Europe/London', 'Pacific/Auckland'])(
  'a machine in %s shows the park’s date and time',
  (zone) => {
    const originalZone = process.env.TZ
    process.env.TZ = zone
    // Still 30 June in Los Angeles and London, so a date read in the machine's own zone would be a
    // day early.
    vi.useFakeTimers({ now: Date.parse('2027-07-01T06:30:00+08:00') })
    expect([formatDate(), dateOffset(1), clockTime(), formatDateTime(Date.now())]).toEqual([
      '2027-07-01',
      '2027-07-02',
      '06:30:00',
      '2027-07-01 06:30:00',
    ])
    process.env.TZ = originalZone
  },
)
