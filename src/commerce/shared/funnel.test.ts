/*
 * Checks the funnel's bar widths, shares and reading of replies, including empty and missing
 * values.
 */
import { expect, it } from 'vitest'
import { barPercent, funnelSteps, shareOfFirst } from './funnel'

const stepsOf = (...values: Array<number | undefined>) => values.map((value) => ({ name: '阶段', value }))

// With a minimum of 8, a value of 40 out of 1000 gets a bar of 8 percent, but its share stays 4.0.
// A missing first value gives shares of 0.0 instead of dividing by zero.
it.each([
  [[200, 50, 0], 0, [100, 25, 0], ['100.0', '25.0', '0.0']],
  [[1000, 40, 0], 8, [100, 8, 8], ['100.0', '4.0', '0.0']],
  [[undefined, 5], 0, [0, 100], ['0.0', '0.0']],
  [[0, 0], 0, [0, 0], ['0.0', '0.0']],
])('calculates bar widths and shares of %j with a minimum width of %i', (values, least, bars, shares) => {
  const steps = stepsOf(...values)
  expect(steps.map((step) => barPercent(steps, step, least))).toEqual(bars)
  expect(steps.map((step) => shareOfFirst(steps, step))).toEqual(shares)
})

// A `value` of 0 counts as present and wins over the `count` of 9.
it.each([
  [[{ stage: '购票', count: 3 }], [{ name: '购票', value: 3 }]],
  [{ list: [{ label: '下单', value: 0, count: 9 }] }, [{ name: '下单', value: 0 }]],
  [{ stages: [{}], list: [] }, [{ name: '阶段', value: undefined }]],
  [null, []],
])('reads the funnel steps of the reply %j', (reply, steps) => expect(funnelSteps(reply)).toEqual(steps))
