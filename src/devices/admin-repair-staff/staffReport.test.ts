/*
 * Checks the pure functions behind the staff report: stars for a score, the requested period and
 * the chat text. The date is fixed before each test, because a period without a selection is
 * derived from today.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { messageText, periodOf, starsOf, type PeriodChoice } from './staffReport'

beforeEach(() => {
  // Half past midnight local time is still 8 March in UTC for zones further ahead, so a period
  // built from the UTC date would end a day early.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-09T00:30:00') })
})
afterEach(() => {
  vi.useRealTimers()
})

it.each([
  [undefined, '☆☆☆☆☆'],
  [3.4, '★★★☆☆'],
  [3.5, '★★★★☆'],
  [7, '★★★★★'],
])('shows a score of %s as %s', (score, stars) => {
  expect(starsOf(score)).toBe(stars)
})

it.each<[PeriodChoice, object]>([
  [{ mode: 'month', month: '2026-12' }, { month: '2026-12' }],
  [{ mode: 'month', month: null }, { month: '2027-03' }],
  [
    { mode: 'range', range: ['2027-01-05', '2027-02-01'] },
    { from: '2027-01-05', to: '2027-02-01' },
  ],
  [
    { mode: 'range', range: null },
    { from: '2027-03-01', to: '2027-03-09' },
  ],
])('requests the right period for the selection %o', (choice, period) => {
  expect(periodOf(choice)).toEqual(period)
})

it('formats the report for a chat: no byte order mark, no empty lines, wide spaces instead of commas', () => {
  const csv = '\uFEFF工号,姓名,派单\r\nJX001,石敢当,5\r\n  \r\n'
  expect(messageText({ csv, rangeFrom: '2027-03-01', rangeTo: '2027-03-09' })).toBe(
    '检修统计 2027-03-01 ~ 2027-03-09\n工号　姓名　派单\nJX001　石敢当　5',
  )
})
