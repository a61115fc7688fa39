/*
 * Defines the trip endpoints for visitors, for a park's office and for the platform. Handlers read
 * and check the input, let the plan book, the trip model and the sums do the work, and shape the
 * answer. Planning and successful training also record their use of the model. A park's figures
 * come from `plansOf`, those of the platform from `plans`, and `view` removes the visitor's key
 * and the tenant wherever plans are returned.
 */
import {
  BUDGET_LEVELS,
  LIKE_TAG_DEFAULTS,
  MAX_TRIP_DAYS,
  MUST_VISIT_DEFAULTS,
  TRIP_PACES,
  TRIP_TRANSPORTS,
  type TripGlobalSummary,
  type TripModelOverview,
  type TripRequest,
} from '../../../src/core/records/ec/trips'
import { recordModelUse, tokensOf } from '../../cloud/tokenLedger'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  day,
  objectOf,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  type Fields,
} from '../../core/input'
import { filtered } from '../../core/lists'
import { tenants } from '../../tenants/tenantBook'
import { makePlan, plans, plansOf, type StoredPlan } from './planBook'
import { TRIP_FACTORS } from './planner'
import { collectSamples, pendingOf, train, tripModel } from './tripModel'
import { countNames, figuresOf, meanScore, savesOf, trendOf, usersOf } from './tripSums'

const MAX_LIKES = 8

/**
 * Fields with a message of their own are those that the visitor fills in as free text, date or
 * number.
 */
const request: Fields<TripRequest> = {
  destination: withMessage('请填写出行目的地，最多 40 字', text(40)),
  startDate: withMessage('请选择出发日期', day),
  days: withMessage(`行程天数须为 1 到 ${MAX_TRIP_DAYS} 天`, integer(1, MAX_TRIP_DAYS)),
  transport: oneOf(TRIP_TRANSPORTS),
  mustVisit: arrayOf(text(20), 30),
  visitorKey: text(60),
  preference: objectOf({
    budgetLevel: oneOf(BUDGET_LEVELS),
    pace: oneOf(TRIP_PACES),
    likeTags: arrayOf(text(20), 30),
  }),
}

/** A plan as visitors see it, without the ids of its visitor and its park. */
const view = ({ visitorKey: _key, tenantId: _tenant, ...plan }: StoredPlan) => plan

/**
 * A missing limit means the maximum. The lower bound of 1 matters for the growth list, where
 * `slice(-0)` would return all versions instead of none.
 */
const limit = (max: number) => optional(integer(1, max), max)
const rangeOf = ({ read }: Call) => read({ days: optional(integer(1, 40), 15) }).days

function plan(call: Call) {
  const tripRequest = call.read(request)
  // The newest version supplies the plan's confidence and version number. Before the first
  // training this is undefined, and `planTrip` falls back to its untrained default.
  const newPlan = makePlan(call, tripRequest, tripModel(call).growth.at(-1))
  const { visitorKey } = tripRequest
  // Measured on the request and the itinerary alone, not on the whole plan with its factors and
  // notices.
  const tokens = tokensOf(JSON.stringify(tripRequest), JSON.stringify(newPlan.itinerary))
  recordModelUse(call, {
    module: 'TRIP',
    scene: '行程规划',
    engine: 'LOCAL',
    modelName: 'trip-ridge',
    tokens,
    visitorKey,
  })
  return view(newPlan)
}

function mine(call: Call) {
  const { visitorKey, limit: maxCount } = call.read({ visitorKey: text(60), limit: limit(50) })
  const ownPlans = plansOf(call).filter((one) => one.visitorKey === visitorKey)
  // The plans are stored oldest first, so they are reversed before the cut to keep the newest.
  // `filter` has made a new array, so reversing it doesn't disturb the book.
  return ownPlans.reverse().slice(0, maxCount).map(view)
}

function overview(call: Call): TripModelOverview {
  const { scope } = call
  const model = tripModel(scope)
  const parkPlans = plansOf(scope)
  // The sample figures belong together: `samplePending` is what was collected beyond the samples
  // of the newest version. With 100 collected and 85 used in training, 15 are pending.
  return {
    ...figuresOf(parkPlans, scope),
    scopeText: '仅统计本景区数据',
    model: model.growth.at(-1),
    sampleTotal: model.collected,
    samplePending: pendingOf(model),
    weights: TRIP_FACTORS,
    typeDist: countNames(parkPlans.flatMap(({ mustVisit }) => mustVisit)),
  }
}

function trainNow({ scope }: Call) {
  const result = train(scope)
  // Grows with samples and factors: 100 samples and six factors give 600. A refused training
  // records no use.
  const tokens = tripModel(scope).collected * TRIP_FACTORS.length
  if (result.success)
    recordModelUse(scope, {
      module: 'TRIP',
      scene: '模型训练',
      engine: 'LOCAL',
      tokens,
      modelName: 'trip-ridge',
    })
  return result
}

/** Figures of all parks whose visitors have made plans. */
function globalSummary({ scope }: Call): TripGlobalSummary {
  // Includes the seeded plans of other parks. They have no days but keep the scores and notices
  // that these figures need.
  const all = plans(scope).all()
  const parks = tenants(scope)
    .all()
    .map(({ tenantId, name }) => ({
      tenantId,
      name,
      parkPlans: all.filter((one) => one.tenantId === tenantId),
    }))
    .filter(({ parkPlans }) => parkPlans.length)
  // Each park has its own model, so the models are fetched one by one through the scope of their
  // tenant. One without a trained version adds its samples to the total but not to `modelCount`.
  const models = parks.map(({ tenantId }) => tripModel(scope.world.tenant(tenantId)))
  // A visitor with plans in two parks counts once in the overall users but once in each park's
  // row, so the rows can add up to more than the total.
  return {
    ...figuresOf(all, scope),
    scope: 'GLOBAL',
    scopeText: '汇总全部电商管理平台数据',
    tenantCount: parks.length,
    modelCount: models.filter(({ growth }) => growth.length).length,
    sampleTotal: models.reduce((sum, { collected }) => sum + collected, 0),
    tenants: parks
      .map(({ name, parkPlans }) => ({
        tenantName: name,
        planCount: parkPlans.length,
        userCount: usersOf(parkPlans),
        avgScore: meanScore(parkPlans),
        saveCount: savesOf(parkPlans),
      }))
      .sort((a, b) => b.planCount - a.planCount),
    features: TRIP_FACTORS,
  }
}

/**
 * Groups the routes by who may call them: guests, holders of `ec:trip:manage`, and
 * `PLATFORM_ADMIN`. A new route that reads the plans of all tenants for statistics belongs in the
 * last group.
 */
export const tripArea: Area = {
  ...guests({
    'GET /api/v1/ec/trip/options': () => ({
      mustVisit: MUST_VISIT_DEFAULTS.map((name) => ({ name })),
      likeTags: LIKE_TAG_DEFAULTS,
      likeTagMax: MAX_LIKES,
    }),
    'POST /api/v1/ec/trip/plan': plan,
    'GET /api/v1/ec/trip/mine': mine,
    'GET /api/v1/ec/trip/detail/{id}': (call) => {
      // Searches the plans of all tenants, so the random id alone is enough to find a plan,
      // whichever park it belongs to.
      const savedPlan = plans(call).get(call.params.id)
      return view(savedPlan)
    },
  }),
  ...allow('ec:trip:manage', {
    'GET /api/v1/ec/trip/admin/overview': overview,
    'GET /api/v1/ec/trip/admin/trend': (call) => trendOf(plansOf(call), call.scope, rangeOf(call)),
    'GET /api/v1/ec/trip/admin/growth': (call) =>
      tripModel(call)
        .growth.slice(-call.read({ limit: limit(50) }).limit)
        .reverse(),
    'GET /api/v1/ec/trip/admin/list': (call) =>
      filtered(plansOf(call), call, { search: ['planNo', 'planTitle', 'destination'] })
        .slice(0, call.read({ limit: limit(200) }).limit)
        .map(view),
    'POST /api/v1/ec/trip/admin/collect': ({ scope }) => ({ added: collectSamples(scope) }),
    'POST /api/v1/ec/trip/admin/train': trainNow,
  }),
  ...allow('PLATFORM_ADMIN', {
    'GET /api/v1/cloud/trip/global': globalSummary,
    'GET /api/v1/cloud/trip/trend': (call) => trendOf(plans(call).all(), call.scope, rangeOf(call)),
  }),
}
