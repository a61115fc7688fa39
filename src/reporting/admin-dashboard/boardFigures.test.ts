/*
 * Compares the bar colours of an hourly chart with reference colours, for counts that include zero
 * and a missing value.
 */
import { expect, it } from 'vitest'
import { flowChart, flowColour } from './boardCharts'

/**
 * Taken from shares of 1, 0.5 and 0, so that the cases below don't repeat any colour codes.
 */
const [BUSY, MIDDLING, QUIET] = [flowColour(1, 1), flowColour(1, 2), flowColour(0, 1)]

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
])('hours with %j visitors stand out by their share of the busiest', (counts, colours) => {
  const { series } = flowChart(counts.map((count, hour) => ({ hourLabel: `${hour}`, count })))
  const bars = (series as { data: Array<{ itemStyle: { color: string } }> }).data
  expect(bars.map(({ itemStyle }) => itemStyle.color)).toEqual(colours)
})
