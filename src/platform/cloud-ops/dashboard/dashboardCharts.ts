/*
 * Turns the figures of the platform dashboard into chart options. Trend charts first cut their
 * series to the selected number of months, then build the axis and the lines or bars from the same
 * points. Pie charts share one doughnut layout and differ in slices and texts. Amounts arrive in
 * cents and are plotted in units of 10,000 yuan, except for products, whose slices stay in cents
 * until the tooltip formats them. A chart without data is `undefined`, so callers must handle
 * that.
 */
import { type Cents, formatMoney } from '@/core/lib/money'
import type { DeviceTypeCount, MonthPoint, PlatformDashboard } from '@/core/records/cloud'
import type { ChartOption } from '@/core/ui/charts'

/** Same colours as the figure cards: ticketing green, commerce blue. */
const TICKET = { name: '票务', color: '#157a3c' }
const COMMERCE = { name: '电商', color: '#2563a8' }

/** Converts cents to units of 10,000 yuan. */
const inWan = (cents: Cents = 0): number => Math.round(cents / 10_000) / 100

/** "2026-01" gives "26/01". */
export const monthLabel = (month: string): string =>
  month.length < 7 ? month : `${month.slice(2, 4)}/${month.slice(5, 7)}`

const WAN_AXIS = { type: 'value', name: '万元' } as const
/**
 * The values are already converted by `inWan`, so only the unit is added here.
 */
const inWanHint = (value: unknown) => `${value} 万元`

/**
 * Labels follow the order of the trend, and the series are matched to them by position. Both have
 * to come from points in the same order.
 */
const monthAxis = (trend: MonthPoint[]) =>
  ({ type: 'category', data: trend.map(({ name }) => monthLabel(name)) }) as const

/**
 * A point without a value is drawn as 0, through the default of `inWan`. For example, 987,654
 * cents become 98.77, are rounded to 99 and plotted as 0.99.
 */
const revenueLine = (name: string, color: string, trend: MonthPoint[]) => ({
  name,
  color,
  type: 'line' as const,
  smooth: true,
  smoothMonotone: 'x' as const,
  areaStyle: { opacity: 0.08 },
  data: trend.map(({ value }) => inWan(value)),
})

/** Returns the last months of a trend. Without data, the functions below return no chart. */
const lastMonths = (trend: MonthPoint[] | undefined, months: number): MonthPoint[] =>
  (trend ?? []).slice(-months)

/**
 * Counts customers, not money, so the values are plotted unconverted and the axis has no steps
 * below 1.
 */
export function newUserChart({ newUserTrend }: PlatformDashboard, months: number): ChartOption | undefined {
  // If fewer months exist than requested, all of them are shown.
  const trend = lastMonths(newUserTrend, months)
  if (!trend.length) return undefined
  return {
    grid: { top: 16 },
    tooltip: {
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      valueFormatter: (value) => `${value as number} 家`,
    },
    xAxis: monthAxis(trend),
    yAxis: { type: 'value', minInterval: 1 },
    series: {
      name: '新增用户',
      type: 'bar',
      barMaxWidth: 36,
      itemStyle: { borderRadius: [4, 4, 0, 0] },
      data: trend.map(({ value = 0 }) => value),
    },
  }
}

/**
 * Compares ticket and commerce revenue for each scenic type. The default covers only a missing
 * list, so null must be removed before the call.
 */
export function compareChart({ scenicTypeCompare = [] }: PlatformDashboard): ChartOption | undefined {
  if (!scenicTypeCompare.length) return undefined
  // Builds one group of bars. The amounts have to be in the order of the categories, which holds
  // because both are mapped from the same list.
  const bars = ({ name, color }: typeof TICKET, cents: number[]) => ({
    name: `${name}营收`,
    color,
    type: 'bar' as const,
    barMaxWidth: 22,
    data: cents.map((sum) => inWan(sum)),
  })
  return {
    legend: { right: 0 },
    tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' }, valueFormatter: inWanHint },
    xAxis: {
      type: 'category',
      data: scenicTypeCompare.map(({ name }) => name),
      axisLabel: { interval: 0, width: 40, overflow: 'break' },
    },
    yAxis: WAN_AXIS,
    series: [
      bars(
        TICKET,
        scenicTypeCompare.map(({ ticketCent }) => ticketCent),
      ),
      bars(
        COMMERCE,
        scenicTypeCompare.map(({ ecCent }) => ecCent),
      ),
    ],
  }
}

export function commerceChart(
  { ecRevenueTrend }: PlatformDashboard,
  months: number,
): ChartOption | undefined {
  const trend = lastMonths(ecRevenueTrend, months)
  if (!trend.length) return undefined
  return {
    tooltip: { trigger: 'axis', valueFormatter: inWanHint },
    xAxis: monthAxis(trend),
    yAxis: WAN_AXIS,
    series: revenueLine('电商营收', COMMERCE.color, trend),
  }
}

/**
 * Draws both revenues over shared months. Either one is enough for a chart, and the other then
 * remains as an empty line with its legend entry.
 */
export function revenueChart(board: PlatformDashboard, months: number): ChartOption | undefined {
  // Both trends are cut separately, but their points are matched by position. They line up only if
  // they cover the same months.
  const tickets = lastMonths(board.ticketRevenueTrend, months)
  const commerce = lastMonths(board.ecRevenueTrend, months)
  // Has to check both, because one empty trend is no reason to drop the other.
  if (!tickets.length && !commerce.length) return undefined
  return {
    legend: { right: 0 },
    tooltip: { trigger: 'axis', valueFormatter: inWanHint },
    xAxis: monthAxis(tickets.length ? tickets : commerce),
    yAxis: WAN_AXIS,
    series: [
      revenueLine('票务平台营收', TICKET.color, tickets),
      revenueLine('电商平台营收', COMMERCE.color, commerce),
    ],
  }
}

interface Slice {
  name: string
  value: number
}

/**
 * The texts may use the ECharts placeholders {b} for the name, {c} for the value and {d} for the
 * percentage.
 */
interface DoughnutTexts {
  label: string
  /**
   * A function is needed where the value must be formatted, because {c} inserts the plain number.
   */
  hover: string | ((slice: { name: string; value: number; percent: number }) => string)
}

/**
 * Shared layout of the pie charts. The ring sits slightly above the middle to make room for the
 * legend at the bottom, which scrolls if there are many entries.
 */
function doughnutChart(
  slices: Slice[] | undefined,
  { label, hover }: DoughnutTexts,
): ChartOption | undefined {
  // Covers a missing list as well as an empty one, such as the device types after filtering.
  if (!slices?.length) return undefined
  return {
    legend: { type: 'scroll', top: 'bottom', left: 'center' },
    tooltip: { trigger: 'item', formatter: hover as string },
    series: {
      type: 'pie',
      radius: ['34%', '54%'],
      center: ['50%', '44%'],
      label: { formatter: label, overflow: 'break', bleedMargin: 0, distanceToLabelLine: 3 },
      labelLine: { length: 14, length2: 4 },
      data: slices,
    },
  }
}

export const scenicTypeChart = ({ scenicTypePie }: PlatformDashboard) =>
  doughnutChart(scenicTypePie, { label: '{b}\n{d}%', hover: '{b}：{c} 家（{d}%）' })

/**
 * The slices are in cents. ECharts computes the percentages from their ratio, so no conversion is
 * needed for drawing.
 */
export const productChart = ({ ecProductPie }: PlatformDashboard) =>
  doughnutChart(ecProductPie, {
    label: '{d}%',
    // Formats the cents as money for the tooltip only.
    hover: ({ name, value, percent }) => `${name}：${formatMoney(value)}（${percent}%）`,
  })

/** Online devices by type. Types without any are left out. */
export function deviceChart({ deviceTypePie = [] }: PlatformDashboard): ChartOption | undefined {
  // A missing online count is taken as 0 and so removed. With 3 of 4 gates and 0 of 2 handhelds
  // online, one slice of 3 is left.
  const slices = deviceTypePie
    .map(({ name, online = 0 }) => ({ name, value: online }))
    .filter(({ value }) => value > 0)
  // The percentage is the share among online devices, not the online rate of the type.
  return doughnutChart(slices, { label: '{b}\n{c} 台', hover: '{b}：在线 {c} 台（{d}%）' })
}

/** In percent. Without devices it is 0. */
export const onlineRate = ({ online = 0, total }: Omit<DeviceTypeCount, 'name'>): number =>
  total ? (online / total) * 100 : 0
