/*
 * Runs the trip model page as a manager against the test network and checks what it shows after
 * collecting samples, training, searching and reloading. Several tests cut a connection or drop a
 * reply, to tell an action that took effect unseen from one that never arrived. Training needs
 * samples collected beforehand, and a successful run raises the version from v3 to v4.
 */
import { expect, it } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'

const PATH = '/ec/admin/trip'
/**
 * Limits queries to the section around a title, since the same text can also stand in other
 * panels.
 */
const panelOf = async (title: string) => within((await screen.findByText(title)).closest('section')!)
/**
 * Counts the paths in the chart, which the tests expect to match the days in the chosen range.
 */
const dots = () => document.querySelectorAll('.series-chart path').length

it('trains on new samples, says when there are none, and keeps the chosen date range', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await waitFor(() => expect(dots()).toBe(15))
  await user.click(screen.getByText('近 7 天'))
  await waitFor(() => expect(dots()).toBe(7))

  await user.click(screen.getByText('采集样本'))
  await screen.findByText('样本已采集')
  await user.click(screen.getByText('立即训练'))
  await screen.findByText('训练完成，模型已迭代到 v4')
  const growth = await panelOf('模型成长曲线（MAE 越低越准）')
  await growth.findByText('v4')
  growth.getByText('手动')
  await screen.findByText('版本 v4')

  // The first training used up the collected samples, so a second one straight after it finds
  // nothing new.
  await user.click(screen.getByText('立即训练'))
  await screen.findByText('没有新的样本，本次训练未生效')
  // Still 7 and not the initial 15: the reloads after collecting and training must not reset the
  // range.
  await waitFor(() => expect(dots()).toBe(7))
})

it('shows the new samples and model version even when the responses are lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await screen.findByText('版本 v3')
  // The service still handles both requests and only the replies are lost, so the page has to find
  // out the outcome by itself.
  network.intercept('/api/v1/ec/trip/admin/collect', loseReply)
  network.intercept('/api/v1/ec/trip/admin/train', loseReply)
  const waiting = () => screen.getByText(/待训练/).textContent
  // The text is remembered and compared, so the test does not depend on how many samples are
  // waiting at the start.
  const before = waiting()
  await user.click(screen.getByText('采集样本'))
  await waitFor(() => expect(waiting()).not.toBe(before))
  await user.click(screen.getByText('立即训练'))
  await screen.findByText('训练完成，模型已迭代到 v4')
  await screen.findByText('版本 v4')
})

it('does not take the last training for one that never reached the service', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await screen.findByText('版本 v3')
  network.disconnect('/api/v1/ec/trip/admin/train')
  await user.click(screen.getByText('立即训练'))
  await screen.findByText(/目前没有查到刚才的操作/)
  // v3 comes from an earlier training. Taking that one for the result of this click would show a
  // success that did not happen.
  expect(screen.queryByText(/^训练完成/)).toBeNull()
})

it('shows the new version after "查询结果" when the result of the training could not be read', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await screen.findByText('版本 v3')
  await user.click(screen.getByText('采集样本'))
  await screen.findByText('样本已采集')
  // The growth data is cut off along with the training's reply, so the page cannot look up the new
  // version until reconnect is called.
  const reconnect = loseReplyAndRecord(network, '/api/v1/ec/trip/admin/train', '/api/v1/ec/trip/admin/growth')
  await user.click(screen.getByText('立即训练'))
  await user.click(await screen.findByText('知道了'))
  // The connection must be back before the click on "查询结果", as that lookup is what brings the new
  // version.
  reconnect()
  await user.click(await screen.findByText('查询结果'))
  await screen.findByText('训练完成，模型已迭代到 v4')
})

it('shows unknown codes as they are, and missing values as "—" or 0', async () => {
  const overview = {
    weights: [{ key: 'a', name: '天气', source: '预报', weight: 0.2345 }],
    transportDist: [
      { code: 'BALLOON', cnt: 2 },
      { code: 'WALK', cnt: 1 },
    ],
  }
  // BALLOON is a code without a label and stays as it is, while WALK becomes 徒步. With counts of 2
  // and 1 the shares are 67% and 33%.
  const plan = { planId: 1, planNo: 'XC1', planTitle: '热气球', dayCount: 4, transport: 'BALLOON' }
  await openClient(PATH, {
    as: 'manager',
    prepare: ({ network }) => {
      network.intercept('/api/v1/ec/trip/admin/overview', async () =>
        Response.json({ code: 0, data: overview }),
      )
      network.intercept('/api/v1/ec/trip/admin/list', async () => Response.json({ code: 0, data: [plan] }))
    },
  })
  await screen.findByText('23.5%')
  screen.getByText('版本 v-')
  screen.getByText('近 15 天暂无行程规划记录')
  const transports = await panelOf('交通工具偏好')
  for (const text of ['BALLOON', '徒步', '67%', '33%']) transports.getByText(text)
  const row = (await screen.findByText('XC1')).closest('tr')!
  const cells = [...row.cells].map((cell) => cell.textContent!.trim())
  // The first four cells are skipped. The rest show the day count, the raw transport code and the
  // fallbacks for fields that the plan leaves out.
  expect(cells.slice(4)).toEqual(['4', 'BALLOON', '', '0', '—', '4', '0'])
})

it('offers "重新加载" after a failed load instead of showing an empty list', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await waitFor(() => expect(dots()).toBe(15))
  const restore = network.disconnect('/api/v1/ec/trip/admin/')
  await user.click(screen.getByText('刷新'))
  await screen.findByText('没有更新成功，以下仍是之前的数据')
  // The old chart stays visible next to the message, so a failed refresh does not wipe data that
  // was already loaded.
  expect(dots()).toBe(15)
  const plans = await panelOf('行程单明细')
  const reloadButton = await plans.findByText('重新加载')
  expect(plans.queryByText('暂无行程单')).toBeNull()

  restore()
  await user.click(reloadButton)
  const search = screen.getByPlaceholderText('搜行程单号 / 标题 / 目的地')
  await user.type(search, '舟山{Enter}')
  // The rows of the previous list have to go first; otherwise the next line could be satisfied by
  // a 舟山 from before the search.
  await waitFor(() => expect(plans.queryByText('宁波')).toBeNull())
  plans.getAllByText('舟山')
})
