/* Passes that families bought in the year before, in every state that a pass can have. */
import { moveDay } from '../../src/core/lib/calendar'
import type { PassStatus } from '../../src/core/records/annualPasses'
import { createDice, type Dice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { Scope } from '../core/world'
import type { AnnualPass, PassMember, PassProduct } from './passBook'

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS
const ISSUE_FAULT = '票务系统未返回出票结果'

/** How many there are of each, and how long ago they were bought. */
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

const isCounted = (status: PassStatus) => status === 'PARTIAL_USED' || status === 'USED_UP'

export function seedPasses(scope: Scope, products: PassProduct[]): AnnualPass[] {
  const dice = createDice(105)
  const limited = products.find(({ totalTimes }) => totalTimes)!
  const unlimited = products.at(-1)!
  return SEEDED.flatMap(([status, count, daysAgo]) =>
    Array.from({ length: count }, (_, at) =>
      seedPass(scope, dice, isCounted(status) ? limited : unlimited, status, daysAgo + (daysAgo && at * 3)),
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
  const isIssued = !['PENDING_PAY', 'MANUAL', 'REFUNDED'].includes(status)
  const day = scope.day(-daysAgo)
  const members = familyFor(dice, product.maxMembers)
  const most = Math.min(daysAgo - 1, status === 'USED_UP' ? product.totalTimes! : 1 + dice.below(9))
  return {
    passNo: `NK${String(1e9 + dice.below(8e9)).padStart(10, '0')}`,
    orderNo: `APO${bought}`,
    userId: 200 + dice.below(500),
    product,
    status,
    prevStatus: status === 'FROZEN' ? 'ACTIVE' : status === 'MANUAL' ? 'ISSUING' : undefined,
    paidAt: status === 'PENDING_PAY' ? undefined : bought,
    since: bought,
    lastPoll: bought,
    ...(status === 'REFUNDED' && { refundedAt: bought + HOUR_MS, refundCent: product.priceCent }),
    members,
    entries: isIssued
      ? Array.from({ length: most }, (_, at) => ({
          time: bought + (1 + Math.floor((at * (daysAgo - 1)) / most)) * DAY_MS,
          memberId: dice.pick(members).id,
          gateId: dice.pick([1, 1, 2]),
        }))
      : [],
    ...(isIssued && { validStart: day, validEnd: moveDay(day, 364) }),
    issueRetry: status === 'MANUAL' ? 6 : isIssued ? 1 : 0,
    issueMsg: status === 'MANUAL' ? ISSUE_FAULT : undefined,
    issueFault: status === 'MANUAL' ? ISSUE_FAULT : undefined,
  }
}

function familyFor(dice: Dice, most: number): PassMember[] {
  const relations = ['SELF', 'SPOUSE', 'CHILD'] as const
  return relations.slice(0, 1 + dice.below(most)).map((relation, at) => {
    const { name, idNo, phone } = makeVisitor(dice)
    return { id: at + 1, name, certNo: idNo, phone, relation, status: 1 }
  })
}
