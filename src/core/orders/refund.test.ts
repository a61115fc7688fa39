import { expect, it } from 'vitest'
import { isRefundSeen } from './refund'

const full = { type: 'FULL' } as const
const custom = { type: 'CUSTOM', amountCent: 2000 } as const

it.each([
  ['everything went back', full, 0, { refundableCent: 0, refundedCent: 6000 }, true],
  ['the rest went back', full, 2000, { refundableCent: 0, refundedCent: 6000 }, true],
  ['nothing happened', full, 0, { refundableCent: 6000, refundedCent: 0 }, false],
  ['only another window gave a part back', full, 0, { refundableCent: 4000, refundedCent: 2000 }, false],
  ['the tickets were used at the gate instead', full, 0, { refundableCent: 0, refundedCent: 0 }, false],
  ['the typed amount went back', custom, 0, { refundableCent: 4000, refundedCent: 2000 }, true],
  ['the typed amount went back again', custom, 2000, { refundableCent: 2000, refundedCent: 4000 }, true],
  ['only the earlier one is there', custom, 2000, { refundableCent: 4000, refundedCent: 2000 }, false],
])('looks for a refund without an answer: %s', (_name, request, before, now, seen) => {
  expect(isRefundSeen(request, before, now)).toBe(seen)
})
