/*
 * Pins the counting rules of the quota page with tables of cases. The first table runs the same
 * counts through two sets of colour limits, the second covers the order in which a day is
 * classified, and the last block covers how calendar rows become a map by date. No service is
 * involved, since the tested functions work on plain values.
 */
import { describe, expect, it } from 'vitest'
import { daysByDate, dayState, occupiedPercent, toneOfPercent } from './quotas'

const QUOTA_TAB = { amber: 70, red: 90 }
const DAY_TABLE = { amber: 80, red: 100 }

// With 45 of 50 the share is 90 percent, which is red under QUOTA_TAB but only amber under
// DAY_TABLE. The last two rows cover the bounds: 120 of 100 is capped at 100, and a total of 0
// gives 0 instead of a division by zero.
it.each([
  { sold: 45, reserved: 0, total: 50, percent: 90, tab: 'bad', day: 'warn' },
  { sold: 30, reserved: 5, total: 50, percent: 70, tab: 'warn', day: 'brand' },
  { sold: 80, reserved: 0, total: 100, percent: 80, tab: 'warn', day: 'warn' },
  { sold: 1, reserved: 0, total: 200, percent: 1, tab: 'brand', day: 'brand' },
  { sold: 70, reserved: 50, total: 100, percent: 100, tab: 'bad', day: 'bad' },
  { sold: 3, reserved: 0, total: 0, percent: 0, tab: 'brand', day: 'brand' },
])(
  'shows the right colour for $sold sold and $reserved reserved of $total',
  ({ percent, tab, day, ...counts }) => {
    expect(occupiedPercent({ ...counts, left: 0 })).toBe(percent)
    expect(toneOfPercent(percent, QUOTA_TAB)).toBe(tab)
    expect(toneOfPercent(percent, DAY_TABLE)).toBe(day)
  },
)

// With 21 left of 100, 79 percent is gone, one short of the limit. A total of 0 wins over any
// number left.
it.each([
  [{ total: 100, left: 21 }, 'plenty'],
  [{ total: 100, left: 20 }, 'tight'],
  [{ total: 100, left: 0 }, 'soldOut'],
  [{ total: 100, left: -3 }, 'soldOut'],
  [{ total: 0, left: 50 }, 'unset'],
])('classifies a day with %o as %s', (day, state) => {
  expect(dayState(day)).toBe(state)
})

describe('the days of a month', () => {
  it('are read with either set of field names, and skipped without a date', () => {
    const days = daysByDate([
      { date: '2027-05-01', total: 100, left: 20 },
      { day: '2027-05-02', totalCount: 50, leftCount: 0 },
      { day: '2027-05-03' },
      { total: 9 },
    ])
    expect([...days]).toEqual([
      ['2027-05-01', { total: 100, left: 20 }],
      ['2027-05-02', { total: 50, left: 0 }],
      ['2027-05-03', { total: 0, left: 0 }],
    ])
  })

  it.each([null, { rows: [] }, 'no' as never])('are empty for the reply %o', (reply) => {
    expect(daysByDate(reply).size).toBe(0)
  })
})
