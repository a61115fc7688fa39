/*
 * Tests the colours of `termTone` around 30 and 90 days, and below zero.
 */
import { expect, it } from 'vitest'
import { termTone } from './tenantWords'

it.each([
  [-3, 'danger'],
  [30, 'danger'],
  [31, 'warning'],
  [90, 'warning'],
  [91, 'success'],
])('a term with %d days left is shown as %s', (daysLeft, tone) => {
  expect(termTone(daysLeft)).toBe(tone)
})
