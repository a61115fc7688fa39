/*
 * Builds the chart options of the dashboard from report records: sales per day, visitors per hour
 * and the split by ticket type. The functions are pure and only return options, so drawing is left
 * to the caller. Missing counts and amounts in the daily and hourly data are drawn as 0, and
 * amounts are converted from cents to yuan.
 */
import type { DailyTrendPoint, HourFlowPoint, TicketTypeShare } from '@/core/records/reports'
import type { ChartOption } from '@/core/ui/charts'

/** Colour of an hour's bar, by its share of the busiest hour. */
const VISITOR_COLOURS = [
  { from: 0.7, colour: '#c2530a' },
  { from: 0.35, colour: '#e3a53a' },
  { from: 0, colour: '#8fd0c8' },
]

const ROUNDED_TOP = [4, 4, 0, 0]

/**
 * Quantity and amount have separate axes, since their scales differ. Dates lose their year, so
 * 2027-03-01 is labelled 03-01, and 1050 cents are drawn as 10.5.
 */
export const trendChart = (days: DailyTrendPoint[]): ChartOption => ({
  legend: { right: 0 },
  tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' } },
  xAxis: { type: 'category', data: days.map(({ date }) => date.slice(5)) },
  yAxis: [
    { type: 'value', name: '张', minInterval: 1 },
    { type: 'value', name: '元', splitLine: { show: false } },
  ],
  series: [
    {
      name: '售票量',
      type: 'bar',
      barWidth: '40%',
      itemStyle: { borderRadius: ROUNDED_TOP },
      data: days.map(({ qty = 0 }) => qty),
    },
    {
      name: '销售额',
      type: 'line',
      yAxisIndex: 1,
      smooth: true,
      symbol: 'circle',
      symbolSize: 7,
      areaStyle: { opacity: 0.08 },
      data: days.map(({ amountCent = 0 }) => Math.round(amountCent) / 100),
    },
  ],
})

/**
 * Takes the first entry whose limit is reached, so the table must stay in descending order and end
 * with 0. For example, 13 of 20 is 0.65 and gets the middle colour. The count must not be
 * negative, as no entry would match.
 */
export function visitorColour(count: number, busiest: number): string {
  const share = count / Math.max(1, busiest)
  return VISITOR_COLOURS.find(({ from }) => share >= from)!.colour
}

export function visitorChart(hours: HourFlowPoint[]): ChartOption {
  // The 1 keeps the maximum finite for an empty list.
  const busiest = Math.max(1, ...hours.map(({ count = 0 }) => count))
  return {
    tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' } },
    xAxis: { type: 'category', data: hours.map(({ hourLabel }) => hourLabel), axisLabel: { interval: 1 } },
    yAxis: { type: 'value', name: '人', minInterval: 1 },
    series: {
      name: '客流',
      type: 'bar',
      barWidth: '58%',
      data: hours.map(({ count = 0 }) => ({
        value: count,
        itemStyle: { color: visitorColour(count, busiest), borderRadius: ROUNDED_TOP },
      })),
    },
  }
}

export const ticketTypeChart = (types: TicketTypeShare[]): ChartOption => ({
  // Truncates long names, so that they don't cover the chart in narrow cards. The tooltip shows them in full.
  legend: {
    type: 'scroll',
    orient: 'vertical',
    right: 0,
    top: 'middle',
    textStyle: { width: 140, overflow: 'truncate' },
  },
  tooltip: { trigger: 'item', formatter: '{b}\n{c} 张（{d}%）' },
  series: {
    type: 'pie',
    radius: ['46%', '72%'],
    center: ['28%', '50%'],
    label: { show: false },
    data: types.map(({ ticketTypeName, qty }) => ({ name: ticketTypeName, value: qty })),
  },
})
