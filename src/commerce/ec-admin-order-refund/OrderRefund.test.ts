/*
 * Tests how refund requests are approved and rejected when responses get lost or a colleague
 * decides at the same time. All tests work on the one request whose reason matches `WRONG_SIZE`.
 * They differ in what happens between the click and the answer: the service may have acted, may
 * act later, or may hold another decision. The page must report what really took effect.
 */
import { expect, it } from 'vitest'
import { approve, reject, shopRefunds } from '#demo/ec/orders/shopRefunds'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const open = () => openClient('/ec/admin/order/refund', { as: 'manager', now: '2027-03-10 15:00' })
const WRONG_SIZE = /拍错规格/
const rowOf = async (reason: string | RegExp) => within((await screen.findByText(reason)).closest('tr')!)

/**
 * Approves through the row's button and then the confirmation. The second button is looked up
 * inside the dialog, because the rows have buttons with the same label.
 */
async function approveIn(user: Awaited<ReturnType<typeof open>>['user']) {
  await user.click((await rowOf(WRONG_SIZE)).getByText('通过'))
  await screen.findByText(/^确定通过退订申请「ER\d+」吗？通过后将退款到账。$/)
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '通过' }))
}

it('approves a refund only once when the response is lost', async () => {
  const { user, network } = await open()
  network.intercept('/api/v1/ec/refund/ER', loseReply)
  await approveIn(user)
  await screen.findByText('已通过退订申请')
  // The row is looked up again on each attempt, as the list may be reloaded in between.
  await waitFor(async () => {
    const row = await rowOf(WRONG_SIZE)
    row.getByText('处理中')
    expect(row.queryByText('驳回')).toBeNull()
  })
  // A single request shows that the success message came from reading the refund again, not from
  // sending the approval twice.
  expect(network.calls.filter((call) => call.endsWith('/audit'))).toHaveLength(1)
})

it('keeps the approval when its response was lost and the refund is rejected afterwards', async () => {
  const { user, network } = await open()
  let arrive = () => Promise.resolve<unknown>(undefined)
  network.intercept('/api/v1/ec/refund/ER', (pass) => {
    // Keeps the request back instead of sending it. The page gets the TypeError with which fetch
    // reports a failed connection, and `arrive` delivers the request later.
    arrive = pass
    return Promise.reject(new TypeError('no connection'))
  })
  await approveIn(user)
  await screen.findByText(/目前没有查到刚才的操作/)
  await user.click(screen.getByText('知道了'))
  // The notice must be gone first, because the next notice is closed through a button with the
  // same label.
  await waitFor(() => expect(screen.queryByText(/目前没有查到/)).toBeNull())
  // The approval reaches the service only now, after the page has looked for it and found nothing.
  await arrive()

  await user.click((await rowOf(WRONG_SIZE)).getByText('驳回'))
  await user.type(await screen.findByLabelText('驳回原因'), '商品已拆封')
  await user.click(screen.getByText('确认驳回'))
  // The earlier approval has taken effect, so the page says that the rejection was not submitted.
  await screen.findByText(/已经生效，修改后的内容没有提交/)
  await user.click(screen.getByText('知道了'))
  await waitFor(async () => (await rowOf(WRONG_SIZE)).getByText('处理中'))
  expect(screen.queryByText('已驳回退订申请')).toBeNull()
})

it('reports that a colleague has already decided, and shows that decision', async () => {
  const { user, service } = await open()
  // The list must be loaded before the colleague decides. Otherwise the row would already show the
  // decision and couldn't offer the approval.
  await rowOf(WRONG_SIZE)
  const park = service.world.tenant(1)
  approve(park, shopRefunds(park).where(({ reason }) => WRONG_SIZE.test(reason))[0]!)
  await approveIn(user)
  await screen.findByText('该申请已经处理过，请刷新列表')
  await waitFor(async () => (await rowOf(WRONG_SIZE)).getByText('处理中'))
})

it('does not report an approval when a colleague rejected the refund while the connection was down', async () => {
  const { user, network, service } = await open()
  const park = service.world.tenant(1)
  network.intercept('/api/v1/ec/refund/ER', () => {
    // The colleague's rejection is stored while the approval fails without reaching the service.
    // The refund is then decided, but not in the way that was asked for.
    reject(park, shopRefunds(park).where(({ reason }) => WRONG_SIZE.test(reason))[0]!, '商品已拆封')
    return Promise.reject(new TypeError('no connection'))
  })
  await approveIn(user)
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText('已通过退订申请')).toBeNull()
})

it('rejects a refund only with a reason', async () => {
  const { user, network } = await open()
  await user.click((await rowOf(WRONG_SIZE)).getByText('驳回'))
  const reason = await screen.findByLabelText('驳回原因')
  // A reason made of blanks counts as missing, so the message appears and no request is sent.
  await user.type(reason, '  ')
  await user.click(screen.getByText('确认驳回'))
  await screen.findByText('请填写驳回原因')
  expect(network.calls.some((call) => call.endsWith('/audit'))).toBe(false)

  await user.type(reason, '商品已拆封')
  await user.click(screen.getByText('确认驳回'))
  await screen.findByText('已驳回退订申请')
  await waitFor(async () => (await rowOf(WRONG_SIZE)).getByText('已驳回'))
})
