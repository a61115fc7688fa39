/*
 * Checks `termTone` on both sides of its two limits, and after the end.
 */
import { expect, it } from 'vitest'
import { termTone } from './tenantLabels'

it.each([
  [-3, 'danger'],
  [30, 'danger'],
  [31, 'warning'],
  [90, 'warning'],
  [91, 'success'],
])('shows a contract with %d days left as %s', (daysLeft, tone) => {
  expect(termTone(daysLeft)).toBe(tone)
})
