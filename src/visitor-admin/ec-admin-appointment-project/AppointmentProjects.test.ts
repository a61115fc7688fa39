/*
 * Clicks through the page of bookable projects, and the drawer with the time slots of one project,
 * at a fixed time. The tests find a project's row by its name, act on it or open its drawer, and
 * then check the page, the records of tenant 1 or both. Some let a reply get lost or cut the
 * connection, to see that nothing is done twice and that shown data stays.
 */
import { expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { projects, timeslots } from '#demo/ec/appointments/appointmentBook'

/**
 * The dates in the tests depend on this moment: the demo slots begin on this day, and the booked
 * one is on the next.
 */
const NOW = '2027-03-09 09:30'
const PATH = '/ec/admin/appointment/project'
const open = () => openClient(PATH, { as: 'manager', now: NOW })

/**
 * Looks only at bold texts, so the same name in a title or message doesn't match. Each call
 * searches again and thus also finds a row that was rendered anew.
 */
const rowOf = async (name: string) =>
  within((await screen.findByText(name, { selector: 'b' })).closest('tr')!)
/**
 * Limits later searches to the drawer, since the table behind it has buttons with the same texts,
 * such as 删除.
 */
const drawer = async (name: string) =>
  within((await screen.findByText(`时段管理 · ${name}`)).closest<HTMLElement>('.el-drawer')!)

it('the projects page creates a project once when the response is lost, and generates its time slots for a day', async () => {
  const { user, network, service } = await open()
  await user.click(await screen.findByText('新增项目'))
  await user.click(await screen.findByText('保存'))
  await screen.findByText('请输入项目名称')
  await user.type(screen.getByLabelText('项目名称'), '礁石攀岩')
  // Requests other than POST pass unchanged. The interception ends itself at the first POST, so
  // only that reply is lost and whatever the page sends next gets its answer.
  const undo = network.intercept('/api/v1/ec/appointment/project', (pass) => {
    if (!network.calls.at(-1)!.startsWith('POST')) return pass()
    undo()
    return loseReply(pass)
  })
  await user.click(screen.getByText('保存'))
  await screen.findByText('项目已创建')
  const scope = service.world.tenant(1)
  // The array below must match in length too, so a project created twice would fail here.
  const newProjects = projects(scope).where(({ name }) => name === '礁石攀岩')
  expect(newProjects).toMatchObject([
    { capacity: null, dailyLimit: null, priceYuan: null, remindBefore: [30] },
  ])

  await user.click((await rowOf('礁石攀岩')).getByText('时段'))
  const panel = await drawer('礁石攀岩')
  await panel.findByText('暂无时段，点击上方按钮批量生成')
  await user.click(panel.getByText('批量生成时段'))
  await user.type(await screen.findByLabelText('日期'), '2027-03-10{Enter}')
  await user.tab() // Leaves the start time empty.
  await user.tab()
  await user.click(screen.getByText('生成'))
  await screen.findByText('请选择开始时间')
  await user.type(screen.getByLabelText('开始时间'), '09:00')
  // From 09:00 to 11:30 there is room for two slots of an hour, at 09:00 and 10:00. The remaining
  // half hour gives none: after one deletion exactly one slot is left.
  await user.type(screen.getByLabelText('结束时间'), '11:30')
  await user.click(screen.getByText('生成'))
  await screen.findByText('时段已生成')
  await panel.findByText('09:00 - 10:00')
  await panel.findByText('10:00 - 11:00')

  await user.click(panel.getAllByText('删除')[0]!)
  await screen.findByText('已删除时段')
  await waitFor(() => expect(panel.queryByText('09:00 - 10:00')).toBeNull())
  expect(timeslots(scope).where(({ projectId }) => projectId === newProjects[0]!.id)).toHaveLength(1)
})

it('the projects page scrolls the slot list to today, and to new slots after generating them', async () => {
  const { user } = await openClient(PATH, {
    as: 'manager',
    now: NOW,
    prepare({ service }) {
      // This has to come before the clock moves. The demo slots then start on 9 March, and on 21
      // March those of the 9th to the 20th are past.
      timeslots(service.world.tenant(1))
      vi.setSystemTime(new Date('2027-03-21T09:30')) // The first twelve days of slots are in the past.
    },
  })
  await user.click((await rowOf('玻璃栈道体验')).getByText('时段'))
  const panel = await drawer('玻璃栈道体验')
  await panel.findAllByText('2027-03-21')
  // The slots of the 9th still exist, so their absence from the page shows that the list has moved
  // on to today.
  expect(panel.queryByText('2027-03-09')).toBeNull()

  await user.click(panel.getByText('批量生成时段'))
  await user.type(await screen.findByLabelText('日期'), '2027-04-05{Enter}')
  await user.type(screen.getByLabelText('开始时间'), '18:00')
  await user.type(screen.getByLabelText('结束时间'), '19:00')
  const quotaField = screen.getByLabelText<HTMLInputElement>('每段可约数')
  expect(quotaField.value).toBe('12') // The capacity of the project.
  // Slots can be generated without a quota too.
  await user.clear(quotaField)
  await user.click(screen.getByText('生成'))
  await panel.findByText('18:00 - 19:00')
})

it('the projects page marks a project as hot once when the response is lost', async () => {
  const { user, network, service } = await open()
  const undo = network.intercept('/api/v1/ec/appointment/project/3/refresh-hot', (pass) => {
    undo()
    return loseReply(pass)
  })
  await user.click((await rowOf('贝壳拓印工坊')).getByText('设热门'))
  await screen.findByText('已设为热门')
  // Checks the stored project first; the button in the row changes only once the page has caught
  // up.
  expect(projects(service.world.tenant(1)).get(3).hot).toBe(true)
  await waitFor(async () => (await rowOf('贝壳拓印工坊')).getByText('取消热门'))
})

it('the projects page keeps the shown slots when reloading fails, and says why a booked slot can’t be deleted', async () => {
  const { user, network } = await open()
  await user.click((await rowOf('海湾皮划艇')).getByText('时段'))
  const panel = await drawer('海湾皮划艇')
  await panel.findAllByText('2027-03-09')
  const undo = network.disconnect('/api/v1/ec/appointment/timeslot/list')
  await user.click(panel.getByText('刷新'))
  await screen.findByText(/无法连接到服务/)
  // Throws if the slots are gone, so this line is the check that the failed reload kept them.
  panel.getAllByText('2027-03-09')
  undo()

  const tomorrow = panel.getAllByText('2027-03-10')[0]!.closest('tr')! // The demo data has a booking for it.
  await user.click(within(tomorrow).getByText('删除'))
  await screen.findByText('该时段还有待核销的预约，请先核销或取消')
})

it('the projects page deletes a project after confirmation', async () => {
  const { user } = await open()
  await user.click((await rowOf('灯塔夜观星空')).getByText('删除'))
  await screen.findByText('确定删除项目「灯塔夜观星空」吗？')
  // The button in the row has the same text, so the selector picks the one in the confirmation
  // box.
  await user.click(screen.getByText('删除', { selector: '.el-message-box__btns *' }))
  await screen.findByText('已删除')
  await waitFor(() => expect(screen.queryByText('灯塔夜观星空')).toBeNull())
})
