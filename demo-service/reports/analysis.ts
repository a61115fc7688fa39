import { mondayOf, monthOf, moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import {
  REPORT_DIMENSIONS,
  TREND_GRANULARITIES,
  TREND_METRICS,
  type AnalysisResult,
  type AnalysisTrend,
  type ReportRow,
  type TrendGranularity,
} from '../../src/core/records/reports'
import type { Call } from '../core/call'
import { oneOf, optional, whole } from '../core/input'
import type { Scope } from '../core/world'
import { centOf, type Order, type Ticket } from '../orders/orderBook'
import { daysFrom, percentOf } from './salesSums'
import { soldOrders } from './soldOrders'
import { areaOf, visitorGroups, type VisitorGroup } from './visitorGroups'

type Days = { from: string; to: string }

/** The first day of the step in which a day lies. */
const STEP_OF: Record<TrendGranularity, (day: string) => string> = {
  day: (day) => day,
  week: mondayOf,
  month: monthOf,
}

/** Days are asked for by the ten thousand, and there are few of them. */
function stepFinder(granularity: TrendGranularity): (time: number) => string {
  const steps = new Map<number, string>()
  const dayLength = 86_400_000
  const offset = new Date().getTimezoneOffset() * 60_000
  return (time) => {
    const day = Math.floor((time - offset) / dayLength)
    let step = steps.get(day)
    if (!step) steps.set(day, (step = STEP_OF[granularity](formatDate(time))))
    return step
  }
}

type Kind = 'sale' | 'check'

/** Calls back for every ticket that was sold or checked in a period, at the time when it was. */
function eachTicket(
  scope: Scope,
  { from, to }: Days,
  visit: (order: Order, ticket: Ticket, kind: Kind, time: number) => void,
) {
  const { start, end } = daysFrom(from, to)
  const isIn = (time = 0) => time >= start && time < end
  for (const order of soldOrders(scope)) {
    for (const ticket of order.tickets) {
      if (isIn(order.payTime)) visit(order, ticket, 'sale', order.payTime!)
      if (isIn(ticket.checkTime)) visit(order, ticket, 'check', ticket.checkTime!)
    }
  }
}

interface Sum {
  fields: ReportRow
  saleQty: number
  saleCent: number
  checkQty: number
}

const dimension = oneOf(REPORT_DIMENSIONS.map(({ dim }) => dim))
const analysisQuery = { dim: dimension, granularity: optional(oneOf(TREND_GRANULARITIES), 'day' as const) }

/** The visitors of a period, along one dimension. */
export function analyse(call: Call, days: Days): AnalysisResult {
  const { dim, granularity } = call.read(analysisQuery)
  const stepOf = stepFinder(granularity)
  const group: VisitorGroup | undefined = dim === 'time' ? undefined : visitorGroups[dim]
  const sums = new Map<string, Sum>()
  const regions = new Map<string, { saleQty: number; checkQty: number }>()
  const total = { saleQty: 0, checkQty: 0 }

  eachTicket(call.scope, days, (order, ticket, kind, time) => {
    const name = group ? group.nameOf(order, ticket) : stepOf(time)
    let sum = sums.get(name)
    if (!sum) {
      const fields = group ? group.fields(name, order, ticket) : { label: name }
      sums.set(name, (sum = { fields, saleQty: 0, saleCent: 0, checkQty: 0 }))
    }
    const counted = kind === 'sale' ? 'saleQty' : 'checkQty'
    sum[counted] += 1
    total[counted] += 1
    if (kind === 'sale') sum.saleCent += centOf(order, ticket)
    if (dim !== 'area') return
    const { region } = areaOf(order, ticket)
    const ofRegion = regions.get(region) ?? { saleQty: 0, checkQty: 0 }
    ofRegion[counted] += 1
    regions.set(region, ofRegion)
  })

  const rows = [...sums].sort(([a, x], [b, y]) => (group ? y.saleQty - x.saleQty : a.localeCompare(b)))
  return {
    dimensionDesc: REPORT_DIMENSIONS.find((one) => one.dim === dim)!.name,
    rows: rows.map(([, sum]) => ({
      ...sum.fields,
      saleQty: sum.saleQty,
      saleAmountYuan: sum.saleCent / 100,
      checkQty: sum.checkQty,
      ...(dim === 'saleCheck' && { uncheckedQty: Math.max(0, sum.saleQty - sum.checkQty) }),
      checkRate: percentOf(sum.checkQty, sum.saleQty),
      ratio: percentOf(sum.saleQty, total.saleQty),
    })),
    summary: { ...total, checkRate: percentOf(total.checkQty, total.saleQty) },
    byRegion: [...regions].map(([region, sum]) => ({ region, ...sum })).sort((a, b) => b.saleQty - a.saleQty),
    rangeFrom: days.from,
    rangeTo: days.to,
    truncated: false,
  }
}

const trendQuery = {
  ...analysisQuery,
  metric: optional(oneOf(TREND_METRICS), 'saleQty' as const),
  topN: optional(whole(1, 12), 6),
}

/** How the largest groups went over time. Every step has a value, also when nothing happened. */
export function followTrend(call: Call, days: Days): AnalysisTrend {
  const { dim, granularity, metric, topN } = call.read(trendQuery)
  const stepOf = stepFinder(granularity)
  const steps = new Set<string>()
  for (let day = days.from; day <= days.to; day = moveDay(day, 1)) steps.add(STEP_OF[granularity](day))
  const dates = [...steps]
  const place = new Map(dates.map((date, index) => [date, index]))
  const { name: metricDesc, unit } = TREND_METRICS[metric]
  const wanted: Kind = metric === 'checkQty' ? 'check' : 'sale'

  const lines = new Map<string, { total: number; values: number[] }>()
  eachTicket(call.scope, days, (order, ticket, kind, time) => {
    if (kind !== wanted) return
    const name = dim === 'time' ? metricDesc : visitorGroups[dim].nameOf(order, ticket)
    let line = lines.get(name)
    if (!line) lines.set(name, (line = { total: 0, values: dates.map(() => 0) }))
    const amount = metric === 'saleAmount' ? centOf(order, ticket) : 1
    line.total += amount
    line.values[place.get(stepOf(time))!]! += amount
  })

  return {
    series: [...lines]
      .sort(([, a], [, b]) => b.total - a.total)
      .slice(0, topN)
      .map(([name, { values }]) => ({
        name,
        values: metric === 'saleAmount' ? values.map((cent) => cent / 100) : values,
      })),
    dates,
    unit,
    metricDesc,
    rangeFrom: days.from,
    rangeTo: days.to,
    bucketCount: dates.length,
    truncated: false,
  }
}
