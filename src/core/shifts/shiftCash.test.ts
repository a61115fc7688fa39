import { expect, it } from 'vitest'
import { centsOf, yuanOf } from '@/core/lib/money'
import { differenceCents, expectedCents } from './shiftCash'

it.each([
  [{ cashCent: 12345 }, 12345],
  [{ cashCent: 0, cashYuan: 80 }, 0],
  [{ cashYuan: 80.1 }, 8010],
  [{}, 0],
])('expects the cash of %o as %i cents, which count exactly', (shift, cents) => {
  expect(expectedCents(shift)).toBe(cents)
  expect(centsOf(Number(yuanOf(cents)))).toBe(cents)
})

it.each([
  [0.29, 29],
  [1.15, 115],
  [null, 0],
])('sends %s yuan as %i cents', (yuan, cents) => {
  expect(centsOf(yuan)).toBe(cents)
})

it.each([
  [100.1, 10],
  [99.95, -5],
  [100, 0],
  [0, -10_000],
  [undefined, undefined],
  [null, undefined],
])('finds a count of %s yuan off by %s cents, and a missing one not at all', (counted, cents) => {
  expect(differenceCents(counted, { cashCent: 10_000 })).toBe(cents)
})
