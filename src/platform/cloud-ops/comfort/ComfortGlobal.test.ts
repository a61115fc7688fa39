/*
 * Checks the global comfort page against the demo backend: which requests a change of range
 * causes, how entry channels are shown, and what remains after a failed load. Replies are replaced
 * or cut off by path, so the figures and the trend can fail independently.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

const GLOBAL = '/api/v1/cloud/comfort/global'
const TREND = '/api/v1/cloud/comfort/trend'
const open = (prepare?: NonNullable<Parameters<typeof openClient>[1]>['prepare']) =>
  openClient('/cloud/ops?m=comfort', { as: 'admin', prepare })
const panelOf = async (title: string) => within((await screen.findByText(title)).closest('section')!)
/**
 * Counts the drawn paths of the chart. The tests expect one per day, so the number tells which
 * range is displayed.
 */
const dots = () => document.querySelectorAll('.series-chart path').length

it('reloads only the trend when another range is selected, and restores the old range after a failure', async () => {
  const { user, network } = await open()
  const trend = await panelOf('近 30 天服务用户数量趋势')
  await waitFor(() => expect(dots()).toBe(30))
  const chosen = () => trend.getByRole<HTMLInputElement>('radio', { checked: true }).value

  await user.click(trend.getByText('近 7 天'))
  await waitFor(() => expect(dots()).toBe(7))
  // The one call is from opening the page. Selecting a range must not add another.
  expect(network.calls.filter((call) => call.includes(GLOBAL))).toHaveLength(1)

  network.disconnect(TREND)
  await user.click(trend.getByText('近 15 天'))
  // Chart and radio button must agree again: 15 days failed to load, so both go back to 7.
  await waitFor(() => expect([dots(), chosen()]).toEqual([7, '7']))
})

it('shows the share of all entry channels, including unnamed ones', async () => {
  const channels = ['H5', 'WEB', 'UNKNOWN'].map((code) => ({ code, cnt: 1, userCount: 1 }))
  await open(({ network }) => {
    network.intercept(GLOBAL, async () =>
      Response.json({ code: 0, data: { last30Users: 2_300_000, channels } }),
    )
  })
  await screen.findByText('2,300,000')
  screen.getByText('近 30 天暂无舒适度服务记录')
  const entries = await panelOf('服务入口分布')
  for (const name of ['H5 欢迎页', 'WEB', '未标注']) entries.getByText(name)
  // Each of the three channels has 1 of 3 users, which is rounded to 33%.
  expect(entries.getAllByText('33%')).toHaveLength(3)
})

it('shows an error instead of empty tables when loading failed', async () => {
  // Replaced in `prepare`, because the connection has to be cut before the page sends its first
  // request.
  let restore = () => {}
  const { user } = await open(({ network }) => {
    restore = network.disconnect(GLOBAL)
  })
  const again = await screen.findByText('重新加载')
  expect(screen.queryByText('暂无数据')).toBeNull()
  restore()
  await user.click(again)
  await waitFor(() => expect(dots()).toBe(30))
})
