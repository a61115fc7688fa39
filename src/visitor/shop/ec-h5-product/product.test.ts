import { expect, it } from 'vitest'
import type { EcSku } from '@/core/records/ec/products'
import { firstChoice, picturesOf, plainText, quantityBound } from './product'

const sku = (skuId: number, stock: number, status = 1): EcSku => ({
  skuId,
  skuName: '',
  priceYuan: 1,
  stock,
  status,
})

it.each([
  [sku(1, 250), 99],
  [sku(1, 3), 3],
  [sku(1, 0), 1],
  [undefined, 1],
])('of %o at most %i can be bought', (chosen, bound) => expect(quantityBound(chosen)).toBe(bound))

it('opens with the first SKU that can be bought', () => {
  expect(firstChoice([sku(1, 0), sku(2, 5, 2), sku(3, 5)])?.skuId).toBe(3)
  expect(firstChoice([sku(1, 0), sku(2, 0)])?.skuId).toBe(1)
  expect(firstChoice([])).toBeUndefined()
})

it.each([
  ['["a.jpg","b.jpg"]', ['a.jpg', 'b.jpg']],
  ['[]', ['cover.jpg']],
  ['{"a":1}', ['cover.jpg']],
  ['a.jpg,b.jpg', ['cover.jpg']],
  [undefined, ['cover.jpg']],
])('draws from %s the pictures %j', (imagesJson, pictures) =>
  expect(
    picturesOf({ productId: 1, productName: '', minPriceYuan: 1, coverImage: 'cover.jpg', imagesJson }),
  ).toEqual(pictures),
)

it('reads a description without its markup', () => {
  expect(plainText(' <p onclick="x()">头水紫菜</p><img src=x onerror=alert(1)> ')).toBe('头水紫菜')
  expect(plainText('<p>存放在 <5℃ 的冰箱里，超过 >3 天请勿食用</p>')).toBe(
    '存放在 <5℃ 的冰箱里，超过 >3 天请勿食用',
  )
})
