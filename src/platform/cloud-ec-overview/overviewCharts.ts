/*
 * Maps the daily trend and the plan shares sent by the service to chart options. Amounts are
 * rounded to cents and values that are missing become 0, so that gaps in the data don't reach the
 * charts.
 */
import type { EcPlanShare, EcTrendDay } from '@/core/records/ec/platform'
import type { ChartOption } from '@/core/ui/charts'

/** Some services send amounts as text, with more than two decimals. */
const inYuan = ({ salesAmount, amount }: EcTrendDay): number =>
  Math.round((Number(salesAmount ?? amount) || 0) * 100) / 100

/**
 * Sales and order counts differ widely in scale, so the line uses the second axis through
 * `yAxisIndex: 1`. The legend finds its series by name, so both places must use the same text. A
 * date such as 2027-03-05 is shortened to 03-05.
 */
export const trendChart = (days: EcTrendDay[]): ChartOption => ({
  legend: { right: 0, data: ['交易额', '订单数'] },
  tooltip: { trigger: 'axis' },
  xAxis: { type: 'category', data: days.map(({ date }) => date.slice(5)) },
  yAxis: [
    { type: 'value', name: '元' },
    { type: 'value', name: '单', minInterval: 1, splitLine: { show: false } },
  ],
  series: [
    {
      name: '交易额',
      type: 'bar',
      barMaxWidth: 18,
      itemStyle: { borderRadius: [3, 3, 0, 0] },
      data: days.map(inYuan),
    },
    {
      name: '订单数',
      type: 'line',
      yAxisIndex: 1,
      smooth: true,
      smoothMonotone: 'x',
      data: days.map(({ orderCount }) => orderCount ?? 0),
    },
  ],
})

/**
 * An empty plan name falls through to `name` as well, and then to 未命名.
 */
export const planChart = (plans: EcPlanShare[]): ChartOption => ({
  legend: { type: 'scroll', orient: 'vertical', right: 0, top: 'middle' },
  tooltip: { trigger: 'item', formatter: '{b}\n{c} 家（{d}%）' },
  series: {
    type: 'pie',
    radius: ['46%', '72%'],
    center: ['36%', '50%'],
    label: { show: false },
    data: plans.map(({ planName, name, count }) => ({
      name: planName || name || '未命名',
      value: count ?? 0,
    })),
  },
})
