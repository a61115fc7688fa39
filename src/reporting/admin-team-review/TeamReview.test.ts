/*
 * Checks how a manager confirms, rejects and cancels group bookings, including lost or late
 * replies and decisions that a colleague makes meanwhile. The tests take the stored groups
 * straight from the demo service. These records are live, so a test can change one to play the
 * colleague, or read from it what the page has saved.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { usedCreditOf } from '#demo/agencies/agencyBook'
import { teamBookings } from '#demo/teamBookings/teamBook'
import type { DemoService } from '#demo/index'

const PATH = '/admin/team-review'

/**
 * The order is the reverse of the list on the page: the last group is in the first row, the last
 * but one in the second.
 */
const waiting = ({ world }: DemoService) =>
  teamBookings(world.tenant(1)).where(({ status }) => status === 'PENDING')

/** The newest group that waits for a review. */
const firstRow = async () => within((await screen.findAllByText('待审核'))[0]!.closest('tr')!)

it('confirms a group with a reply, and shows its QR code and the text message to the leader', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const team = waiting(service).at(-1)!
  await user.click((await firstRow()).getByText('查看'))
  await screen.findByText('确认预约')
  // Opens the rejection from the details and cancels it. The group must still be open to a
  // confirmation afterwards.
  await user.click(screen.getAllByText('驳回').at(-1)!)
  const rejection = within(await screen.findByRole('dialog', { name: '驳回团队预约' }))
  await user.click(rejection.getByText('取消'))
  await user.click(screen.getByText('确认预约'))
  await user.type(await screen.findByLabelText('确认回复（可选）'), '东门集合')
  await user.click(screen.getAllByText('确认预约').at(-1)!)
  await screen.findByText('已确认，订单与团队二维码已生成，确认短信已发送')
  expect(team).toMatchObject({ status: 'CONFIRMED', confirmRemark: '东门集合' })

  const row = within((await screen.findByText(team.leaderName)).closest('tr')!)
  row.getByText('取消') // The park can still cancel a confirmed group.
  await user.click(row.getByText('查看'))
  await screen.findByAltText('团队入园二维码')
  await screen.findByText(/景区回复：东门集合/)
  expect(screen.queryByText('确认预约')).toBeNull()
})

it('rejects a group only with a reason', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'manager' })
  const team = waiting(service).at(-2)! // Not the first one of the list.
  const row = within((await screen.findAllByText('待审核'))[1]!.closest('tr')!)
  await user.click(row.getByText('驳回'))
  const reason = await screen.findByLabelText('驳回原因')
  const button = screen.getByText('驳回', { selector: '.form-dialog footer *' }).closest('button')!
  expect(button.disabled).toBe(true)
  await user.type(reason, '当天已满')
  await user.click(button)
  await screen.findByText('已驳回', { selector: '.el-message *' })
  expect(team).toMatchObject({ status: 'REJECTED', rejectReason: '当天已满' })
  expect(network.calls.filter((call) => call.includes('/reject'))).toHaveLength(1)
})

it('uses the credit only once when the response to a confirmation is lost', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'manager' })
  const team = waiting(service).at(-1)!
  const credit = () => usedCreditOf(service.world.tenant(1), team.agencyId)
  const before = credit()
  // The handler stays in place, so a repeated confirmation would lose its reply too. The page has
  // to learn the result in another way.
  network.intercept(`/api/v1/team/booking/${team.id}/confirm`, loseReply)
  await user.click((await firstRow()).getByText('确认'))
  await user.click(await screen.findByText('确认预约'))
  await screen.findByText('已确认，订单与团队二维码已生成，确认短信已发送')
  // The leader is not among the passengers, hence the 1: a group with 9 passengers uses ten times
  // the price. Using the credit twice would double the difference.
  expect(credit() - before).toBe(team.settlePriceCent * (team.passengers.length + 1))
})

it('does not report a confirmation when a colleague has rejected the group meanwhile', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'manager' })
  const team = waiting(service).at(-1)!
  // The confirmation does not reach the service, and the error looks like that of a failed fetch.
  // The group has a new status all the same, which must not be taken for a success.
  network.intercept(`/api/v1/team/booking/${team.id}/confirm`, () => {
    team.status = 'REJECTED'
    return Promise.reject(new TypeError('no connection'))
  })
  await user.click((await firstRow()).getByText('确认'))
  await user.click(await screen.findByText('确认预约'))
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText(/^已确认，/)).toBeNull()
})

it('confirms the selected group, even if the details of another one arrive late', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'manager' })
  const [first, second] = waiting(service)
  await screen.findAllByText('待审核')
  const rowOf = (name: string) => within(screen.getByText(name).closest('tr')!)
  let sendReply = () => {}
  // Holds back the details of the first group until sendReply is called, when the dialog for the
  // second one is already open.
  const released = new Promise<void>((resolve) => (sendReply = resolve))
  const restore = network.intercept(`/api/v1/team/booking/${first!.id}`, (pass) => released.then(pass))
  await user.click(rowOf(first!.leaderName).getByText('查看'))
  await user.click(rowOf(second!.leaderName).getByText('确认'))
  await screen.findByText(`${second!.agencyName} · 领队${second!.leaderName}`, { exact: false })
  sendReply()
  restore()
  // Gives the late details time to appear, as their absence can't be awaited.
  await new Promise((settled) => setTimeout(settled, 50))
  expect(screen.queryByText('团队预约详情')).toBeNull()
  await user.click(screen.getByText('确认预约'))
  await waitFor(() => expect([first!.status, second!.status]).toEqual(['PENDING', 'CONFIRMED']))
})

// Each pair holds the action in the row and the button that completes it in the dialog.
it.each([
  ['确认', '确认预约'],
  ['取消', '确定'],
])('shows the decision of a colleague after a refusal: %s', async (action, yes) => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const team = waiting(service).at(-1)!
  await user.click((await firstRow()).getByText(action))
  // The dialog is already open, so the page still takes the group for a waiting one and has to
  // deal with the refusal.
  team.status = 'REJECTED'
  await user.click(await screen.findByText(yes))
  await screen.findByText('该预约已驳回，不能再执行此操作')
  await waitFor(() => within(screen.getByText(team.leaderName).closest('tr')!).getByText('已驳回'))
})

it('shows the first page after the filter has changed', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await firstRow()
  await user.click(screen.getByLabelText('状态', { selector: 'input' }))
  await user.click(await screen.findByText('待审核', { selector: '.el-select-dropdown__item *' }))
  await waitFor(() => screen.getByText('共 2 条'))
  // The label 待审核 is sent as the code PENDING, together with page 1.
  expect(network.calls.at(-1)).toContain('pageNo=1&pageSize=20&status=PENDING')
})
