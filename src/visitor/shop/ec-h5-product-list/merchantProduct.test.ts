import { expect, it } from 'vitest'
import { hotScore } from './merchantProduct'

it('weighs sales above views', () => {
  const product = { productId: 1, productName: '', minPriceYuan: 1 }
  expect(hotScore({ ...product, salesCount: 10, viewCount: 7 })).toBe(37)
  expect(hotScore(product)).toBe(0)
})
