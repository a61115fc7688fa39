/*
 * Tests the page for guide routes and the editor for their stops. A route's row opens a drawer
 * with its details, and the drawer opens the editor; the helpers follow this path and return
 * queries limited to one of these dialogs. The tests then save under difficult conditions, such as
 * a lost reply, a colleague's change, no connection or a deleted point, and check what the page,
 * the service or visitors show afterwards.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { guidePoints } from '#demo/ec/guide/pointBook'
import { ecGuideApi } from '@/core/api/ec/guide'

const PATH = '/ec/admin/guide/route'

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * The selector keeps to the table, because the drawer can show the same route name.
 */
const rowOf = async (name: string) =>
  within((await screen.findByText(name, { selector: '.el-table *' })).closest('tr')!)
/**
 * Drawer and editor can be open together and share texts, so they are told apart by their
 * accessible names.
 */
const drawer = async () => within(await screen.findByRole('dialog', { name: '路线详情' }))
const editor = async () => within(await screen.findByRole('dialog', { name: '编辑路线节点' }))

/**
 * Needs the list page with the drawer closed, and leaves both drawer and editor open.
 */
async function openStops(user: User, route: string) {
  await user.click((await rowOf(route)).getByText('详情'))
  await user.click(await (await drawer()).findByText('编辑节点'))
  return editor()
}

/**
 * Expects an open editor. The options are searched on the whole screen, since the dropdown isn't
 * looked for inside the dialog.
 */
async function addStop(user: User, name: string) {
  const stops = await editor()
  await user.click(stops.getByLabelText('点位', { selector: 'input' }))
  await user.click(await screen.findByText(name, { selector: '.el-select-dropdown__item span' }))
  await user.click(stops.getByText('添加节点'))
}

describe('guide routes', () => {
  it('are shown to visitors with the saved stops', async () => {
    const { user, router } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增路线'))
    await user.type(await screen.findByLabelText('路线名称'), '灯塔日落线')
    await user.click(screen.getByText('保存'))
    const row = await rowOf('灯塔日落线')
    // Distance and duration were left empty and are shown as a dash, not as 0.
    row.getByText('— km')
    row.getByText('— 分钟')

    const stops = await openStops(user, '灯塔日落线')
    stops.getByText('暂无节点，请从上方选择点位添加')
    // Without a chosen point the button gives a message instead of adding an empty stop.
    await user.click(stops.getByText('添加节点'))
    await screen.findByText('请先选择点位')
    // The same point may occur twice in a route, so stops can't be identified by their point.
    for (const name of ['栈道入口', '老灯塔', '栈道入口']) await addStop(user, name)
    const stay = stops.getByLabelText('第 2 站停留时长')
    await user.clear(stay)
    await user.type(stay, '45')
    // An emptied stay is allowed; visitors then see this stop without a recommended time.
    await user.clear(stops.getByLabelText('第 3 站停留时长'))
    await user.click(stops.getByText('保存节点'))
    const saved = await drawer()
    await saved.findByText('路线节点（3）')
    saved.getByText('— 分钟')

    await router.push('/ec/h5/guide')
    await user.click(await screen.findByRole('tab', { name: '推荐路线' }))
    await user.click(screen.getByRole('button', { name: /^灯塔日落线.*3 站/ }))
    const route = within(await screen.findByRole('dialog', { name: '灯塔日落线' }))
    // Checks the order of the stops too, with the repeated point in first and last place.
    expect(route.getAllByRole('listitem').map((stop) => stop.textContent)).toEqual([
      '栈道入口',
      '老灯塔建议停留 45 分钟',
      '栈道入口',
    ])
  })

  it('are created once when the response is lost', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增路线'))
    await user.type(await screen.findByLabelText('路线名称'), '灯塔日落线')
    // The route is created, but its reply is lost. The next line lets longer addresses pass, so
    // the page can go on to find the route.
    network.intercept('/api/v1/ec/guide/route', loseReply)
    network.intercept('/api/v1/ec/guide/route/', (pass) => pass())
    await user.click(screen.getByText('保存'))
    await screen.findByText('路线已创建')
    await rowOf('灯塔日落线')
  })
})

describe('the stops of a route', () => {
  it('are scrolled into view when they are added', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await openStops(user, '亲子观鸟线')
    // Set up after the editor has opened, so earlier scrolling isn't recorded. The method belongs
    // to a shared prototype and is restored even if the test fails.
    const scroll = vi.spyOn(Element.prototype, 'scrollIntoView')
    onTestFinished(() => scroll.mockRestore())
    await addStop(user, '老灯塔')
    // `contexts` holds the element of each call, so the last one must be the row of the new stop.
    await waitFor(() =>
      expect((scroll.mock.contexts.at(-1) as Element | undefined)?.textContent).toContain('老灯塔'),
    )
  })

  it('are not overwritten when a colleague has changed them meanwhile', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    const stops = await openStops(user, '亲子观鸟线')
    await user.click(stops.getAllByText('移除')[0]!)
    // Plays the colleague: the stops are replaced through the API while the editor still holds the
    // old ones with one removed.
    const route = (await ecGuideApi.routes()).find(({ name }) => name === '亲子观鸟线')!
    const other = [{ poiId: route.nodes![0]!.poiId, durationMin: 5 }]
    await ecGuideApi.replaceNodes(route.id, { nodes: other })

    await user.click(stops.getByText('保存节点'))
    await screen.findByText(/^这条资料刚被别人修改/)
    // The save was refused, so the service keeps the colleague's stops.
    expect((await ecGuideApi.routeDetail(route.id)).nodes).toMatchObject(other)
    // The editor now shows the colleague's single stop in place of the two left in the manager's
    // draft.
    await waitFor(() => expect(stops.getAllByText('移除')).toHaveLength(1))
  })

  it('are shown as saved even when the response is lost', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    const stops = await openStops(user, '亲子观鸟线')
    await user.click(stops.getAllByText('移除')[0]!)
    let isLost = false
    network.intercept('/api/v1/ec/guide/route/', async (pass) => {
      // The last recorded call is the current request and starts with its method. Just the first
      // PUT loses its reply; reads and later requests pass, so the page can check what was saved.
      if (isLost || !network.calls.at(-1)!.startsWith('PUT')) return pass()
      isLost = true
      return loseReply(pass)
    })
    await user.click(stops.getByText('保存节点'))
    // The route starts with three stops, and one was removed.
    await (await drawer()).findByText('路线节点（2）')
    await (await rowOf('亲子观鸟线')).findByText('2')
    // Without this check the test would also pass if no reply had been lost.
    expect(isLost).toBe(true)
  })

  it('keep their unsaved changes when the service can’t be reached', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    const stops = await openStops(user, '亲子观鸟线')
    await addStop(user, '老灯塔')
    // Cut off only now, because the editor had to load the route and its points first.
    network.disconnect('/api/v1/ec/guide/')
    await user.click(stops.getByText('保存节点'))
    // The drawer fails to load and offers to try again, while the editor below must still hold the
    // added stop.
    await (await drawer()).findByText('重新加载')
    ;(await editor()).getByText('老灯塔', { selector: 'td *' })
  })

  it('are not discarded by Escape without a question', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    const stops = await openStops(user, '亲子观鸟线')
    await user.click(stops.getAllByText('移除')[0]!)
    await user.keyboard('{Escape}')
    // Escape brings up a question, and this answer returns to the editor.
    await user.click(await screen.findByText('继续填写'))
    // Two of three stops remain, so the removal made before Escape is still in the draft.
    expect(stops.getAllByText('移除')).toHaveLength(2)
  })

  it('stay when their point is deleted, and must then be removed before saving', async () => {
    const { user } = await openClient(PATH, {
      as: 'manager',
      // Deletes the point before the page opens, while the route still refers to it.
      prepare: ({ service }) => {
        const book = guidePoints(service.world.tenant(1))
        book.remove(book.where(({ name }) => name === '盐田观鸟台')[0]!.id)
      },
    })
    const stops = await openStops(user, '亲子观鸟线')
    // With the point gone its name is unknown, so the row shows "#" and a number instead.
    const deletedPoint = within((await stops.findByText(/^#\d+$/)).closest('tr')!)
    await user.click(stops.getByText('保存节点'))
    await screen.findByText('有节点的点位已被删除，请移除该节点后再保存')
    await user.click(deletedPoint.getByText('移除'))
    await user.click(stops.getByText('保存节点'))
    // Once the orphaned stop is removed, the other two are saved.
    await (await drawer()).findByText('路线节点（2）')
  })
})
