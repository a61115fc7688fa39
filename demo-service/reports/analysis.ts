/*
 * Counts sold and checked tickets of a period, as a table grouped by one dimension and as a trend
 * with one line for each group. Both go through `eachTicket`, which reports a ticket once for its
 * sale and once for its check, and add up the results in maps keyed by group name. `stepFinder`
 * turns the time of such an event into its day, week or month. Amounts are summed in whole cents
 * and divided by 100 only in the result, which avoids rounding errors in the sums.
 */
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
import { oneOf, optional, integer } from '../core/input'
import type { Scope } from '../core/world'
import { ticketCentOf, type Order, type Ticket } from '../orders/orderBook'
import { daysFrom, percentOf } from './salesSums'
import { soldOrders } from './soldOrders'
import { areaOf, visitorGroups, type VisitorGroup } from './visitorGroups'

type Days = { from: string; to: string }

/** The step (day, week or month) to which a day belongs. */
const STEP_OF: Record<TrendGranularity, (day: string) => string> = {
  day: (day) => day,
  week: mondayOf,
  month: monthOf,
}

/** Caches the step of each day: there are tens of thousands of tickets, but only a few days. */
function stepFinder(granularity: TrendGranularity): (time: number) => string {
  const steps = new Map<number, string>()
  const dayLength = 86_400_000
  // The offset is negative east of Greenwich, so subtracting it moves the time forward. At UTC+8,
  // 00:30 local time is 16:30 UTC of the day before; adding 8 hours puts it on the right local
  // day.
  const offset = new Date().getTimezoneOffset() * 60_000
  return (time) => {
    const day = Math.floor((time - offset) / dayLength)
    let step = steps.get(day)
    if (!step) {
      step = STEP_OF[granularity](formatDate(time))
      steps.set(day, step)
    }
    return step
  }
}

type Kind = 'sale' | 'check'

/** Calls `visit` for every sale and every check of a ticket in a period, with its time. */
function eachTicket(
  scope: Scope,
  { from, to }: Days,
  visit: (order: Order, ticket: Ticket, kind: Kind, time: number) => void,
) {
  const { start, end } = daysFrom(from, to)
  // A missing time counts as 0, the start of 1970, and so falls outside the period. This is why
  // the times can be used below without another check.
  const isIn = (time = 0) => time >= start && time < end
  for (const order of soldOrders(scope)) {
    for (const ticket of order.tickets) {
      // Sale and check are tested separately. For a ticket sold on 9 March and checked on 10
      // March, a report on 10 March sees only the check.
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

/** Sold and checked tickets of a period, grouped by one dimension. */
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
      // The descriptive fields come from the first ticket of the group; later ones only add to the
      // sums.
      const fields = group ? group.fields(name, order, ticket) : { label: name }
      sum = { fields, saleQty: 0, saleCent: 0, checkQty: 0 }
      sums.set(name, sum)
    }
    const counted = kind === 'sale' ? 'saleQty' : 'checkQty'
    sum[counted] += 1
    total[counted] += 1
    if (kind === 'sale') sum.saleCent += ticketCentOf(order, ticket)
    // Regions are summed for the area dimension only. For the others `byRegion` stays empty.
    if (dim !== 'area') return
    const { region } = areaOf(order, ticket)
    const ofRegion = regions.get(region) ?? { saleQty: 0, checkQty: 0 }
    ofRegion[counted] += 1
    regions.set(region, ofRegion)
  })

  // Time steps are sorted by date, all other groups by tickets sold, largest first.
  const rows = [...sums].sort(([a, x], [b, y]) => (group ? y.saleQty - x.saleQty : a.localeCompare(b)))
  // More tickets can be checked than sold in a period: with 2 sold and 5 checked, the unchecked
  // number is 0 instead of -3. `ratio` is the group's share of all tickets sold.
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
  topN: optional(integer(1, 12), 6),
}

/** The trend of the largest groups. Steps without sales have the value 0. */
export function analyseTrend(call: Call, days: Days): AnalysisTrend {
  const { dim, granularity, metric, topN } = call.read(trendQuery)
  const stepOf = stepFinder(granularity)
  const steps = new Set<string>()
  // Goes through every day, but the set keeps each step once and in order of time: the 31 days of
  // March give 31 steps by day and a single one by month.
  for (let day = days.from; day <= days.to; day = moveDay(day, 1)) steps.add(STEP_OF[granularity](day))
  const dates = [...steps]
  const positions = new Map(dates.map((date, index) => [date, index]))
  const { name: metricDesc, unit } = TREND_METRICS[metric]
  const wantedKind: Kind = metric === 'checkQty' ? 'check' : 'sale'

  const lines = new Map<string, { total: number; values: number[] }>()
  eachTicket(call.scope, days, (order, ticket, kind, time) => {
    if (kind !== wantedKind) return
    // The time dimension has no groups, so everything goes into one line named after the metric.
    const name = dim === 'time' ? metricDesc : visitorGroups[dim].nameOf(order, ticket)
    let line = lines.get(name)
    if (!line) {
      line = { total: 0, values: dates.map(() => 0) }
      lines.set(name, line)
    }
    const amount = metric === 'saleAmount' ? ticketCentOf(order, ticket) : 1
    line.total += amount
    // The position always exists, because `eachTicket` reports only times within the days from
    // which the steps were built.
    line.values[positions.get(stepOf(time))!]! += amount
  })

  // Groups beyond `topN` are left out, not combined into a remainder, so the lines may add up to
  // less than the total.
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
