import { describe, expect, it } from 'vitest'
import { addToCart, cartCount, readVisitorCart, writeVisitorCart, type VisitorCartLine } from './cart'

const line = (productId: number | string, skuId: number | string, quantity = 1): VisitorCartLine => ({
  productId,
  skuId,
  name: '烤虾干',
  coverImage: '',
  spec: '250g',
  price: 58,
  categoryCode: 'FOOD',
  merchantId: 1,
  merchantName: '',
  quantity,
})

describe('the cart of this device', () => {
  it.each([
    [
      'the same SKU raises the quantity, whether its ids are numbers or text',
      line(12, 3, 1),
      line('12', '3', 2),
      [3],
    ],
    ['another SKU of the product is a line of its own', line(12, 3), line(12, 4), [1, 1]],
    ['the sum is not cut off', line(12, 3, 98), line(12, 3, 5), [103]],
  ])('%s', (_case, before, added, quantities) => {
    addToCart(before)
    addToCart(added)
    expect(readVisitorCart().map(({ quantity }) => quantity)).toEqual(quantities)
  })

  it.each(['', 'no json', '{"quantity":3}', 'null', '[null, 7]'])(
    'is empty when "%s" is stored',
    (stored) => {
      localStorage.setItem('ec_cart', stored)
      expect(readVisitorCart()).toEqual([])
      addToCart(line(1, 1, 2))
      expect(cartCount()).toBe(2)
    },
  )

  it('counts lines of older versions by what they say', () => {
    writeVisitorCart([
      line(1, 1, 2),
      { ...line(1, 2), quantity: '3' },
      { ...line(1, 3), quantity: undefined },
    ] as never)
    expect(cartCount()).toBe(5)
  })
})
