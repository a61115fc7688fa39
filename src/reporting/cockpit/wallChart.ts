/*
 * Turns the days of a sales report into the options of a chart with bars for tickets sold and
 * lines for net revenue and checked tickets. Series without a `yAxisIndex` use the left axis,
 * which counts tickets; revenue is converted from cents and uses the right one, so 345650 appears
 * as 3456.5.
 */
import type { ChartOption } from '@/core/ui/charts'
import { monthDay, type SalesDay } from './salesFigures'

/** `fontSize` in pixels, as the wall's size asks for. */
export function wallTrend(days: SalesDay[], fontSize: number): ChartOption {
  const text = { fontSize }
  // The top margin grows with the font to leave room for the legend and axis names: 16 px text
  // gives 56 px. Only the left axis draws split lines, since two sets with different steps would
  // cross the chart.
  return {
    // Every minute the chart is drawn anew; bars that grow each time would flicker.
    animation: false,
    color: ['#0d9488', '#5aa9c9', '#c08a3e'],
    grid: { left: 0, right: 0, top: fontSize * 3.5, bottom: 0 },
    legend: { right: 0, textStyle: text },
    tooltip: { trigger: 'axis', textStyle: text },
    xAxis: { type: 'category', data: days.map(({ date }) => monthDay(date)), axisLabel: text },
    yAxis: [
      { type: 'value', name: '张', minInterval: 1, axisLabel: text, nameTextStyle: text },
      { type: 'value', name: '元', splitLine: { show: false }, axisLabel: text, nameTextStyle: text },
    ],
    series: [
      {
        name: '售票量',
        type: 'bar',
        barWidth: '40%',
        itemStyle: { borderRadius: [4, 4, 0, 0] },
        data: days.map(({ qty }) => qty),
      },
      {
        name: '净收入',
        type: 'line',
        yAxisIndex: 1,
        smooth: true,
        lineStyle: { width: 3 },
        areaStyle: { opacity: 0.15 },
        data: days.map(({ netCent }) => netCent / 100),
      },
      {
        name: '核销量',
        type: 'line',
        lineStyle: { type: 'dashed', width: 3 },
        data: days.map(({ checkQty }) => checkQty),
      },
    ],
  }
}
