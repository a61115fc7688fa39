/*
 * Checks which colour the bars of the visitor chart get, including both limits, zero visitors and
 * a missing count.
 */
import { expect, it } from 'vitest'
import { visitorChart, visitorColour } from './boardCharts'

/**
 * Reference colours for shares of 1, 0.5 and 0. The cases 7 of 10 and 7 of 20 lie exactly on the
 * limits.
 */
const [BUSY, MIDDLING, QUIET] = [visitorColour(1, 1), visitorColour(1, 2), visitorColour(0, 1)]

it.each([
  [
    [10, 7, 3],
    [BUSY, BUSY, QUIET],
  ],
  [
    [20, 13, 7],
    [BUSY, MIDDLING, MIDDLING],
  ],
  [
    [0, 0],
    [QUIET, QUIET],
  ],
  [
    [10, undefined],
    [BUSY, QUIET],
  ],
])('colours the hours with %j visitors by their share of the busiest hour', (counts, colours) => {
  const { series } = visitorChart(counts.map((count, hour) => ({ hourLabel: `${hour}`, count })))
  const bars = (series as { data: Array<{ itemStyle: { color: string } }> }).data
  expect(bars.map(({ itemStyle }) => itemStyle.color)).toEqual(colours)
})
