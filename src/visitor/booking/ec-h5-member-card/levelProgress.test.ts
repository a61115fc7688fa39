/*
 * Checks `levelProgressOf` around the level limits: 999 must give 99, not a rounded 100, and 1000
 * restarts at 0.
 */
import { expect, it } from 'vitest'
import { levelProgressOf } from './levelProgress'

it.each([
  [undefined, 0],
  [0, 0],
  [500, 50],
  [999, 99],
  [1000, 0],
  [3000, 50],
  [5000, 0],
  [12_500, 50],
  [19_999, 99],
  [20_000, 100],
  [50_000, 100],
])('with a growth of %s, the progress to the next level is %s per cent', (growth, percent) => {
  expect(levelProgressOf(growth)).toBe(percent)
})
