/*
 * Checks that amounts survive the conversion between yuan and whole cents, and how counted and
 * expected cash are compared.
 */
import { expect, it } from 'vitest'
import { centsOf, yuanOf } from '@/core/lib/money'
import { differenceCents, expectedCents } from './shiftCash'

// A `cashCent` of 0 counts as given; only a missing one falls back to `cashYuan`.
it.each([
  [{ cashCent: 12345 }, 12345],
  [{ cashCent: 0, cashYuan: 80 }, 0],
  [{ cashYuan: 80.1 }, 8010],
  [{}, 0],
])('the expected cash of %o is %i cents, also after it was shown in yuan', (shift, cents) => {
  expect(expectedCents(shift)).toBe(cents)
  expect(centsOf(Number(yuanOf(cents)))).toBe(cents)
})

// In floating point, 1.15 * 100 is 114.99999999999999, so cutting off the fraction would lose a
// cent.
it.each([
  [0.29, 29],
  [1.15, 115],
  [null, 0],
])('%s yuan are sent as %i cents', (yuan, cents) => {
  expect(centsOf(yuan)).toBe(cents)
})

// 0 yuan is a real count and gives 0 - 10,000 cents; null and undefined mean not counted.
it.each([
  [100.1, 10],
  [99.95, -5],
  [100, 0],
  [0, -10_000],
  [undefined, undefined],
  [null, undefined],
])('the difference between %s counted yuan and 100 expected yuan is %s cents', (counted, cents) => {
  expect(differenceCents(counted, { cashCent: 10_000 })).toBe(cents)
})
