/*
 * Tests how managers keep self-drive routes and activities, handle signups and moderate what
 * visitors share. Most tests open the page, choose a tab and act on a row found by its title, then
 * check the result through the API or in the stored records. Several change a record behind the
 * page's back, as a visitor or a colleague would, after the row is on the screen. The order
 * matters there: the row must be loaded before the change, or the page would already know about
 * it.
 */
import { describe, expect, it, vi } from 'vitest'
import { callAs, loseReply, openClient, screen, waitFor, within } from '#testing'
import { driveActivities, driveSignups, placesTaken } from '#demo/ec/drive/driveBook'
import { ecDriveApi } from '@/core/api/ec/drive'

const PATH = '/ec/admin/drive'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Only texts inside a table count, so the same title in an open dialog or a message isn't taken
 * for a row.
 */
const rowOf = async (text: string) =>
  within((await screen.findByText(text, { selector: '.el-table *' })).closest('tr')!)
const dialog = async (name: string | RegExp) => within(await screen.findByRole('dialog', { name }))
const chooseTab = async ({ user }: Client, name: string) =>
  user.click(await screen.findByRole('tab', { name }))

describe('a self-drive route', () => {
  it('is created once when the save response is lost, and hidden from visitors when delisted', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    // Asks for the list that visitors get, which leaves out delisted routes.
    const visibleRoutes = async () =>
      (await ecDriveApi.routes()).filter(({ routeName }) => routeName === '灯塔夜行线')
    await user.click(await screen.findByText('新增线路'))
    const form = await dialog('新增线路')
    await user.click(form.getByText('保存'))
    await form.findByText('请填写线路名称')
    await user.type(form.getByLabelText('线路名称'), '灯塔夜行线')
    // Every reply to a save is lost from here on. The single route found afterwards shows that it
    // wasn't created a second time.
    network.intercept('/api/v1/ec/drive/admin/route/save', loseReply)
    await user.click(form.getByText('保存'))
    await screen.findByText('已保存')
    expect(await visibleRoutes()).toHaveLength(1)

    // 下架 is also the text of a status, so the selector asks for the button.
    await user.click((await rowOf('灯塔夜行线')).getByText('下架', { selector: 'button *' }))
    await screen.findByText('已下架')
    expect(await visibleRoutes()).toEqual([])
  })
})

describe('a self-drive activity', () => {
  it('keeps its route when a search excludes it from the choices, and can be cancelled', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user } = client
    // Leaves a single route in the list, and it isn't the one of the activity edited below.
    await user.type(await screen.findByPlaceholderText('搜线路名称 / 编码 / 起点'), '渔村{Enter}')
    await screen.findByText('共 1 条')
    await chooseTab(client, '自驾活动')
    await user.click((await rowOf('环岛东线追日出')).getByText('编辑'))
    const form = await dialog('编辑活动')
    // The form must still show the name of the route, although the search has excluded it.
    form.getByText('环岛东线 · 追日出')
    await user.click(form.getByText('保存'))
    await screen.findByText('已保存')
    const saved = (await ecDriveApi.adminActivities()).find((one) => one.activityTitle === '环岛东线追日出')
    expect(saved?.route?.routeName).toBe('环岛东线 · 追日出')

    await user.click((await rowOf('环岛东线追日出')).getByText('取消'))
    await screen.findByText('活动已取消')
    // Cancelling keeps the activity and gives it status 4.
    expect(await ecDriveApi.activityDetail(saved!.id)).toMatchObject({ status: 4 })
  })

  it('is saved with the current values of the fields that the form doesn’t show', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const save = vi.spyOn(ecDriveApi, 'saveActivity')
    await chooseTab(client, '自驾活动')
    const row = await rowOf('环岛东线追日出')
    const [activity] = driveActivities(client.service.world.tenant(1)).where(
      ({ activityTitle }) => activityTitle === '环岛东线追日出',
    )
    // Changed in the stored record after the row was loaded, so 4321 can reach the save only if
    // the form reads the activity again.
    activity!.viewCount = 4321
    await client.user.click(row.getByText('编辑'))
    await client.user.click((await dialog('编辑活动')).getByText('保存'))
    await screen.findByText('已保存')
    expect(save).toHaveBeenCalledWith(expect.objectContaining({ viewCount: 4321 }))
  })

  // Each change breaks one rule: the end lies before the start, the deadline for signups after it,
  // or the quota is below the places already taken.
  it.each([
    [{ endTime: '2020-01-01 08:00:00' }, '结束时间不能早于开始时间'],
    [{ signupDeadline: '2999-01-01 08:00:00' }, '报名截止不能晚于开始时间'],
    [{ quota: 1 }, /^已有 \d+ 人报名，名额不能少于/],
  ])('is not saved with %j', async (change, refusal) => {
    await callAs('manager')
    // More than one place must be taken, or a quota of 1 wouldn't be too low.
    const activity = (await ecDriveApi.adminActivities()).find(({ joined }) => joined > 1)!
    await expect(ecDriveApi.saveActivity({ ...activity, ...change })).rejects.toThrow(refusal)
    // A quota equal to the places taken is still allowed. This also shows that the refusal came
    // from the change and not from the rest of the activity.
    await ecDriveApi.saveActivity({ ...activity, quota: activity.joined })
  })
})

describe('the signups of an activity', () => {
  const TITLE = '渔村慢行 · 亲子赶海'

  // Gives the stored activity itself, so a test can change its quota without going through the
  // page.
  function recordsOf({ world }: Client['service']) {
    const scope = world.tenant(1)
    const activity = driveActivities(scope).where(({ activityTitle }) => activityTitle === TITLE)[0]!
    return { scope, activity }
  }

  async function openSignups(client: Client) {
    await chooseTab(client, '自驾活动')
    await client.user.click((await rowOf(TITLE)).getByText('名单'))
    return dialog(`报名名单 · ${TITLE}`)
  }

  it('free their places when cancelled, and need free places to be confirmed again', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, service } = client
    const signups = await openSignups(client)
    const waiting = within((await signups.findByText('待确认')).closest('tr')!)
    await user.click(waiting.getByText('取消'))
    await screen.findByText('已取消该报名')
    await (await rowOf(TITLE)).findByText('7/12')

    const { scope, activity } = recordsOf(service)
    // Leaves exactly one place: with 7 taken, the quota becomes 8. The cancelled signup needs more
    // than that, so it can't be confirmed again.
    activity.quota = placesTaken(scope, activity.id) + 1
    const cancelled = within((await signups.findByText('已取消')).closest('tr')!)
    await user.click(cancelled.getByText('确认'))
    await screen.findByText('名额不足，仅剩 1 位')
    signups.getByText('已取消')
  })

  it('can all be confirmed, even when there are more than a hundred', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { scope, activity } = recordsOf(client.service)
    const book = driveSignups(scope)
    // Serves as a pattern for the added signups; with `id: undefined` each copy gets an id of its
    // own.
    const [one] = book.where(({ activityId }) => activityId === activity.id)
    // Leaves enough room, so that a full activity can't be the reason for a refusal.
    activity.quota = 500
    for (let index = 0; index < 100; index++)
      book.add({ ...one!, id: undefined, status: 0, signupTime: '2999' })
    // With the hundred above, more than a hundred signups now wait. The early time sets this one
    // apart from the others, which all have a later one.
    const last = book.add({ ...one!, id: undefined, status: 0, signupTime: '1999', contactName: '末位' })
    const signups = await openSignups(client)
    const row = within((await signups.findByText('末位')).closest('tr')!)
    await client.user.click(row.getByText('确认'))
    await screen.findByText('已确认', { selector: '.el-message *' })
    expect(book.get(last.id).status).toBe(1)
  })

  it('can’t be confirmed after the visitor has cancelled', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const signups = await openSignups(client)
    const waiting = within((await signups.findByText('待确认')).closest('tr')!)
    const { scope, activity } = recordsOf(client.service)
    const signup = driveSignups(scope).where(
      ({ status, activityId }) => status === 0 && activityId === activity.id,
    )[0]!
    // Stands for the visitor cancelling while the manager still sees 待确认. The page reads the
    // signup again, finds 2 where its row has 0, and sends nothing.
    signup.status = 2
    await client.user.click(waiting.getByText('确认'))
    await screen.findByText(/现为「已取消」/)
    expect(signup.status).toBe(2)
  })
})

describe('a visitor’s share', () => {
  const TITLE = '渔村的清晨'
  // Looks at the list for visitors, not at the one for moderators.
  const isShown = async () => (await ecDriveApi.shares()).some(({ title }) => title === TITLE)

  it('is shown to other visitors only while it is approved', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const clickInRow = async (name: string) => client.user.click((await rowOf(TITLE)).getByText(name))
    await chooseTab(client, '美图攻略审核')
    expect(await isShown()).toBe(false)
    await clickInRow('通过')
    // The row shows 已通过 as well once it has reloaded, so the selector asks for the message.
    await screen.findByText('已通过', { selector: '.el-message *' })
    expect(await isShown()).toBe(true)
    // The row must have its new status before the next click. A decision made on the old one would
    // differ from the stored status and end in a notice.
    await waitFor(async () => (await rowOf(TITLE)).getByText('已通过'))
    await clickInRow('驳回')
    await screen.findByText('已驳回', { selector: '.el-message *' })
    expect(await isShown()).toBe(false)
  })

  it('shows the moderator all photos and the full text', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    await chooseTab(client, '美图攻略审核')
    expect((await rowOf(TITLE)).getAllByAltText(/^查看大图/)).toHaveLength(2)
    const guide = '带老人孩子走渔村环线，这样安排不累'
    await client.user.click((await rowOf(guide)).getByText('看全文'))
    // The pattern ends with `$`, so the dialog must show the text to its very end.
    await (await dialog(guide)).findByText(/厕所在每个村口，干净。$/)
  })

  it('can be approved even when the unfiltered list doesn’t include it', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    await chooseTab(client, '美图攻略审核')
    const row = await rowOf(TITLE)
    // Starts after the row is found, so it affects only later requests. Those without a status get
    // an empty list, so the check before the approval must ask for the share by its status.
    client.network.intercept('/api/v1/ec/drive/admin/share/list', (pass) =>
      client.network.calls.at(-1)!.includes('status=')
        ? pass()
        : Promise.resolve(Response.json({ code: 0, data: [] })),
    )
    await client.user.click(row.getByText('通过'))
    await screen.findByText('已通过', { selector: '.el-message *' })
    expect(await isShown()).toBe(true)
  })

  it('keeps the decision of the first moderator until the second one has seen it', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    await chooseTab(client, '美图攻略审核')
    const row = await rowOf(TITLE)
    row.getByText('待审核')
    const share = (await ecDriveApi.adminShares()).find(({ title }) => title === TITLE)!
    // Plays the colleague who approves first, while the row on the page still says 待审核.
    await ecDriveApi.auditShare(share.id, 1)
    await client.user.click(row.getByText('驳回'))
    await screen.findByText(/现为「已通过」/)
    // The share is still visible, so the rejection was never sent.
    expect(await isShown()).toBe(true)
  })
})
