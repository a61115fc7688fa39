/*
 * Checks that a ledger entry counts as the result of an adjustment only if account type, sign and
 * amount all agree. -12.5 yuan become -1250, which equals an entry of 1250 cents with direction 0,
 * while direction 1 would mean +1250.
 */
import { expect, it } from 'vitest'
import type { MemberLedgerEntry } from '@/core/records/memberAccounts'
import { adjustmentOf, matchesAdjustment } from './adjustment'

it.each([
  ['BALANCE', 0, 1250, true],
  ['BALANCE', 1, 1250, false],
  ['BALANCE', 0, 1251, false],
  ['POINT', 0, 1250, false],
])(
  'a deduction of 12.5 yuan matches an entry with %s, direction %i and %i cents: %s',
  (accountType, direction, amountCent, expected) => {
    const form = { accountType: 'BALANCE', amount: -12.5, reviewerId: '6', reason: '重复入账' } as const
    const entry = { accountType, direction, amountCent } as MemberLedgerEntry
    expect(matchesAdjustment(adjustmentOf(9, form))(entry)).toBe(expected)
  },
)
