/*
 * Checks the texts on a coupon and the sum to pay, with the values at which rounding or a fallback
 * decides.
 */
import { expect, it } from 'vitest'
import { couponLineOf, payableYuan } from './couponLines'
import { expiryText, offerValidity, rateText, thresholdText } from './couponTexts'

/**
 * Has no rate, threshold or dates, so that each test adds just the field it is about.
 */
const coupon = { id: 1, status: 0, templateName: '', couponType: 'DISCOUNT' }

// 7.125 becomes 712.5, is rounded to 713 and shown as 7.13. A rate of 0 counts as missing.
it.each([
  [8.5, '8.5折'],
  [8, '8折'],
  [7.125, '7.13折'],
  [0, undefined],
  [undefined, undefined],
])('rateText of %s is %s', (discountRate, text) => expect(rateText({ ...coupon, discountRate })).toBe(text))

// Whole yuan are shown: 9950 cents round up to 100. One cent rounds to 0, but is still a
// threshold.
it.each([
  [10_000, '满100可用'],
  [9950, '满100可用'],
  [1, '满0可用'],
  [0, '无门槛'],
  [undefined, '无门槛'],
])('thresholdText of %s cents is %s', (thresholdCent, text) =>
  expect(thresholdText({ ...coupon, thresholdCent })).toBe(text),
)

it('expiryText and offerValidity show how long a coupon is valid', () => {
  expect(expiryText({ ...coupon, expireTime: '2027-03-01T23:59:59' })).toBe('2027-03-01 23:59')
  expect(expiryText(coupon)).toBe('长期有效')
  expect(offerValidity({ ...coupon, validTo: '2027-03-01T23:59:59' })).toBe('有效期至 2027-03-01')
  expect(offerValidity(coupon)).toBe('领取后有效')
})

// Calculated in cents: 2990 * 3 = 8970, which gives exactly 89.7. A deduction of 1000 from 500
// stops at 0.
it.each([
  ['is exact to the cent', 29.9, 3, 0, 89.7],
  ['subtracts the deduction', 88, 1, 10.5, 77.5],
  ['is never negative', 5, 1, 10, 0],
])('payableYuan %s', (_case, price, quantity, deductYuan, payable) =>
  expect(payableYuan([couponLineOf({}, price, quantity)], { id: 1, deductYuan })).toBe(payable),
)

it('payableYuan adds up all lines', () => {
  expect(payableYuan([couponLineOf({}, 88, 1), couponLineOf({}, 12, 2)], undefined)).toBe(112)
})
