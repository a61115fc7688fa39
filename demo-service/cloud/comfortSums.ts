/*
 * Sums up the use of the comfort model across tenants, for platform administrators. Everything is
 * derived on request from the entries of modelUses that have comfort data, and nothing is stored.
 * sumsOf does the counting for whichever group it is given: a period, a day, a tenant or a
 * channel. summary also includes the result of trend, which reads its number of days from the same
 * call.
 */
import type { GlobalComfortSummary, GlobalComfortTrendDay } from '../../src/core/records/ec/comfort'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { groupBy } from '../core/groups'
import { optional, integer } from '../core/input'
import type { Scope } from '../core/world'
import { tenants } from '../tenants/tenantBook'
import { modelUses, type StoredUse } from './tokenLedger'

/** All requests for a comfort rating, by visitors of every park. */
const readings = (scope: Scope) => modelUses(scope).where(({ comfort }) => !!comfort)

/**
 * For example, 4.25 becomes 42.5, is rounded to 43 and gives 4.3.
 */
const oneDecimal = (value: number) => Math.round(value * 10) / 10

function sumsOf(uses: StoredUse[]) {
  // Uses without a score are left out of the average but stay in callCount. A score of 0 is kept.
  const scores = uses.flatMap(({ comfort }) => comfort?.score ?? [])
  return {
    callCount: uses.length,
    // Requests without a visitor key count as calls, but not as users.
    userCount: new Set(uses.flatMap(({ visitorKey }) => visitorKey ?? [])).size,
    tenantCount: new Set(uses.map(({ tenantId }) => tenantId)).size,
    avgScore: scores.length
      ? oneDecimal(scores.reduce((sum, score) => sum + score, 0) / scores.length)
      : undefined,
  }
}

function trend({ scope, read }: Call): GlobalComfortTrendDay[] {
  const { days } = read({ days: optional(integer(1, 90), 30) })
  const byDay = groupBy(readings(scope), ({ createTime }) => createTime.slice(0, 10))
  return Array.from({ length: days }, (_, index) => {
    // Runs from the oldest day to today: with 30 days, index 0 gives day -29 and index 29 gives
    // day 0. Days without readings get a row with zero counts.
    const date = scope.day(index + 1 - days)
    return { date, label: date.slice(5), ...sumsOf(byDay.get(date) ?? []) }
  })
}

function summary(call: Call): GlobalComfortSummary {
  const { scope } = call
  const uses = readings(scope)
  // Today counts as one of the days, so 29 days ago starts a period of 30. The text comparison
  // works because createTime begins with the date.
  const since = (daysAgo: number) =>
    sumsOf(uses.filter(({ createTime }) => createTime >= scope.day(-daysAgo)))
  const total = sumsOf(uses)
  const month = since(29)
  const week = since(6)
  const today = since(0)
  return {
    scope: 'GLOBAL',
    scopeText: '汇总全部景区租户的舒适度模型服务量',
    last30Users: month.userCount,
    todayUsers: today.userCount,
    totalUsers: total.userCount,
    totalCalls: total.callCount,
    last30Calls: month.callCount,
    tenantCount: total.tenantCount,
    last30AvgScore: month.avgScore,
    last7AvgScore: week.avgScore,
    repeatRate: total.userCount ? oneDecimal(total.callCount / total.userCount) : undefined,
    trend: trend(call),
    tenants: [...groupBy(uses, ({ tenantId }) => tenantId)]
      .map(([tenantId, group]) => {
        const { name, tenantCode } = tenants(scope).get(tenantId)
        return { tenantName: name, tenantCode, ...sumsOf(group) }
      })
      .sort((a, b) => b.callCount - a.callCount),
    channels: [...groupBy(uses, ({ comfort }) => comfort!.entry)]
      .map(([code, group]) => ({ code, cnt: group.length, userCount: sumsOf(group).userCount }))
      .sort((a, b) => b.cnt - a.cnt),
  }
}

export const comfortSumArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/comfort/global': summary,
  'GET /api/v1/cloud/comfort/trend': trend,
})
