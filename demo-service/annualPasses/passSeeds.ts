/* Seeded annual passes in every status that lasts: issuing and refunding a pass take only minutes. */
import { moveDay } from '../../src/core/lib/calendar'
import type { PassStatus } from '../../src/core/records/annualPasses'
import { createDice, type Dice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { Scope } from '../core/world'
import type { AnnualPass, PassMember, PassProduct } from './passBook'

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS
const ISSUE_FAULT = '票务系统未返回出票结果'

/** The number of passes for each status, and how many days ago they were bought. */
const SEEDED: Array<[status: PassStatus, count: number, daysAgo: number]> = [
  ['EXPIRED', 3, 400],
  ['ACTIVE', 2, 366],
  ['ACTIVE', 12, 120],
  ['PARTIAL_USED', 6, 60],
  ['USED_UP', 2, 90],
  ['FROZEN', 1, 30],
  ['REFUNDED', 2, 20],
  ['MANUAL', 1, 1],
  ['PENDING_PAY', 2, 0],
]

/**
 * Unfreezing restores the previous status, so a frozen pass must have one.
 */
const PREVIOUS_STATUS: Partial<Record<PassStatus, PassStatus>> = { FROZEN: 'ACTIVE', MANUAL: 'ISSUING' }

/**
 * `enterWithPass` sets these two statuses only for products with a number of entries, so seeds in
 * them need such a product.
 */
const hasEntryLimit = (status: PassStatus) => status === 'PARTIAL_USED' || status === 'USED_UP'

export function seedPasses(scope: Scope, products: PassProduct[]): AnnualPass[] {
  const dice = createDice(105)
  // Relies on the order and content of `products`: one must have an entry limit, and the last must
  // have none.
  const limited = products.find(({ totalTimes }) => totalTimes)!
  const unlimited = products.at(-1)!
  // Passes of a row lie three days apart: 120, 123, 126 and so on. For 0 days the `&&` yields 0,
  // so unpaid passes all stay on today.
  return SEEDED.flatMap(([status, count, daysAgo]) =>
    Array.from({ length: count }, (_, index) =>
      seedPass(
        scope,
        dice,
        hasEntryLimit(status) ? limited : unlimited,
        status,
        daysAgo + (daysAgo && index * 3),
      ),
    ),
  )
}

function seedPass(
  scope: Scope,
  dice: Dice,
  product: PassProduct,
  status: PassStatus,
  daysAgo: number,
): AnnualPass {
  const bought = scope.now() - daysAgo * DAY_MS - dice.below(40) * 60_000
  // Passes that aren't issued get no validity, entries or successful poll.
  const isIssued = !['PENDING_PAY', 'MANUAL', 'REFUNDED'].includes(status)
  const usualPolls = isIssued ? 1 : 0
  const day = scope.day(-daysAgo)
  const members = familyFor(dice, product.maxMembers)
  // At most one entry for each full day since purchase, so the times computed below fall on
  // different days before today. For 90 days and 12 entries they are days 1, 8, 15 up to 82.
  // USED_UP needs exactly the product's total to have none left.
  const entryCount = Math.min(daysAgo - 1, status === 'USED_UP' ? product.totalTimes! : 1 + dice.below(9))
  return {
    passNo: `NK${String(1e9 + dice.below(8e9)).padStart(10, '0')}`,
    orderNo: `APO${bought}`,
    userId: 200 + dice.below(500),
    product,
    status,
    prevStatus: PREVIOUS_STATUS[status],
    paidAt: status === 'PENDING_PAY' ? undefined : bought,
    statusChangedAt: bought,
    lastPoll: bought,
    ...(status === 'REFUNDED' && { refundedAt: bought + HOUR_MS, refundCent: product.priceCent }),
    members,
    entries: isIssued
      ? Array.from({ length: entryCount }, (_, index) => ({
          time: bought + (1 + Math.floor((index * (daysAgo - 1)) / entryCount)) * DAY_MS,
          memberId: dice.pick(members).id,
          gateId: dice.pick([1, 1, 2]),
        }))
      : [],
    ...(isIssued && { validStart: day, validEnd: moveDay(day, 364) }),
    issueRetry: status === 'MANUAL' ? 6 : usualPolls,
    issueMsg: status === 'MANUAL' ? ISSUE_FAULT : undefined,
    issueFault: status === 'MANUAL' ? ISSUE_FAULT : undefined,
  }
}

/**
 * Takes one to `maxMembers` people from the front of the list, three at most. SELF is thus always
 * first, where `holderOf` expects the holder, and a limit of 1 gives the holder alone.
 */
function familyFor(dice: Dice, maxMembers: number): PassMember[] {
  const relations = ['SELF', 'SPOUSE', 'CHILD'] as const
  return relations.slice(0, 1 + dice.below(maxMembers)).map((relation, index) => {
    const { name, idNo, phone } = makeVisitor(dice)
    return { id: index + 1, name, certNo: idNo, phone, relation, status: 1 }
  })
}
