/*
 * Drives the repair order page as a manager against a demo service, covering reviews, cancelling,
 * urging and the details. Orders are changed directly in the service's table, or replies are lost,
 * held back or cut off, so that the page's knowledge becomes outdated. Each test then checks that
 * the page reports and shows the state the service really has.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, removePermission, waitFor, within } from '#testing'
import { repairOrders } from '#demo/repairs/repairBook'
import { reviewOrder } from '#demo/repairs/repairSteps'

const PATH = '/admin/repair-order'
/** Devices of two demo orders: one waits for a review, the other was not accepted yet. */
const FINISHED = 'DK-E01'
const WAITING = 'ZZ-M01'

/**
 * The colleague in whose name an order is reviewed behind the page's back.
 */
const OFFICE = { name: '秦守一', role: 'OFFICE' } as const

const rowOf = async (device: string) => within((await screen.findByText(device)).closest('tr')!)

it('rejects finished work with a reason from the details', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf(FINISHED)).getByText('详情'))
  await user.click(await screen.findByText('驳回重修'))
  await user.type(await screen.findByLabelText('复核意见'), '还是读不出')
  await user.click(screen.getByText('驳回'))
  await screen.findByText('已驳回，工单退回检修中')
  await waitFor(async () => (await rowOf(FINISHED)).getByText('检修中'))
  // Looks the order up by its rejection, not by its number. A status below 4 leaves out closed
  // orders.
  const [order] = repairOrders(service.world.tenant(1)).where(
    ({ rejected, status }) => !!rejected && status < 4,
  )
  expect(order).toMatchObject({ status: 2, verifyRemark: '还是读不出' })
})

it('finds the order closed when the response of the review was lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  // Order 3 is the one of the finished device. The service closes it, but the page doesn't receive
  // the answer and has to look the order up.
  network.intercept('/api/v1/device/repair/3/verify', loseReply)
  await user.click((await rowOf(FINISHED)).getByText('复核'))
  await user.click(await screen.findByText('通过并关闭'))
  await screen.findByText('复核通过，工单已关闭')
  await waitFor(async () => (await rowOf(FINISHED)).getByText('已关闭'))
})

it('does not report a review that never reached the service as done', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  // Here the request fails before the service acts, so looking the order up must not lead to a
  // success message.
  network.disconnect('/api/v1/device/repair/3/verify')
  await user.click((await rowOf(FINISHED)).getByText('复核'))
  await user.click(await screen.findByText('通过并关闭'))
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText('复核通过，工单已关闭')).toBeNull()
})

it('shows the decision of a colleague after its own review was refused', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf(FINISHED)).getByText('复核'))
  await screen.findByText('通过并关闭')
  // Closes the order while the review dialog is already open. The page's own review then comes too
  // late and is refused, and the row has to show the colleague's result.
  reviewOrder(repairOrders(service.world.tenant(1)).get(3), '2027-03-09 10:00:00', OFFICE, { pass: true })
  await user.click(screen.getByText('通过并关闭'))
  await screen.findByText(/^复核失败：/)
  await waitFor(async () => (await rowOf(FINISHED)).getByText('已关闭'))
})

it('asks again before it cancels an order that was finished meanwhile', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  const order = repairOrders(service.world.tenant(1)).get(1)
  const row = await rowOf(WAITING)
  // The row was loaded before this change and still offers to cancel. The page must notice the new
  // status, 3, before it cancels, because finished work would be lost.
  order.status = 3
  await user.click(row.getByText('取消'))
  await user.click(await screen.findByText('确定取消'))
  await screen.findByText(`工单 ${order.orderNo} 现为「待复核」，仍要取消吗？`)
  // Several dialogs can have a button with this text. The last one belongs to the question just
  // opened.
  await user.click(screen.getAllByText('返回').at(-1)!)
  await waitFor(async () => (await rowOf(WAITING)).getByText('复核'))
  expect(order.status).toBe(3)
})

it('does not open late details over another dialog', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  let arrive = () => {}
  // Keeps the details request waiting until `arrive` is called, by which time the review dialog is
  // open.
  const late = new Promise<void>((resolve) => (arrive = resolve))
  network.intercept('/api/v1/device/repair/3', (pass) => late.then(pass))
  const row = await rowOf(FINISHED)
  await user.click(row.getByText('详情'))
  await user.click(row.getByText('复核'))
  await screen.findByText('通过并关闭')
  arrive()
  // Nothing should appear, so there is nothing to wait for. The late details get 100 ms to open
  // wrongly.
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(screen.queryByText('流转日志')).toBeNull()
})

it('urges only once within five minutes, and explains why', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  // Both rounds do the same, but the second falls within five minutes of the first. It sends no
  // message, so the count stays at 1.
  for (const answer of ['已催单，短信通知已发送（累计 1 次）', '5 分钟内已催过单，未重复发送短信']) {
    await user.click((await rowOf(WAITING)).getByText('催单'))
    await screen.findByText('会给 石敢当（13900010010）发一条催办短信。')
    await user.click(screen.getByText('发送催单'))
    await screen.findByText(answer)
    await waitFor(() => expect(screen.queryByText('发送催单')).toBeNull())
  }
  await waitFor(async () => (await rowOf(WAITING)).getByText('已催 1 次'))
})

it('hides the urge button without the permission, and shows an error instead of an empty list', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ service }) => removePermission(service, 'repair:order:urge'),
  })
  expect((await rowOf(WAITING)).queryByText('催单')).toBeNull()
  // Cut off only after the list was loaded, so that the search started with Enter is the request
  // that fails.
  network.disconnect('/api/v1/device/repair/list')
  await user.type(screen.getByPlaceholderText(/^工单号/), '不存在{Enter}')
  await screen.findByText('工单加载失败：无法连接到服务，请确认后端已启动')
  expect(screen.queryByText('当前没有检修工单')).toBeNull()
})
