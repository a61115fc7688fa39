/*
 * Tests the stock summary at its limits, the day labels across a month's end, and the limit and
 * result order of parallel tasks.
 */
import { expect, it, vi } from 'vitest'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import { dayStrip, runLimited, stockOf } from './dayStrip'

// Tickets that aren't sellable or have no stock number add 0, so 80 unsellable ones still give
// "售罄". 20 + 30 = 50 is the last "紧张" total, and 51 is "充足".
it.each<[string, Array<[left: number | undefined, sellable: boolean]>]>([
  ['售罄', []],
  [
    '售罄',
    [
      [0, true],
      [80, false],
    ],
  ],
  [
    '紧张 1',
    [
      [1, true],
      [undefined, true],
    ],
  ],
  [
    '紧张 50',
    [
      [20, true],
      [30, true],
    ],
  ],
  ['充足', [[51, true]]],
])('stockOf returns “%s” for %j', (text, types) => {
  const onSale = types.map(([stockLeft, sellable]) => ({ stockLeft, sellable }) as TicketTypeOnSale)
  expect(stockOf(onSale).stockText).toBe(text)
})

it('dayStrip continues into the next month', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-30T23:30') })
  const days = dayStrip()
  vi.useRealTimers()
  expect(days).toHaveLength(30)
  expect(days.slice(0, 4).map(({ label, week }) => `${label} ${week}`)).toEqual([
    '今天 1月30日',
    '明天 1月31日',
    '后天 2月1日',
    '周二 2月2日',
  ])
})

it('runLimited respects the limit, and returns the results in the order of the list', async () => {
  let running = 0
  let maxRunning = 0
  // With two workers, 5 and 1 start together. The worker that finishes 1 takes 4, yet each result
  // keeps its entry's index.
  const results = await runLimited([5, 1, 4, 2, 3], 2, async (ms) => {
    maxRunning = Math.max(maxRunning, ++running)
    await new Promise((resolve) => setTimeout(resolve, ms))
    running -= 1
    return ms * 10
  })
  expect(results).toEqual([50, 10, 40, 20, 30])
  expect(maxRunning).toBe(2)
})
