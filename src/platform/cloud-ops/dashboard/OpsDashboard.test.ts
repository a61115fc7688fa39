/*
 * Tests the operations dashboard as a user sees it, with the clock set to a fixed time. Orders are
 * paid directly in the demo data, and replies are replaced to leave out fields, set them to null
 * or fail. Figures are read from the text of the cards.
 */
import { expect, it } from 'vitest'
import { createOrder, payOrder } from '#demo/orders/ticketSales'
import { openClient, screen, waitFor } from '#testing'

const SKYWALK_TICKET = 8
const PATH = '/api/v1/cloud/center/dashboard'

const card = (label: string) => screen.getByText(label).parentElement!.textContent!
/**
 * Gives NaN while the card shows no amount, so waiting for a value above 0 also waits for the
 * figure to load.
 */
const yuan = () => Number(/¥([\d.]+)/.exec(card('票务平台总营收'))?.[1])
/**
 * The options come last, so a test can override the role or the time.
 */
const openBoard = async (options?: Parameters<typeof openClient>[1]) => {
  const client = await openClient('/cloud/ops', { as: 'admin', now: '2027-03-01 14:30', ...options })
  const refresh = () => client.user.click(screen.getByTitle('点击刷新当前栏目'))
  return { ...client, refresh }
}

it('sums up the revenue of all customers, and keeps fields that are missing in a later reply', async () => {
  const { service, network, refresh } = await openBoard()
  await waitFor(() => expect(yuan()).toBeGreaterThan(0))
  const before = yuan()
  const park = service.world.tenant(1)
  payOrder(
    park,
    createOrder(park, { ticketTypeId: SKYWALK_TICKET, qty: 2, channel: 'self' }, null).orderNo,
    'wx',
  )
  await refresh()
  await screen.findByText('已刷新「运维大屏」')
  // The two paid tickets add exactly 100 to the displayed revenue.
  expect(yuan()).toBe(before + 100)

  // The reply has only device counts. The revenue must stay at its last value, while the zeros
  // replace the old counts.
  network.intercept(PATH, async () => Response.json({ code: 0, data: { deviceOnline: 0, deviceTotal: 0 } }))
  await refresh()
  await waitFor(() => expect(card('设备在线数量')).toBe('设备在线数量0/0在线率 0.0%'))
  expect(yuan()).toBe(before + 100)
})

it('draws the other charts when some fields are null', async () => {
  await openBoard({
    prepare: ({ network }) => {
      network.intercept(PATH, async () =>
        Response.json({
          code: 0,
          data: { userCount: 12, deviceOnline: null, scenicTypeCompare: null, deviceTypePie: null },
        }),
      )
    },
  })
  await screen.findByText('暂无类型对比数据')
  expect(card('用户数')).toContain('12')
  // The null count is shown as 0, and no devices give a rate of 0.0%, not NaN.
  expect(card('设备在线数量')).toBe('设备在线数量0/0在线率 0.0%')
})

it('shows no zeros when loading failed', async () => {
  let restore = () => {}
  const { user } = await openBoard({
    prepare: ({ network }) => {
      restore = network.disconnect(PATH)
    },
  })
  const again = await screen.findByRole('button', { name: '重新加载' })
  expect(screen.queryByText('票务平台总营收')).toBeNull()
  restore()
  await user.click(again)
  await waitFor(() => expect(yuan()).toBeGreaterThan(0))
})
