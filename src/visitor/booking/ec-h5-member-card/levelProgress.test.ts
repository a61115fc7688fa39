import { expect, it } from 'vitest'
import { levelProgress } from './levelProgress'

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
])('with a growth of %s the way to the next level is %s per cent done', (growth, percent) => {
  expect(levelProgress(growth)).toBe(percent)
})
