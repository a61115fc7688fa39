import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { messageText, periodOf, starsOf, type Choice } from './staffReport'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-09T00:30:00') }))
afterEach(() => void vi.useRealTimers())

it.each([
  [undefined, '☆☆☆☆☆'],
  [3.4, '★★★☆☆'],
  [3.5, '★★★★☆'],
  [7, '★★★★★'],
])('shows a score of %s as %s', (score, stars) => {
  expect(starsOf(score)).toBe(stars)
})

it.each<[Choice, object]>([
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
])('asks for the period of %o', (choice, period) => {
  expect(periodOf(choice)).toEqual(period)
})

it('writes the report for a chat: no file mark, no empty lines, wide blanks for commas', () => {
  const csv = '\uFEFF工号,姓名,派单\r\nJX001,石敢当,5\r\n  \r\n'
  expect(messageText({ csv, rangeFrom: '2027-03-01', rangeTo: '2027-03-09' })).toBe(
    '检修统计 2027-03-01 ~ 2027-03-09\n工号　姓名　派单\nJX001　石敢当　5',
  )
})
