/* The chart library, with only the parts that the screens use. `ChartBox` loads this file when it has data. */
import {
  BarChart,
  LineChart,
  PieChart,
  type BarSeriesOption,
  type LineSeriesOption,
  type PieSeriesOption,
} from 'echarts/charts'
import {
  GridComponent,
  LegendComponent,
  TooltipComponent,
  type GridComponentOption,
  type LegendComponentOption,
  type TooltipComponentOption,
} from 'echarts/components'
import { init, use, type ComposeOption, type EChartsType } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'

use([BarChart, LineChart, PieChart, GridComponent, LegendComponent, TooltipComponent, CanvasRenderer])

export type ChartOption = ComposeOption<
  | BarSeriesOption
  | LineSeriesOption
  | PieSeriesOption
  | GridComponentOption
  | LegendComponentOption
  | TooltipComponentOption
>

export type Chart = EChartsType

/** Green, amber and red are missing, because they stand for states. */
const SERIES_COLOURS = [
  '#0d9488',
  '#3b6fb6',
  '#c08a3e',
  '#8a5a9e',
  '#6b7c88',
  '#7a9a3a',
  '#b8627d',
  '#5aa9c9',
]

/**
 * The look of all charts, so that a screen only sets the data. The colours are the CSS variables at the chart's
 * element; a dark screen sets other ones there.
 */
function themeFor(element: HTMLElement) {
  const style = getComputedStyle(element)
  const colour = (name: string) => style.getPropertyValue(`--${name}`).trim() || undefined
  const text = { color: colour('ink-soft') }
  const axis = {
    axisLine: { lineStyle: { color: colour('line') } },
    axisTick: { show: false },
    axisLabel: text,
    nameTextStyle: text,
    splitLine: { lineStyle: { color: colour('line-soft') } },
  }
  return {
    color: SERIES_COLOURS,
    textStyle: { fontFamily: style.fontFamily },
    animationDuration: 300,
    animationDurationUpdate: 200,
    grid: { left: 0, right: 0, top: 48, bottom: 0 },
    categoryAxis: axis,
    valueAxis: axis,
    pie: { label: { color: colour('ink') } },
    legend: {
      top: 0,
      padding: 0,
      itemWidth: 14,
      itemHeight: 10,
      itemGap: 16,
      textStyle: text,
      // The arrows of a legend that is too long for the chart.
      pageIconColor: text.color,
      pageIconInactiveColor: colour('line'),
      pageTextStyle: text,
    },
    tooltip: {
      // Names come from data, so they must not be rendered as HTML.
      renderMode: 'richText',
      confine: true,
      backgroundColor: colour('surface'),
      borderColor: colour('line'),
      borderWidth: 1,
      textStyle: { color: colour('ink'), fontSize: 13 },
      axisPointer: { shadowStyle: { color: colour('ink'), opacity: 0.05 } },
    },
  }
}

export const createChart = (element: HTMLElement): Chart =>
  init(element, themeFor(element), { renderer: 'canvas' })
