import {
  BUDGET_LEVELS,
  LIKE_TAG_DEFAULTS,
  MOST_TRIP_DAYS,
  MUST_VISIT_DEFAULTS,
  TRIP_PACES,
  TRIP_TRANSPORTS,
  type TripGlobalSummary,
  type TripModelOverview,
  type TripRequest,
} from '../../../src/core/records/ec/trips'
import { noteUse, tokensOf } from '../../cloud/tokenLedger'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { day, group, many, oneOf, optional, saying, text, whole, type Fields } from '../../core/input'
import { filtered } from '../../core/kept'
import { tenants } from '../../tenants/tenantBook'
import { makePlan, plans, plansOf, type KeptPlan } from './planBook'
import { TRIP_FACTORS } from './planner'
import { collectSamples, pendingOf, train, tripModel } from './tripModel'
import { counted, figuresOf, meanScore, savesOf, trendOf, usersOf } from './tripSums'

const MOST_LIKES = 8

const request: Fields<TripRequest> = {
  destination: saying('请填写出行目的地，最多 40 字', text(40)),
  startDate: saying('请选择出发日期', day),
  days: saying(`行程天数须为 1 到 ${MOST_TRIP_DAYS} 天`, whole(1, MOST_TRIP_DAYS)),
  transport: oneOf(TRIP_TRANSPORTS),
  mustVisit: many(text(20), 30),
  visitorKey: text(60),
  preference: group({
    budgetLevel: oneOf(BUDGET_LEVELS),
    pace: oneOf(TRIP_PACES),
    likeTags: many(text(20), 30),
  }),
}

/** Whose plan it is stays here. */
const view = ({ visitorKey: _key, tenantId: _tenant, ...plan }: KeptPlan) => plan

const limit = (most: number) => optional(whole(1, most), most)
const rangeOf = ({ read }: Call) => read({ days: optional(whole(1, 40), 15) }).days

function plan(call: Call) {
  const wanted = call.read(request)
  const made = makePlan(call, wanted, tripModel(call).growth.at(-1))
  const { visitorKey } = wanted
  const tokens = tokensOf(JSON.stringify(wanted), JSON.stringify(made.itinerary))
  noteUse(call, {
    ...{ module: 'TRIP', scene: '行程规划', engine: 'LOCAL', modelName: 'trip-ridge' },
    ...{ tokens, visitorKey },
  })
  return view(made)
}

function mine(call: Call) {
  const { visitorKey, limit: most } = call.read({ visitorKey: text(60), limit: limit(50) })
  const own = plansOf(call).filter((one) => one.visitorKey === visitorKey)
  return own.reverse().slice(0, most).map(view)
}

function overview(call: Call): TripModelOverview {
  const { scope } = call
  const model = tripModel(scope)
  const own = plansOf(scope)
  return {
    ...figuresOf(own, scope),
    scopeText: '仅统计本景区数据',
    model: model.growth.at(-1),
    sampleTotal: model.collected,
    samplePending: pendingOf(model),
    weights: TRIP_FACTORS,
    typeDist: counted(own.flatMap(({ mustVisit }) => mustVisit)),
  }
}

function trainNow({ scope }: Call) {
  const result = train(scope)
  const tokens = tripModel(scope).collected * TRIP_FACTORS.length
  if (result.success)
    noteUse(scope, { module: 'TRIP', scene: '模型训练', engine: 'LOCAL', tokens, modelName: 'trip-ridge' })
  return result
}

/** Over all parks whose visitors plan. */
function globalSummary({ scope }: Call): TripGlobalSummary {
  const all = plans(scope).all()
  const parks = tenants(scope)
    .all()
    .map(({ tenantId, name }) => ({ tenantId, name, made: all.filter((one) => one.tenantId === tenantId) }))
    .filter(({ made }) => made.length)
  const models = parks.map(({ tenantId }) => tripModel(scope.world.tenant(tenantId)))
  return {
    ...figuresOf(all, scope),
    scope: 'GLOBAL',
    scopeText: '汇总全部电商管理平台数据',
    tenantCount: parks.length,
    modelCount: models.filter(({ growth }) => growth.length).length,
    sampleTotal: models.reduce((sum, { collected }) => sum + collected, 0),
    tenants: parks
      .map(({ name, made }) => ({
        tenantName: name,
        planCount: made.length,
        userCount: usersOf(made),
        avgScore: meanScore(made),
        saveCount: savesOf(made),
      }))
      .sort((a, b) => b.planCount - a.planCount),
    features: TRIP_FACTORS,
  }
}

export const tripArea: Area = {
  ...guests({
    'GET /api/v1/ec/trip/options': () => ({
      mustVisit: MUST_VISIT_DEFAULTS.map((name) => ({ name })),
      likeTags: LIKE_TAG_DEFAULTS,
      likeTagMax: MOST_LIKES,
    }),
    'POST /api/v1/ec/trip/plan': plan,
    'GET /api/v1/ec/trip/mine': mine,
    'GET /api/v1/ec/trip/detail/{id}': (call) => {
      const found = plans(call).get(call.params.id)
      return view(found)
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
