/*
 * Checks the trip panel in three steps: recovery from a failed load, a change of range, and the
 * total against the table rows.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const GLOBAL = '/api/v1/cloud/trip/global'
const dots = () => document.querySelectorAll('.series-chart path').length

it('sums up all parks, and reloads only the trend when another range is selected', async () => {
  let restore = () => {}
  const { user, network } = await openClient('/cloud/ops?m=trip', {
    as: 'admin',
    prepare: ({ network }) => {
      restore = network.disconnect(GLOBAL)
    },
  })
  const again = await screen.findByText('重新加载')
  // A failed load must not look like an empty result.
  expect(screen.queryByText('暂无数据')).toBeNull()
  restore()
  await user.click(again)
  await waitFor(() => expect(dots()).toBe(15))

  const calls = () => network.calls.filter((call) => call.includes(GLOBAL)).length
  const before = calls()
  await user.click(screen.getByText('近 3 天'))
  await waitFor(() => expect(dots()).toBe(3))
  // The chart went from 15 points to 3 without another request for the overall figures.
  expect(calls()).toBe(before)

  const rows = [
    ...(await screen.findByText('平台 / 景区')).closest('.el-table')!.querySelectorAll('tbody tr'),
  ]
  // Removes the thousands separator, since `Number('1,234')` is NaN. Only the first comma is
  // replaced, which is enough below one million.
  const total = Number(document.querySelectorAll('.figures .value')[1]!.textContent!.replace(',', ''))
  const plans = rows.map((row) => Number((row as HTMLTableRowElement).cells[2]!.textContent))
  expect(plans.length).toBeGreaterThan(1)
  expect(plans.reduce((sum, count) => sum + count)).toBe(total)
})
