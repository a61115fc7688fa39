/*
 * Takes one seeded account through a top-up, points, a payment with its refund and a correction,
 * then compares the balances of all accounts with their ledgers.
 */
import { expect, it } from 'vitest'
import { createDemoService } from '../index'
import { accountOf, adjust, earnPoints, memberAccounts, memberLedger, bookPayment, topUp } from './memberBook'

it('keeps every balance equal to the sum of its ledger entries', () => {
  const scope = createDemoService().world.tenant(1)
  const account = accountOf(scope, 9)!
  expect(account).toMatchObject({ principalCent: 20_000, giftCent: 3000, points: 860 })

  topUp(scope, account, { cent: 10_000, giftCent: 500, channel: 'WECHAT', bizNo: 'RC1' })
  earnPoints(scope, account, { points: 40, growth: 4000, bizNo: 'CI1' })
  // The same number with the same content is credited once, so points rise by 40, not 80.
  earnPoints(scope, account, { points: 40, growth: 4000, bizNo: 'CI1' })
  const split = { giftCent: 3500, principalCent: 6000, pointUsed: 100 }
  bookPayment(scope, account, split, 'EC1', 1)
  bookPayment(scope, account, split, 'EC1', -1)
  adjust(scope, account, { cent: -1200 }, { reason: '重复入账', reviewerId: 6 })
  // The payment and its refund cancel out. Principal is 20_000 + 10_000 - 1200, and growth of 1260
  // + 4000 reaches gold.
  expect(account).toMatchObject({ principalCent: 28_800, giftCent: 3500, points: 900, levelCode: 'GOLD' })

  for (const { accountId, principalCent, giftCent, points } of memberAccounts(scope).all()) {
    const sum = (book: string) =>
      memberLedger(scope)
        .where((entry) => entry.accountId === accountId && entry.accountType === book)
        .reduce((total, { direction, amountCent }) => total + direction * amountCent, 0)
    expect([sum('BALANCE'), sum('POINT')]).toEqual([principalCent + giftCent, points])
    // Equal sums alone would also accept a negative balance.
    expect(Math.min(principalCent, giftCent, points)).toBeGreaterThanOrEqual(0)
  }
})
