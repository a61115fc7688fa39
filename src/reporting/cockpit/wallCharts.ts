import { yuanOf } from '@/core/lib/money'
import type { CockpitModule, ModuleDay } from '@/core/records/reports'
import type { ChartOption } from '@/core/ui/charts'
import { monthDay } from './wallFigures'

/** `fontSize` is in pixels and already scaled. */
export function trendChart(days: ModuleDay[], fontSize: number): ChartOption {
  const text = { fontSize }
  return {
    // No animation, because the chart is redrawn every minute.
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
        data: days.map(({ netCent }) => yuanOf(netCent)),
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

/** Net revenue of the enabled modules. */
export function revenueChart(modules: CockpitModule[], fontSize: number): ChartOption {
  const text = { fontSize }
  return {
    animation: false,
    tooltip: { trigger: 'item', textStyle: text },
    series: {
      type: 'pie',
      radius: ['46%', '72%'],
      // Puts the label of a single module beside the ring instead of below it.
      startAngle: 180,
      stillShowZeroSum: false,
      // Hides the labels of very small parts, because they would overlap.
      minShowLabelAngle: 15,
      label: { formatter: '{b}\n{d}%', ...text, lineHeight: fontSize * 1.3, overflow: 'break' },
      labelLine: { length: fontSize / 2, length2: fontSize / 4 },
      data: modules
        .filter(({ enabled }) => enabled)
        .map(({ name, summary }) => ({
          name,
          // The chart can't show negative revenue, after more refunds than sales. The tooltip shows it.
          value: Math.max(0, (summary?.netCent ?? 0) / 100),
          tooltip: { formatter: `{b}\n¥${yuanOf(summary?.netCent)}（{d}%）` },
        })),
    },
  }
}
