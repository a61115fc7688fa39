/*
 * Checks the pure functions behind the product page with small made-up records, mainly at their
 * edges: no stock, no SKU, and pictures that aren't a JSON list of names.
 */
import { expect, it } from 'vitest'
import type { EcSku } from '@/core/records/ec/products'
import { initialSku, maxQuantityOf, picturesOf, plainText } from './product'

const sku = (skuId: number, stock: number, status = 1): EcSku => ({
  skuId,
  skuName: '',
  priceYuan: 1,
  stock,
  status,
})

// Stock above the cart's limit is cut to 99. Without stock or without a SKU the bound is still 1,
// never 0.
it.each([
  [sku(1, 250), 99],
  [sku(1, 3), 3],
  [sku(1, 0), 1],
  [undefined, 1],
])('maxQuantityOf of %o is %i', (chosen, bound) => expect(maxQuantityOf(chosen)).toBe(bound))

it('initialSku returns the first SKU that is on sale', () => {
  // SKU 1 has no stock and SKU 2 has another status, so SKU 3 is chosen.
  expect(initialSku([sku(1, 0), sku(2, 5, 2), sku(3, 5)])?.skuId).toBe(3)
  expect(initialSku([sku(1, 0), sku(2, 0)])?.skuId).toBe(1)
  expect(initialSku([])).toBeUndefined()
})

it.each([
  ['["a.jpg","b.jpg"]', ['a.jpg', 'b.jpg']],
  ['[]', ['cover.jpg']],
  ['{"a":1}', ['cover.jpg']],
  ['a.jpg,b.jpg', ['cover.jpg']],
  [undefined, ['cover.jpg']],
])('picturesOf a product with %s are %j', (imagesJson, pictures) =>
  expect(
    picturesOf({ productId: 1, productName: '', minPriceYuan: 1, coverImage: 'cover.jpg', imagesJson }),
  ).toEqual(pictures),
)

it('plainText removes the markup of a description', () => {
  expect(plainText(' <p onclick="x()">头水紫菜</p><img src=x onerror=alert(1)> ')).toBe('头水紫菜')
  expect(plainText('<p>存放在 <5℃ 的冰箱里，超过 >3 天请勿食用</p>')).toBe(
    '存放在 <5℃ 的冰箱里，超过 >3 天请勿食用',
  )
})
