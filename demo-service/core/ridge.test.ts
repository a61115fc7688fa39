import { expect, it } from 'vitest'
import { createDice } from './dice'
import { ridge } from './ridge'

it('finds the weights behind its samples, and shares them between two inputs that say the same', () => {
  const dice = createDice(1)
  const samples = Array.from({ length: 200 }, () => [dice.below(100) / 100, dice.below(100) / 100])
  const scores = samples.map(([a, b]) => 0.5 * a! - 0.2 * b! + 3)
  const { weights, offset, mae, r2 } = ridge(samples, scores, 0.0001)
  expect([...weights, offset].map((weight) => Number(weight.toFixed(3)))).toEqual([0.5, -0.2, 3])
  expect(mae).toBeLessThan(0.001)
  expect(r2).toBeGreaterThan(0.999)

  const [one, other] = ridge(
    samples.map(([a]) => [a!, a!]),
    samples.map(([a]) => a!),
  ).weights
  expect(one).toBeCloseTo(other!)
  expect(one! + other!).toBeCloseTo(1, 1)
})
