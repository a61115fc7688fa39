/*
 * Checks how analysis rows become columns and bars, and when the trend chart shows its legend and
 * point markers.
 */
import { expect, it } from 'vitest'
import type { ReportRow } from '@/core/records/reports'
import { analysisColumns, distributionOf } from './analysisColumns'
import { trendLines } from './reportCharts'

it('creates columns for all fields, and does not add up IDs and rates', () => {
  // `checkRate` has no value in the first row, but the number in the second is enough to make it a
  // number column.
  const columns = analysisColumns([
    { areaName: '浙江', saleQty: 3, ticketTypeId: 1, checkRate: undefined, mood: '好' },
    { areaName: '江苏', saleQty: 2, ticketTypeId: 1, checkRate: 66.7, mood: '好' },
  ])
  expect(columns.map(({ label, type, unsummed }) => [label, type, unsummed])).toEqual([
    ['客源地', 'dimension', false],
    ['售票量', 'number', false],
    ['票型ID', 'number', true],
    ['核销率(%)', 'number', true],
    ['mood', 'dimension', false],
  ])
})

// `label` and `saleQty` win even when other candidates come first in the row. A null count becomes
// 0, while rows without any number give no bars.
it.each<[ReportRow[], Array<[string, number]>]>([
  [[{ channelName: '窗口', label: '3 月', checkQty: 1, saleQty: 2 }], [['3 月', 2]]],
  [[{ channel: 'window', channelName: '窗口', checkQty: 1 }], [['窗口', 1]]],
  [
    [{ gender: '男', checkQty: 1 }, { checkQty: null }],
    [
      ['男', 1],
      ['', 0],
    ],
  ],
  [[{ gender: '男' }], []],
  [[], []],
])('converts the rows %j into the bars %j', (rows, bars) => {
  expect(distributionOf(rows).map(({ name, value }) => [name, value])).toEqual(bars)
})

// 45 dates is the longest period with markers, and 46 the shortest without. The legend depends
// only on the number of lines.
it.each([
  [1, 45, { legend: false, markers: true }],
  [2, 46, { legend: true, markers: false }],
])('draws %i lines over %i dates with %j', (lines, days, { legend, markers }) => {
  const dates = Array.from({ length: days }, (_, day) => `${day}`)
  const series = Array.from({ length: lines }, (_, line) => ({ name: `${line}`, values: dates.map(Number) }))
  const chart = trendLines({ series, dates, unit: '张' })
  expect(chart.legend).toMatchObject({ show: legend })
  expect(chart.series).toMatchObject(series.map(() => ({ showSymbol: markers })))
})
