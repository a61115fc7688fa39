import type { GlobalComfortSummary, GlobalComfortTrendDay } from '../../src/core/records/ec/comfort'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { groupBy } from '../core/groups'
import { optional, whole } from '../core/input'
import type { Scope } from '../core/world'
import { tenants } from '../tenants/tenantBook'
import { modelUses, type KeptUse } from './tokenLedger'

/** Every time that a visitor of any park read how pleasant it is there. */
const readings = (scope: Scope) => modelUses(scope).where(({ comfort }) => !!comfort)

const oneDecimal = (value: number) => Math.round(value * 10) / 10

function sumsOf(uses: KeptUse[]) {
  const scores = uses.flatMap(({ comfort }) => comfort?.score ?? [])
  return {
    callCount: uses.length,
    // A device without a number makes a call, but counts as nobody.
    userCount: new Set(uses.flatMap(({ visitorKey }) => visitorKey ?? [])).size,
    tenantCount: new Set(uses.map(({ tenantId }) => tenantId)).size,
    avgScore: scores.length
      ? oneDecimal(scores.reduce((sum, score) => sum + score, 0) / scores.length)
      : undefined,
  }
}

function trend({ scope, read }: Call): GlobalComfortTrendDay[] {
  const { days } = read({ days: optional(whole(1, 90), 30) })
  const byDay = groupBy(readings(scope), ({ createTime }) => createTime.slice(0, 10))
  return Array.from({ length: days }, (_, at) => {
    const date = scope.day(at + 1 - days)
    return { date, label: date.slice(5), ...sumsOf(byDay.get(date) ?? []) }
  })
}

function summary(call: Call): GlobalComfortSummary {
  const { scope } = call
  const uses = readings(scope)
  const since = (daysAgo: number) =>
    sumsOf(uses.filter(({ createTime }) => createTime >= scope.day(-daysAgo)))
  const [always, month, week, today] = [sumsOf(uses), since(29), since(6), since(0)]
  return {
    scope: 'GLOBAL',
    scopeText: '汇总全部景区租户的舒适度模型服务量',
    last30Users: month.userCount,
    todayUsers: today.userCount,
    totalUsers: always.userCount,
    totalCalls: always.callCount,
    last30Calls: month.callCount,
    tenantCount: always.tenantCount,
    last30AvgScore: month.avgScore,
    last7AvgScore: week.avgScore,
    repeatRate: always.userCount ? oneDecimal(always.callCount / always.userCount) : undefined,
    trend: trend(call),
    tenants: [...groupBy(uses, ({ tenantId }) => tenantId)]
      .map(([tenantId, own]) => {
        const { name, tenantCode } = tenants(scope).get(tenantId)
        return { tenantName: name, tenantCode, ...sumsOf(own) }
      })
      .sort((a, b) => b.callCount - a.callCount),
    channels: [...groupBy(uses, ({ comfort }) => comfort!.entry)]
      .map(([code, own]) => ({ code, cnt: own.length, userCount: sumsOf(own).userCount }))
      .sort((a, b) => b.cnt - a.cnt),
  }
}

export const comfortSumArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/comfort/global': summary,
  'GET /api/v1/cloud/comfort/trend': trend,
})
