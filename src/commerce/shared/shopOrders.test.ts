/*
 * Checks that a parcel is found only by its whole number, so HX2 is not found in HX22, and that
 * the status decides when there is no number.
 */
import { expect, it } from 'vitest'
import { EC_ORDER_STATUS_CODES } from '@/core/records/ec/orders'
import { wasShippedAs } from './shopOrders'

const { toUse, toShip, shipped } = EC_ORDER_STATUS_CODES

it.each([
  [{ status: toUse, trackingNo: 'HX1、HX2' }, true],
  [{ status: shipped, trackingNo: 'HX22' }, false],
  [{ status: shipped }, true],
  [{ status: toShip }, false],
  [undefined, false],
])('wasShippedAs finds the parcel HX2 in the order %j: %s', (order, expected) => {
  expect(wasShippedAs('HX2', order)).toBe(expected)
})
