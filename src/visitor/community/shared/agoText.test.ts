/*
 * Checks `agoText` against a clock stopped at 09:30:00: an age of 59 seconds still gives 刚刚, 60
 * seconds give one minute.
 */
import { expect, it, vi } from 'vitest'
import { agoText } from './agoText'

it.each([
  ['2027-03-01 09:29:01', '刚刚'],
  ['2027-03-01 09:29:00', '1 分钟前'],
  ['2027-03-01 08:30:00', '1 小时前'],
  ['2027-02-28 09:30:01', '23 小时前'],
  ['2027-02-28 09:30:00', '1 天前'],
  ['2027-03-01 09:30:01', ''],
  ['昨天', ''],
  [undefined, ''],
])('agoText shows %s as "%s"', (time, text) => {
  vi.useFakeTimers({ now: new Date('2027-03-01T09:30:00') })
  expect(agoText(time)).toBe(text)
  vi.useRealTimers()
})
