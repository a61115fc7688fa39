/*
 * Checks the cart through the browser's storage: what is added or stored first is read back with
 * the cart's own functions. The cases cover merging lines, unusable stored content and quantities
 * of the wrong type.
 */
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

describe('the cart', () => {
  // The last case goes past `MAX_QUANTITY`: 98 + 5 is kept as 103.
  it.each([
    [
      'adds the quantity of the same SKU, whether its ids are numbers or text',
      line(12, 3, 1),
      line('12', '3', 2),
      [3],
    ],
    ['adds a line for another SKU of the same product', line(12, 3), line(12, 4), [1, 1]],
    ['does not limit the sum', line(12, 3, 98), line(12, 3, 5), [103]],
  ])('%s', (_case, before, added, quantities) => {
    addToCart(before)
    addToCart(added)
    expect(readVisitorCart().map(({ quantity }) => quantity)).toEqual(quantities)
  })

  // Covers text that isn't JSON, JSON that isn't a list, and a list without records. Adding a line
  // afterwards must still work.
  it.each(['', 'no json', '{"quantity":3}', 'null', '[null, 7]'])(
    'is empty when "%s" is stored',
    (stored) => {
      localStorage.setItem('ec_cart', stored)
      expect(readVisitorCart()).toEqual([])
      addToCart(line(1, 1, 2))
      expect(cartCount()).toBe(2)
    },
  )

  it('counts lines that were stored by older versions', () => {
    writeVisitorCart([
      line(1, 1, 2),
      { ...line(1, 2), quantity: '3' },
      { ...line(1, 3), quantity: undefined },
    ] as never)
    // 2 + 3 + 0: text is converted to a number, and a missing quantity counts as 0.
    expect(cartCount()).toBe(5)
  })
})
