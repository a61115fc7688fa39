/* The chart library with the parts that the screens use. ChartBox fetches this file after the figures are shown. */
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

/** Tells series apart; the colours of states are not among them. */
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

export function createChart(box: HTMLElement): Chart {
  const fontFamily = getComputedStyle(box).fontFamily
  return init(box, { color: SERIES_COLOURS, textStyle: { fontFamily } }, { renderer: 'canvas' })
}
