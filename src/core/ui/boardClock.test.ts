/*
 * Checks the date and time texts for a moment with single-digit parts.
 */
import { expect, it } from 'vitest'
import { clockTexts } from './boardClock'

it('the date has no leading zeros, but the time does', () => {
  expect(clockTexts(new Date(2027, 0, 3, 8, 5, 9))).toEqual({
    date: '2027 年 1 月 3 日 星期日',
    time: '08:05:09',
  })
})
