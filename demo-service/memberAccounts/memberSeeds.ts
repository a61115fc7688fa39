/* Seeded members with the top-ups, payments and points of the past weeks. */
import { createDice, type Dice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { Scope } from '../core/world'
import { merchants } from '../ec/merchants/merchantBook'
import { CHECKIN_POINTS, checkinNo } from '../ec/visitors/checkinBook'
import type { Cause, Change, MemberAccount } from './memberBook'

const MEMBERS = 36

/**
 * The days are counted back from the current time when the ledger is built. Negative amounts are
 * deductions.
 */
type Move = [daysAgo: number, change: Change, cause: Cause]

/**
 * Balances are missing on purpose of the type: they start at zero and result from applying `moves`
 * in order.
 */
type Member = Pick<MemberAccount, 'accountId' | 'userId' | 'name' | 'phone' | 'growth' | 'status'> & {
  moves: Move[]
}

/** The history of the demo account `tourist01`. Tests rely on the balance that results. */
const DEMO_MOVES: Move[] = [
  [36, { principalCent: 20_000 }, { bizNo: 'RC01', bizType: 'RECHARGE', payMethod: 'WECHAT' }],
  [35, { points: 480 }, { bizNo: 'CI01', bizType: 'POINTS_EARN' }],
  [30, { principalCent: -5000 }, { bizNo: 'AP01', bizType: 'CONSUME', merchantName: '阿婆海味铺' }],
  [9, { principalCent: 5000 }, { bizNo: 'RC02', bizType: 'RECHARGE', payMethod: 'ALIPAY' }],
  [9, { giftCent: 3000 }, { bizNo: 'RC02', bizType: 'GIFT' }],
  [4, { points: 360 }, { bizNo: 'CI02', bizType: 'POINTS_EARN' }],
]

/** How many days ago `tourist01` checked in. */
const DEMO_CHECKINS = [5, 4, 2, 1]

/**
 * The fixed moves give 840 points, and the check-ins add `CHECKIN_POINTS` for each listed day.
 * Changing either list changes the balance that the test expects.
 */
const demoMoves = (scope: Scope): Move[] => [
  ...DEMO_MOVES,
  ...DEMO_CHECKINS.map((daysAgo): Move => {
    const bizNo = checkinNo(scope.day(-daysAgo))
    return [daysAgo, { points: CHECKIN_POINTS }, { bizNo, bizType: 'POINTS_EARN' }]
  }),
]

/**
 * Members draw from the same dice one after another, so an added or moved draw also changes the
 * members after this one.
 */
function movesOf(scope: Scope, dice: Dice, accountId: number): Move[] {
  const shops = merchants(scope).where(({ status }) => status === 1)
  const cent = dice.pick([10_000, 20_000, 20_000, 50_000, 100_000])
  // At least 8, so that the last move, at `joined - 7`, still lies in the past.
  const joined = 8 + dice.below(50)
  const bizNo = String(accountId).padStart(4, '0')
  const payMethod = dice.pick(['WECHAT', 'WECHAT', 'ALIPAY', 'CASH'])
  const giftCent = cent >= 50_000 ? cent / 10 : 0
  // Stays below the top-up, so no balance turns negative: for 10_000 cents, 18 + 10_000 / 130 is
  // under 95 yuan.
  const spentCent = 100 * (18 + dice.below(cent / 130))
  const spentGift = Math.min(giftCent, spentCent)
  // Gift money goes first, as in `planPayment`. Spending 12_000 with 5000 gift money takes 5000
  // from the gift and 7000 from the principal.
  const spent = { giftCent: -spentGift, principalCent: spentGift - spentCent }
  // Ordered from oldest to newest, because each ledger entry stores the balance at that point.
  // Gifts of 0 leave no entry.
  return [
    [joined, { principalCent: cent }, { bizNo: `RC${bizNo}`, bizType: 'RECHARGE', payMethod }],
    [joined, { giftCent }, { bizNo: `RC${bizNo}`, bizType: 'GIFT' }],
    [joined - 1, { points: 20 + dice.below(900) }, { bizNo: `CI${bizNo}`, bizType: 'POINTS_EARN' }],
    [
      joined - 2 - dice.below(5),
      spent,
      { bizNo: `AP${bizNo}`, bizType: 'CONSUME', merchantName: dice.pick(shops).merchantName },
    ],
    [joined - 7, { giftCent: dice.pick([0, 0, 1000, 2000]) }, { bizNo: `GF${bizNo}`, bizType: 'GIFT' }],
  ]
}

/** By the member's position in the list. */
const UNUSUAL_STATUS: Record<number, MemberAccount['status'] | undefined> = {
  11: 'LOST',
  24: 'LOST',
  30: 'CLOSED',
}

export function memberSeeds(scope: Scope): Member[] {
  const dice = createDice(18)
  return Array.from({ length: MEMBERS }, (_, index) => {
    const accountId = 80_010_001 + index * 37
    // The first member is the demo account, with a fixed user ID and no draws from the dice.
    if (!index) {
      const visitor = { userId: 9, name: '叶初晴', phone: '13900010009' }
      return { ...visitor, accountId, growth: 1260, status: 'NORMAL', moves: demoMoves(scope) }
    }
    const { name, phone } = makeVisitor(dice)
    const growth = dice.pick([60, 240, 480, 900, 1350, 2600, 5400, 8200, 21_500])
    const status = UNUSUAL_STATUS[index] ?? 'NORMAL'
    const moves = movesOf(scope, dice, accountId)
    return { accountId, userId: 100 + index, name, phone, growth, status, moves }
  })
}
