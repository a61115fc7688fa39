import { expect, it } from 'vitest'
import { couponLine, payableYuan } from './couponLines'
import { expiryText, offerValidity, rateText, thresholdText } from './couponTexts'

const coupon = { id: 1, status: 0, templateName: '', couponType: 'DISCOUNT' }

it.each([
  [8.5, '8.5折'],
  [8, '8折'],
  [7.125, '7.13折'],
  [0, undefined],
  [undefined, undefined],
])('a rate of %s reads %s', (discountRate, text) => expect(rateText({ ...coupon, discountRate })).toBe(text))

it.each([
  [10_000, '满100可用'],
  [9950, '满100可用'],
  [1, '满0可用'],
  [0, '无门槛'],
  [undefined, '无门槛'],
])('a threshold of %s cents reads %s', (thresholdCent, text) =>
  expect(thresholdText({ ...coupon, thresholdCent })).toBe(text),
)

it('says until when a coupon is good', () => {
  expect(expiryText({ ...coupon, expireTime: '2027-03-01T23:59:59' })).toBe('2027-03-01 23:59')
  expect(expiryText(coupon)).toBe('长期有效')
  expect(offerValidity({ ...coupon, validTo: '2027-03-01T23:59:59' })).toBe('有效期至 2027-03-01')
  expect(offerValidity(coupon)).toBe('领取后有效')
})

it.each([
  ['cents stay exact', 29.9, 3, 0, 89.7],
  ['a deduction is taken off', 88, 1, 10.5, 77.5],
  ['nobody gets money back', 5, 1, 10, 0],
])('%s', (_case, price, quantity, deductYuan, payable) =>
  expect(payableYuan([couponLine({}, price, quantity)], { id: 1, deductYuan })).toBe(payable),
)

it('counts every line of a cart', () => {
  expect(payableYuan([couponLine({}, 88, 1), couponLine({}, 12, 2)], undefined)).toBe(112)
})
