/*
 * Answers the requests for reports, the home board and the cockpit. Most handlers read their dates
 * with `periodOf` or `dateOf`, turn them into a period with `daysFrom`, and take the figures from
 * `reportRows` or directly from the sales sums. `reportArea` connects them with their routes and
 * the rights these need. The export checks a further right itself, because its route is also open
 * to users of the home board.
 */
import { moveDay } from '../../src/core/lib/calendar'
import { yuanOf } from '../../src/core/lib/money'
import type { ReportSet } from '../../src/core/records/reportColumns'
import {
  REPORT_DIMENSIONS,
  type DashboardSummary,
  type HourFlowPoint,
  type ReportCsvExport,
  type ReportPage,
  type ReportRows,
  type SalesReport,
  type TicketTypeShare,
} from '../../src/core/records/reports'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { day, oneOf, optional, withMessage, text, integer } from '../core/input'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { analyse, analyseTrend } from './analysis'
import { reportFile } from './reportFile'
import { reportRows } from './reportRows'
import {
  byDay,
  byHour,
  byTicketType,
  daysFrom,
  emptySums,
  percentOf,
  sumSales,
  totalSales,
} from './salesSums'
import { checkedAt, soldAt, ticketEvents, ticketRow } from './ticketRows'
import { cockpitFigures } from './cockpitFigures'

const OPENING_HOUR = 8
/**
 * The hour in which the site closes isn't shown itself: the last regular point of the hourly chart
 * is 17:00.
 */
const CLOSING_HOUR = 18

const date = withMessage('统计日期不正确', optional(day))

/**
 * Without dates the period is today, and with `from` alone it is that single day. With `to` alone
 * it starts today, so an earlier `to` is refused.
 */
function periodOf({ read, scope }: Call): { from: string; to: string } {
  const { from = scope.day(), to = from } = read({ from: date, to: date })
  // Dates like 2027-03-01 can be compared as text.
  return from <= to ? { from, to } : refuse('统计日期不正确')
}

const dateOf = ({ read, scope }: Call): string => read({ date }).date ?? scope.day()

/** The change in sales since the day before. A day that isn't over is compared with the same hours. */
function changeSincePreviousDay(
  scope: Scope,
  date: string,
): Pick<DashboardSummary, 'dodPercent' | 'dodDesc'> {
  const day = daysFrom(date)
  const previous = daysFrom(moveDay(date, -1))
  const isRunning = scope.now() < day.end
  // At 10:30 the day has run for ten and a half hours, so the previous day also ends at 10:30. For
  // a day in the future the difference is negative; 0 then leaves an empty period, and no change
  // is reported.
  if (isRunning) previous.end = previous.start + Math.max(0, scope.now() - day.start)
  const { amountCent: previousCent } = totalSales(scope, previous)
  // A percentage of zero sales has no meaning, so both fields are left out.
  if (!previousCent) return {}
  const { amountCent: currentCent } = totalSales(scope, day)
  return {
    dodPercent: percentOf(currentCent - previousCent, previousCent),
    dodDesc: isRunning ? '同时段销售额' : '销售额',
  }
}

function dashboard(call: Call): DashboardSummary {
  const { scope } = call
  const date = dateOf(call)
  const first = moveDay(date, -6)
  // One pass over seven days serves both today's figures and the trend.
  const days = sumSales(scope, daysFrom(first, date), byDay)
  const today = days.get(date) ?? emptySums()
  // With no tickets sold, `today.qty && …` gives 0 and avoids dividing by zero.
  return {
    today: { ...today, avgPriceYuan: yuanOf(today.qty && today.amountCent / today.qty) },
    ...changeSincePreviousDay(scope, date),
    trend7d: Array.from({ length: 7 }, (_, index) => {
      const day = moveDay(first, index)
      const { qty, amountCent } = days.get(day) ?? emptySums()
      return { date: day, qty, amountCent }
    }),
  }
}

/** Visitors by hour. Covers the opening hours, and further hours if there were entries. */
function hourFlow(call: Call): HourFlowPoint[] {
  const hours = sumSales(call.scope, daysFrom(dateOf(call)), byHour)
  // Hours with sales but no entries don't widen the chart.
  const busy = [...hours].filter(([, { checkQty }]) => checkQty).map(([hour]) => hour)
  // Entries at 7 and 19 o'clock give 13 points, from 07:00 to 19:00. Without entries outside the
  // opening hours there are 10, from 08:00 to 17:00.
  const first = Math.min(OPENING_HOUR, ...busy)
  const last = Math.max(CLOSING_HOUR - 1, ...busy)
  return Array.from({ length: last - first + 1 }, (_, index) => ({
    hourLabel: `${String(first + index).padStart(2, '0')}:00`,
    count: hours.get(first + index)?.checkQty ?? 0,
  }))
}

/** The ticket types sold in a period, the best-selling first. */
function typeShares(scope: Scope, from: string, to: string): TicketTypeShare[] {
  // A type that had just refunds or entries in the period also has a group, but no share of the
  // sales.
  const types = [...sumSales(scope, daysFrom(from, to), byTicketType)].filter(([, { qty }]) => qty)
  // The shares are based on tickets, not on money. Each is rounded by itself, so together they can
  // miss 100 slightly.
  const total = types.reduce((sum, [, { qty }]) => sum + qty, 0)
  return types
    .sort(([, a], [, b]) => b.qty - a.qty)
    .map(([ticketTypeName, sum]) => ({
      ticketTypeName,
      ...sum,
      amountYuan: yuanOf(sum.amountCent),
      percent: percentOf(sum.qty, total),
    }))
}

/**
 * Each kind fills a different field of the reply, and the daily report adds the shares of the
 * ticket types. Kinds not listed here are refused, even if `reportRows` knows them.
 */
function salesReport(call: Call): SalesReport {
  const { scope, params } = call
  const { from, to } = periodOf(call)
  const rowsOf = (set: ReportSet) => reportRows[set](scope, daysFrom(from, to))
  switch (params.kind) {
    case 'day':
      return { rows: rowsOf('day'), ticketTypeStructure: typeShares(scope, from, to) }
    case 'ticketType':
      return { ticketTypeStructure: rowsOf('ticketType') as TicketTypeShare[] }
    case 'channel':
      return { channelStructure: rowsOf('channel') }
    default:
      return refuse('没有这种报表')
  }
}

/**
 * Makes a handler for reports that need nothing but a period.
 */
const rowsOf =
  (set: ReportSet) =>
  (call: Call): ReportRows => {
    const { from, to } = periodOf(call)
    return { rows: reportRows[set](call.scope, daysFrom(from, to)) }
  }

const paging = {
  page: optional(integer(1), 1),
  size: optional(integer(1, 200), 20),
  keyword: optional(text(60)),
}

/**
 * Makes the handler for a list of single tickets. `timeOfEvent` decides whether a ticket is listed
 * by its sale or by its entry.
 */
const detailOf =
  (timeOfEvent: typeof soldAt) =>
  (call: Call): ReportPage => {
    const { from, to } = periodOf(call)
    const { page, size, keyword } = call.read(paging)
    // The keyword is applied before the page is cut, so `total` counts the matches on all pages.
    const events = ticketEvents(call.scope, daysFrom(from, to), timeOfEvent, keyword)
    // Page 2 with size 20 takes the events from index 20 up to, but not including, 40. Rows are
    // built just for these; a page past the end is empty.
    return {
      rows: events.slice((page - 1) * size, page * size).map(ticketRow(call.scope)),
      total: events.length,
    }
  }

/**
 * The keys are also the values that exportReport accepts as `type`, so a new entry here opens a
 * new export.
 */
const FILE_NAMES: Record<ReportSet | 'analysis', string> = {
  analysis: '报表分析',
  day: '经营日报',
  ticketType: '票型销售',
  channel: '渠道销售',
  shift: '班次销售',
  agency: '旅行社销售',
  ota: 'OTA 渠道销售',
  saleDetail: '售票明细',
  saleType: '售票汇总',
  checkDetail: '核销明细',
  checkType: '检票汇总',
}

function exportReport(call: Call): ReportCsvExport {
  const { from, to } = periodOf(call)
  const { type } = call.read({ type: oneOf(FILE_NAMES) })
  // The home board offers the daily report to all of its users. Other reports need the export permission.
  if (type !== 'day' && !call.hasRight('report:export')) refuse('没有导出报表的权限')
  // The analysis exports the daily report. The client itself makes the files of single dimensions.
  const set = type === 'analysis' ? 'day' : type
  // The columns go to reportFile as they were sent: it drops unknown keys, and without the
  // parameter it writes all columns. The name uses `type`, not `set`, so an exported analysis
  // keeps its own title. A single day appears once, as in 经营日报-2027-01-01.csv.
  return {
    ...reportFile(set, reportRows[set](call.scope, daysFrom(from, to)), call.query.columns?.split(',')),
    fileName: `${FILE_NAMES[type]}-${from === to ? from : `${from}_${to}`}.csv`,
  }
}

/**
 * `allow` is used in two ways here: around one handler, or around a group of routes that share a
 * right.
 */
export const reportArea: Area = {
  'GET /api/v1/cockpit/summary': allow(['menu:dashboard', 'menu:report'], (call) =>
    cockpitFigures(call.scope, periodOf(call)),
  ),
  ...allow('menu:dashboard', {
    'GET /api/v1/report/dashboard': dashboard,
    'GET /api/v1/report/hour': hourFlow,
  }),
  ...allow('menu:report', {
    'GET /api/v1/report/shift-detail': rowsOf('shift'),
    'GET /api/v1/report/agency': rowsOf('agency'),
    'GET /api/v1/report/ota': rowsOf('ota'),
    'GET /api/v1/report/sale-detail': detailOf(soldAt),
    'GET /api/v1/report/check-detail': detailOf(checkedAt),
    'GET /api/v1/report/sale-by-type': rowsOf('saleType'),
    'GET /api/v1/report/check-by-type': rowsOf('checkType'),
  }),
  ...allow('report:analysis', {
    'GET /api/v1/report/dimensions': () => ({ dimensions: REPORT_DIMENSIONS }),
    'GET /api/v1/report/analysis': (call) => analyse(call, periodOf(call)),
    'GET /api/v1/report/analysis/trend': (call) => analyseTrend(call, periodOf(call)),
  }),
  // Also open to the users of the home board, which shows the sales by ticket type.
  'GET /api/v1/report/{kind}': allow(['menu:dashboard', 'menu:report'], salesReport),
  'GET /api/v1/report/export': allow(['menu:dashboard', 'report:export'], exportReport),
}
