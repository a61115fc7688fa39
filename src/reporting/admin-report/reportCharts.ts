/*
 * Builds the chart options for the ring of ticket types, the trend lines and the bars of a
 * distribution. Each function only maps its data to a new option and keeps no state between calls.
 */
import type { AnalysisTrend, TicketTypeShare } from '@/core/records/reports'
import type { ChartOption } from '@/core/ui/charts'

/**
 * The size of a slice comes from `qty` but its text from `percent`, which shows as 0% if it is
 * missing.
 */
export const structureChart = (types: TicketTypeShare[]): ChartOption => ({
  legend: { top: 'auto', bottom: 0, type: 'scroll' },
  tooltip: { trigger: 'item' },
  series: {
    type: 'pie',
    radius: ['40%', '62%'],
    center: ['50%', '45%'],
    // The percentages of the table. Those of the chart would be rounded to add up to 100.
    data: types.map(({ ticketTypeName, qty, percent = 0 }) => ({
      name: ticketTypeName,
      value: qty,
      label: { formatter: `{b}\n${percent}%` },
      tooltip: { formatter: `{b}\n{c} 张（${percent}%）` },
    })),
  },
})

/** Colours that are easy to distinguish, even with twelve lines. */
const LINE_COLOURS = [
  '#0d9488',
  '#3b6fb6',
  '#c08a3e',
  '#8a5a9e',
  '#b8434f',
  '#7a9a3a',
  '#5aa9c9',
  '#d9773c',
  '#4a5a64',
  '#c76a9b',
  '#2f7d4f',
  '#9a8c7a',
]
const MAX_MARKED_DATES = 45

/**
 * Values belong to dates by position, so both must have the same order. Missing series or dates
 * give an empty chart.
 */
export function trendLines({ series = [], dates = [], unit }: AnalysisTrend): ChartOption {
  // A single line needs no legend, so the grid can start higher, at 20 instead of 36.
  const several = series.length > 1
  return {
    color: LINE_COLOURS,
    legend: { show: several, type: 'scroll' },
    grid: { top: several ? 36 : 20 },
    tooltip: { trigger: 'axis' },
    xAxis: { type: 'category', data: dates, boundaryGap: false },
    yAxis: { type: 'value', name: unit },
    series: series.map(({ name, values }) => ({
      name,
      type: 'line',
      smooth: true,
      showSymbol: dates.length <= MAX_MARKED_DATES,
      data: values,
    })),
  }
}

/**
 * Names and values come from the same array, so groups with equal names still get separate bars.
 */
export const distributionChart = (groups: Array<{ name: string; value: number }>): ChartOption => ({
  grid: { top: 16 },
  tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' } },
  xAxis: { type: 'category', data: groups.map(({ name }) => name) },
  yAxis: { type: 'value' },
  series: { type: 'bar', barMaxWidth: 48, data: groups.map(({ value }) => value) },
})
