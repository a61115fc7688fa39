/*
 * Checks the weighting with real numbers: 10 sales and 7 views give 10 × 3 + 7 = 37.
 */
import { expect, it } from 'vitest'
import { hotScoreOf } from './merchantProduct'

it('hotScoreOf counts a sale more than a view', () => {
  const product = { productId: 1, productName: '', minPriceYuan: 1 }
  expect(hotScoreOf({ ...product, salesCount: 10, viewCount: 7 })).toBe(37)
  expect(hotScoreOf(product)).toBe(0)
})
