import { expect, it } from 'vitest'
import type { Figure } from '@/core/lib/money'
import { priceRange } from './priceRange'

it.each<[Figure, Figure, string]>([
  [12, '12.00', '¥12.00'],
  [12, 30, '¥12.00 ~ ¥30.00'],
  [12, null, '¥12.00'],
  [undefined, 30, '¥30.00'],
  [undefined, null, '—'],
])('a product sold from %s to %s says %s', (lowest, highest, text) => {
  expect(priceRange(lowest, highest)).toBe(text)
})
