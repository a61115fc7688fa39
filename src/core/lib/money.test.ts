/*
 * Checks how amounts and counts are shown, and when a list price is crossed out. Amounts arrive as
 * numbers or texts, in cents or yuan depending on the function, and may be missing.
 */
import { expect, test } from 'vitest'
import {
  formatMoney,
  formatMoneyWan,
  formatThousands,
  formatYuan,
  hasStrikePrice,
  productHasStrikePrice,
} from './money'

// Missing amounts give "—", except with `formatMoneyWan`, which counts them as 0. There 1,234,500
// cents are 12,345 yuan, so 1.2345 is cut to "1.23 万".
test.each([
  [formatMoney, 0, '¥0.00'],
  [formatMoney, 12345, '¥123.45'],
  [formatMoney, -150, '¥-1.50'],
  [formatMoney, '250', '¥2.50'],
  [formatMoney, null, '—'],
  [formatMoney, undefined, '—'],
  [formatMoney, '', '—'],
  [formatMoney, '免费', '—'],
  [formatYuan, '123.4', '¥123.40'],
  [formatYuan, ' ', '—'],
  [formatMoneyWan, null, '0.00 万'],
  [formatMoneyWan, '', '0.00 万'],
  [formatMoneyWan, 1_234_500, '1.23 万'],
  [formatMoneyWan, 100_000_000, '100.00 万'],
  [formatThousands, 0, '0'],
  [formatThousands, null, '—'],
  [formatThousands, '', '—'],
  [formatThousands, 12345.5, '12,345.5'],
  [formatThousands, 12345.6789, '12,345.679'],
  [formatThousands, -1234567, '-1,234,567'],
])('%o formats %j', (format, figure, shown) => expect(format(figure)).toBe(shown))

// A price of null converts to 0 and so lies below 100, while an undefined list price converts to
// NaN and is refused.
test.each([
  [80, 100, true],
  ['80', '100', true],
  [100, 100, false],
  [80, 0, false],
  [80, undefined, false],
  [null, 100, true],
  ['面议', 100, false],
])('hasStrikePrice for the price %j and the list price %j is %s', (price, listPrice, struck) => {
  expect(hasStrikePrice(price, listPrice)).toBe(struck)
  expect(productHasStrikePrice({ minPriceYuan: price, originalMinPriceYuan: listPrice })).toBe(struck)
})

test('productHasStrikePrice is false without a product', () =>
  expect(productHasStrikePrice(null)).toBe(false))
