/*
 * Checks that 0 and 22 characters take 12 seconds, and longer texts more.
 */
import { expect, it } from 'vitest'
import { cycleSeconds } from './cycle'

it.each([
  [0, 12],
  [22, 12],
  [23, 13],
  [30, 17],
  [100, 55],
])('lets %d characters pass in %d s', (length, seconds) => {
  expect(cycleSeconds('字'.repeat(length))).toBe(seconds)
})
