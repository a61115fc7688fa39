/*
 * Keeps the trip plans of all tenants in one book, fills it with seeded plans and adds new ones. A
 * request and the park's data go through `planTrip`, and `planRecordOf` adds the id, number, owner
 * and time before the result is stored. Seeded and new plans share one sequence of numbers across
 * tenants, so a reader who wants a single park's plans must go through `plansOf`.
 */
import { newUuid } from '../../../src/core/lib/uuid'
import {
  BUDGET_LEVELS,
  LIKE_TAG_DEFAULTS,
  MUST_VISIT_DEFAULTS,
  TRIP_PACES,
  TRIP_TRANSPORTS,
  type TripRequest,
} from '../../../src/core/records/ec/trips'
import { moveDay } from '../../../src/core/lib/calendar'
import { createDice, type Dice } from '../../core/dice'
import {
  DEMO_TENANT_ID,
  platformWide,
  records,
  scopeOf,
  type ScopeOrCall,
  type Scope,
} from '../../core/world'
import { parkOf } from './park'
import { planTrip, type Plan } from './planner'

export interface StoredPlan extends Plan {
  planId: string
  planNo: string
  tenantId: number
  visitorKey: string
  mustVisit: string[]
  createTime: string
}

/**
 * The number joins the day and the running number: plan 12, made on 2027-03-08, gets
 * XC202703080012. Four digits are a minimum, so plan 10000 simply gets a longer number.
 */
const planRecordOf = (
  request: TripRequest,
  plan: Plan,
  { number, tenantId, createTime }: { number: number; tenantId: number; createTime: string },
): StoredPlan => ({
  ...plan,
  // A random id, because everyone who has it can read the plan.
  planId: newUuid(),
  planNo: `XC${createTime.slice(0, 10).replace(/-/g, '')}${String(number).padStart(4, '0')}`,
  tenantId,
  createTime,
  visitorKey: request.visitorKey,
  mustVisit: request.mustVisit,
})

/**
 * Equal picks collapse in the set, so the result can be shorter than the number drawn, or empty.
 */
const pickSome = (list: readonly string[], dice: Dice, maxCount: number) => [
  ...new Set(Array.from({ length: dice.below(maxCount + 1) }, () => dice.pick(list))),
]

const keysOf = <Code extends string>(table: Record<Code, unknown>) => Object.keys(table) as Code[]

/**
 * Repeated entries in the lists make a choice more likely: 澄湾 fills three of the five places.
 */
const seededRequest = (day: string, dice: Dice): Omit<TripRequest, 'visitorKey'> => ({
  destination: dice.pick(['澄湾', '澄湾', '澄湾', '宁波', '舟山']),
  startDate: moveDay(day, 1 + dice.below(20)),
  days: dice.pick([1, 2, 2, 3, 3, 4, 5]),
  transport: dice.pick([...keysOf(TRIP_TRANSPORTS), 'SELF_DRIVE', 'SELF_DRIVE', 'TRAIN']),
  mustVisit: pickSome(MUST_VISIT_DEFAULTS, dice, 3),
  preference: {
    budgetLevel: dice.pick(keysOf(BUDGET_LEVELS)),
    pace: dice.pick(keysOf(TRIP_PACES)),
    likeTags: pickSome(LIKE_TAG_DEFAULTS, dice, 4),
  },
})

/** For other parks only statistics are shown, so their plans are stored without days. */
function seeds(scope: Scope): StoredPlan[] {
  // The seed is fixed and the dice is shared by all the steps below, so adding, removing or moving
  // a draw changes every later one.
  const dice = createDice(7)
  const park = parkOf(scope.world.tenant(DEMO_TENANT_ID))
  if (!park.stops.length) return [] // The office may have closed every place before the first plan was made.
  const pastDays = Math.min(90, scope.world.pastDays)
  // The offsets end at 0, which is today: for 90 days they run from -89 to 0. Today's times that
  // are still to come are filtered out. Hours and minutes have two digits, so comparing and
  // sorting the strings follows the time.
  const times = Array.from({ length: pastDays }, (_, index) => index + 1 - pastDays)
    .flatMap((offset) =>
      Array.from(
        { length: 4 + dice.below(7) },
        () => `${scope.day(offset)} ${String(8 + dice.below(13)).padStart(2, '0')}:${10 + dice.below(50)}:00`,
      ),
    )
    .filter((time) => time <= scope.time())
    .sort()
  // Kept between the rounds below: a round that draws no new visitor reuses the previous key
  // together with its tenant. The empty key forces a draw in the first round.
  let visitor = { tenantId: DEMO_TENANT_ID, visitorKey: '' }
  return times.map((createTime, index) => {
    // Some visitors plan again with other wishes.
    if (!visitor.visitorKey || dice.chance(0.7))
      visitor = {
        tenantId: dice.pick([DEMO_TENANT_ID, DEMO_TENANT_ID, DEMO_TENANT_ID, 3, 6, 10, 12]),
        visitorKey: `V${100_000 + dice.below(900_000)}`,
      }
    const { tenantId, visitorKey } = visitor
    const request = { ...seededRequest(createTime.slice(0, 10), dice), visitorKey }
    const plan = planTrip(park, request)
    const record = planRecordOf(request, plan, { number: index + 1, tenantId, createTime })
    // Replaces the 0 that `planTrip` sets, so it must be spread after the record.
    const saveCount = dice.chance(0.5) ? 1 + dice.below(3) : 0
    // Only the itinerary is emptied. Score, notices and number of spots stay as planned, because
    // the statistics read them.
    return { ...record, saveCount, ...(tenantId !== DEMO_TENANT_ID && { itinerary: [] }) }
  })
}

/** Plans of all tenants, the oldest first. */
export const plans = platformWide(records<StoredPlan>('planId', seeds, '行程单不存在或已失效'))

export const plansOf = (scopeOrCall: ScopeOrCall): StoredPlan[] => {
  const { tenantId } = scopeOf(scopeOrCall)
  return plans(scopeOrCall).where((plan) => plan.tenantId === tenantId)
}

export function makePlan(
  scopeOrCall: ScopeOrCall,
  request: TripRequest,
  model?: Parameters<typeof planTrip>[2],
): StoredPlan {
  const scope = scopeOf(scopeOrCall)
  const plan = planTrip(parkOf(scope), request, model)
  // Counts the plans of all tenants, not just this park's, to continue the sequence that the seeds
  // began at 1.
  const number = plans(scope).all().length + 1
  return plans(scope).add(
    planRecordOf(request, plan, { number, tenantId: scope.tenantId, createTime: scope.time() }),
  )
}
