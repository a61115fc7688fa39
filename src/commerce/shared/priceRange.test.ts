/*
 * Checks that equal limits appear as one price, even as 12 and '12.00', and that a missing limit
 * takes the other's value.
 */
import { expect, it } from 'vitest'
import type { NumberLike } from '@/core/lib/money'
import { priceRange } from './priceRange'

it.each<[NumberLike, NumberLike, string]>([
  [12, '12.00', '¥12.00'],
  [12, 30, '¥12.00 ~ ¥30.00'],
  [12, null, '¥12.00'],
  [undefined, 30, '¥30.00'],
  [undefined, null, '—'],
])('shows the price range from %s to %s as %s', (lowest, highest, text) => {
  expect(priceRange(lowest, highest)).toBe(text)
})
