/*
 * Checks the current term, the next one and the days between them at fixed times, including the
 * wrap at 360 degrees.
 */
import { expect, it } from 'vitest'
import { currentSolarTerm } from './solarTerms'

it.each([
  ['2026-03-10T12:00Z', '惊蛰', '春分', 11, '2026-03-20T14:3'],
  // The longitude has just passed 360 degrees, and begins at 0 again.
  ['2026-03-20T18:00Z', '春分', '清明', 16, '2026-04-0'],
  ['2026-06-21T00:00Z', '芒种', '夏至', 1, '2026-06-21T08:1'],
])('currentSolarTerm on %s is %s, before %s', (time, name, nextName, daysToNext, nextStart) => {
  const term = currentSolarTerm(new Date(time))
  expect(term).toMatchObject({ name, nextName, daysToNext })
  // The expected text is only the beginning of the time, which leaves the last digits open.
  expect(term.nextStart.toISOString()).toContain(nextStart)
})
