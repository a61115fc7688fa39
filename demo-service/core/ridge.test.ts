/*
 * Checks the regression against scores made from a known rule, and its shortcut for unseen samples
 * against the slow way of computing the same error. Seeded dice supply the samples.
 */
import { expect, it } from 'vitest'
import { createDice } from './dice'
import { ridge } from './ridge'

it('finds the weights behind its samples, and shares them between two inputs that say the same', () => {
  const dice = createDice(1)
  const samples = Array.from({ length: 200 }, () => [dice.below(100) / 100, dice.below(100) / 100])
  const scores = samples.map(([a, b]) => 0.5 * a! - 0.2 * b! + 3)
  // The tiny penalty hardly shrinks the weights, so they match the rule to three decimals.
  const { weights, offset, mae, r2 } = ridge(samples, scores, 0.0001)
  expect([...weights, offset].map((weight) => Number(weight.toFixed(3)))).toEqual([0.5, -0.2, 3])
  expect(mae).toBeLessThan(0.001)
  expect(r2).toBeGreaterThan(0.999)

  // With equal inputs, any two weights that add up to 1 fit. The penalty on squares favours the
  // even split, about 0.5 each.
  const [one, other] = ridge(
    samples.map(([a]) => [a!, a!]),
    samples.map(([a]) => a!),
  ).weights
  expect(one).toBeCloseTo(other!)
  expect(one! + other!).toBeCloseTo(1, 1)
})

it('knows the error for unseen samples without fitting anew for each', () => {
  const dice = createDice(7)
  const samples = Array.from({ length: 30 }, () => [dice.below(100) / 100, dice.below(100) / 100])
  const scores = samples.map(([a, b]) => 40 + 30 * a! - 12 * b! + dice.below(30) / 10)
  // The slow way: 30 fits, each leaving out the one sample it is then judged by.
  const errors = samples.map((sample, at) => {
    const others = <T>(rows: T[]) => rows.filter((_, other) => other !== at)
    const { weights, offset } = ridge(others(samples), others(scores))
    return Math.abs(scores[at]! - offset - sample[0]! * weights[0]! - sample[1]! * weights[1]!)
  })
  const mean = errors.reduce((sum, error) => sum + error, 0) / errors.length
  expect(ridge(samples, scores).looMae).toBeCloseTo(mean, 8)
})
