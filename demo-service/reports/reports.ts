import { moveDay } from '../../src/core/lib/calendar'
import { csvText } from '../../src/core/lib/download'
import { yuanOf } from '../../src/core/lib/money'
import type {
  DashboardSummary,
  HourFlowPoint,
  ReportCsvExport,
  SalesReport,
  TicketTypeShare,
} from '../../src/core/records/reports'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { day, optional, saying } from '../core/input'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { byDay, byHour, byTicketType, daysFrom, nothing, percentOf, sumSales, totalSales } from './salesSums'

const OPENING_HOUR = 8
const CLOSING_HOUR = 18

const date = saying('统计日期不正确', optional(day))

function periodOf({ read, scope }: Call): { from: string; to: string } {
  const { from = scope.day(), to = from } = read({ from: date, to: date })
  return from <= to ? { from, to } : refuse('统计日期不正确')
}

const dateOf = ({ read, scope }: Call): string => read({ date }).date ?? scope.day()

/** A day that isn't over is compared with the same hours of the day before. */
function changeOn(scope: Scope, date: string): Pick<DashboardSummary, 'dodPercent' | 'dodDesc'> {
  const day = daysFrom(date)
  const before = daysFrom(moveDay(date, -1))
  const running = scope.now() < day.end
  if (running) before.end = before.start + Math.max(0, scope.now() - day.start)
  const { amountCent: then } = totalSales(scope, before)
  if (!then) return {}
  const { amountCent: now } = totalSales(scope, day)
  return {
    dodPercent: percentOf(now - then, then),
    dodDesc: running ? '同时段销售额' : '销售额',
  }
}

function dashboard(call: Call): DashboardSummary {
  const { scope } = call
  const date = dateOf(call)
  const first = moveDay(date, -6)
  const days = sumSales(scope, daysFrom(first, date), byDay)
  const today = days.get(date) ?? nothing()
  return {
    today: { ...today, avgPriceYuan: yuanOf(today.qty && today.amountCent / today.qty) },
    ...changeOn(scope, date),
    trend7d: Array.from({ length: 7 }, (_, index) => {
      const day = moveDay(first, index)
      const { qty, amountCent } = days.get(day) ?? nothing()
      return { date: day, qty, amountCent }
    }),
  }
}

/** The opening hours, and whatever else somebody came in. */
function hourFlow(call: Call): HourFlowPoint[] {
  const hours = sumSales(call.scope, daysFrom(dateOf(call)), byHour)
  const busy = [...hours].filter(([, { checkQty }]) => checkQty).map(([hour]) => hour)
  const first = Math.min(OPENING_HOUR, ...busy)
  const last = Math.max(CLOSING_HOUR - 1, ...busy)
  return Array.from({ length: last - first + 1 }, (_, index) => ({
    hourLabel: `${String(first + index).padStart(2, '0')}:00`,
    count: hours.get(first + index)?.checkQty ?? 0,
  }))
}

/** The types sold in a period, the most wanted first. */
function typeShares(scope: Scope, from: string, to: string): TicketTypeShare[] {
  const types = [...sumSales(scope, daysFrom(from, to), byTicketType)].filter(([, { qty }]) => qty)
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

function salesReport(call: Call): SalesReport {
  const { from, to } = periodOf(call)
  if (call.params.kind !== 'day') refuse('演示服务尚未提供该报表')
  return { ticketTypeStructure: typeShares(call.scope, from, to) }
}

function exportReport(call: Call): ReportCsvExport {
  const { from, to } = periodOf(call)
  if (call.query.type !== 'day') refuse('演示服务尚未提供该报表的导出')
  const days = [...sumSales(call.scope, daysFrom(from, to), byDay)].sort(([a], [b]) => a.localeCompare(b))
  const header = ['日期', '售票量', '销售额（元）', '退款额（元）', '净收入（元）', '核销量', '核销率（%）']
  const rows = days.map(([date, sum]) => [
    date,
    sum.qty,
    yuanOf(sum.amountCent),
    yuanOf(sum.refundCent),
    yuanOf(sum.netCent),
    sum.checkQty,
    sum.checkRate,
  ])
  return {
    // Spreadsheet programs know by the mark that the text is UTF-8.
    csv: `\uFEFF${csvText([header, ...rows])}`,
    fileName: `经营日报-${from === to ? from : `${from}_${to}`}.csv`,
    rowCount: rows.length,
  }
}

export const reportArea: Area = {
  ...allow('menu:dashboard', {
    'GET /api/v1/report/dashboard': dashboard,
    'GET /api/v1/report/hour': hourFlow,
  }),
  // The home board offers the day's mix and its file to everybody who may open it.
  'GET /api/v1/report/{kind}': allow(['menu:dashboard', 'menu:report'], salesReport),
  'GET /api/v1/report/export': allow(['menu:dashboard', 'report:export'], exportReport),
}
