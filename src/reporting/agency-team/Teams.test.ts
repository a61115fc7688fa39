/*
 * Checks how an agency submits, cancels and views group bookings, and compares the result with the
 * groups stored in the demo service. The shared fillForm opens the dialog and fills in only the
 * required fields, so a test adds its own members or optional fields and then submits. Some tests
 * lose, block or delay replies, to show that one submission gives one group and that late details
 * don't disturb the form.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { teamBookings } from '#demo/teamBookings/teamBook'
import type { DemoService } from '#demo/index'

const savedTeams = ({ world }: DemoService) => teamBookings(world.tenant(1)).all()

async function fillForm({ user }: Awaited<ReturnType<typeof openClient>>) {
  await user.click(await screen.findByText('提交预约'))
  await user.type(await screen.findByPlaceholderText('选择入园日期'), '2027-03-05{Enter}')
  await user.click(screen.getByLabelText('预约票型', { selector: 'input' }))
  await user.click(await screen.findByText('团体票（10 人起）', { selector: '.el-select-dropdown__item *' }))
  await user.type(screen.getByLabelText('领队姓名'), '李安娜')
  await user.type(screen.getByLabelText('领队电话'), '13800003333')
  await user.type(screen.getByLabelText('领队身份证'), '110105199003070025')
}

/**
 * The clock is fixed so that the date in fillForm, three days later, stays in the future.
 */
const open = () => openClient('/agency/team', { as: 'agency01', now: '2027-03-02 09:00' })

it('submits a group, which is then listed and can be cancelled', async () => {
  const client = await open()
  const { user, service } = client
  await fillForm(client)
  await user.type(screen.getByLabelText('车牌号'), '浙B12345')
  await user.click(screen.getByText('提交审核'))
  await screen.findByText('团队预约已提交，等待管理员审核')
  // The leader is not a passenger, so a group without members has an empty list but still counts
  // one person.
  expect(savedTeams(service).at(-1)).toMatchObject({
    leaderName: '李安娜',
    plateNo: '浙B12345',
    passengers: [],
    status: 'PENDING',
  })

  const row = within((await screen.findByText('李安娜', { selector: 'td *' })).closest('tr')!)
  row.getByText('¥68.00')
  await user.click(row.getByText('取消'))
  await screen.findByText('确认取消该预约？已确认的预约将释放库存与授信。')
  await user.click(screen.getByText('确定'))
  await waitFor(() => expect(savedTeams(service).at(-1)!.status).toBe('CANCELLED'))
})

it('asks for missing fields, and sends nothing until they are filled in', async () => {
  const client = await open()
  const { user, network } = client
  await user.click(await screen.findByText('提交预约'))
  await user.click(await screen.findByText('提交审核'))
  await screen.findByText('请填写预约日期、票型与领队三项信息')
  // Closes the form again, because fillForm starts with the button that opens it.
  await user.click(screen.getByText('取消', { selector: '.form-dialog footer *' }))
  await waitFor(() => expect(screen.queryByText('提交审核')).toBeNull())

  await fillForm(client)
  await user.click(screen.getByText('添加成员'))
  await user.type(screen.getByLabelText('姓名'), '王小明')
  await user.click(screen.getByText('提交审核'))
  await screen.findByText('请补全所有成员的姓名与身份证号')
  // Covers both attempts: the one without the required fields, and the one with a member who has a
  // name but no identity number.
  expect(network.calls.filter((call) => call.includes('/submit'))).toEqual([])
})

it('books a group only once when the response is lost', async () => {
  const client = await open()
  const { user, network, service } = client
  const before = savedTeams(service).length
  network.intercept('/api/v1/team/booking/submit', loseReply)
  await fillForm(client)
  await user.click(screen.getByText('提交审核'))
  await screen.findByText('团队预约已提交，等待管理员审核')
  // Blindly repeating the request would store a second group and give before + 2.
  expect(savedTeams(service)).toHaveLength(before + 1)
})

it('does not take an identical group for one whose request was lost', async () => {
  const client = await open()
  const { user, network, service } = client
  await fillForm(client)
  await user.click(screen.getByText('提交审核'))
  await screen.findByText('团队预约已提交，等待管理员审核')
  // Already includes the first group, which has the same date, ticket, leader and size as the next
  // one.
  const before = savedTeams(service).length
  await waitFor(() => expect(screen.queryByText('提交审核')).toBeNull())

  // This request fails. The earlier group looks just like the one it asks for, but must not be
  // reported as its result.
  const restore = network.disconnect('/api/v1/team/booking/submit')
  await fillForm(client)
  await user.click(screen.getByText('提交审核'))
  await user.click(await screen.findByText('知道了'))
  restore()
  // The button is enabled again once the attempt is over, and only then does the count prove
  // anything.
  await waitFor(() => expect(screen.getByText('提交审核').closest('button')!.disabled).toBe(false))
  expect(savedTeams(service)).toHaveLength(before)
  await user.click(screen.getByText('提交审核'))
  await waitFor(() => expect(savedTeams(service)).toHaveLength(before + 1))
})

it('moves the focus to each new line, and asks before Escape discards the form', async () => {
  // Not at a fixed time: with a mocked clock, the form would not get the events of its fields.
  const { user } = await openClient('/agency/team', { as: 'agency01' })
  await user.click(await screen.findByText('提交预约'))
  await user.click(await screen.findByText('添加成员'))
  await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('姓名')))
  // Typed without a click, so the name lands in the field only if the new line has the focus.
  await user.keyboard('王小明')
  await user.type(screen.getByLabelText('身份证号'), '110105199003070025')
  await user.click(screen.getByText('添加成员'))
  await waitFor(() => expect(document.activeElement).toBe(screen.getAllByLabelText('姓名')[1]))
  await user.keyboard('{Escape}')
  await user.click(await screen.findByText('继续填写'))
  expect(screen.getAllByLabelText<HTMLInputElement>('姓名')[0]!.value).toBe('王小明')
})

it('does not open late details over the form', async () => {
  const { user, network } = await open()
  let sendReply = () => {}
  const released = new Promise<void>((resolve) => (sendReply = resolve))
  const rows = await screen.findAllByText('查看')
  // Set only after the list has loaded, so that just the details are held back until the form is
  // open.
  network.intercept('/api/v1/team/booking/', (pass) => released.then(pass))
  await user.click(rows[0]!)
  await user.click(screen.getByText('提交预约'))
  await screen.findByText('提交审核')
  sendReply()
  // Leaves time for the details to open, so that their absence below means something.
  await new Promise((settled) => setTimeout(settled, 50))
  expect(screen.queryByText('预约详情')).toBeNull()
})
