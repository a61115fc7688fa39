/*
 * Checks sign and size of the estimated difference for an order of two: at 6000 cents a ticket,
 * 24000 − 2 × 6000 = 12000 goes back, while 12345 a ticket gives 24000 − 24690 = −690, shown
 * unsigned as 6.90.
 */
import { expect, it } from 'vitest'
import { exchangeQuote } from './exchangeQuote'

const order = { amountYuan: '240.00', personCount: 2 }

it.each([
  ['cheaper tickets', 6000, { refundableYuan: '240.00' }, 12_000, '120.00'],
  ['more expensive tickets', 12_345, { refundableYuan: '240.00' }, -690, '6.90'],
  ['tickets of the same price', 12_000, { refundableYuan: '240.00' }, 0, '0.00'],
  ['an order after a partial refund', 12_000, { refundableYuan: '119.99' }, -12_001, '120.01'],
  ['an order whose refundable sum is not loaded yet', 6000, undefined, 12_000, '120.00'],
])('exchangeQuote returns the difference for %s', (_name, priceCent, preview, diffCent, diffYuan) => {
  expect(exchangeQuote(order, priceCent, preview)).toMatchObject({ diffCent, diffYuan })
})
