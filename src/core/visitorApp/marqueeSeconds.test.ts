/*
 * Checks the pass time: 0.55 s per character, rounded, and at least 12 s.
 */
import { expect, it } from 'vitest'
import { marqueeSeconds } from './marqueeSeconds'

it.each([
  [0, 12],
  [22, 12],
  [23, 13],
  [30, 17],
  [100, 55],
])('a welcome text of %d characters takes %d s', (length, seconds) => {
  expect(marqueeSeconds('字'.repeat(length))).toBe(seconds)
})
