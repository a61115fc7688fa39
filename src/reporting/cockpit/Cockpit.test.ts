/*
 * Drives the cockpit page in a test client against the demo service, and compares what its tiles,
 * list and notices show. `openWall` waits for the first figures and hands out the page's own
 * minute callback, so that tests can refresh without waiting a minute. Interceptors on the summary
 * address delay, break or replace replies, which puts the order of requests and replies under the
 * test's control. `checkRate` is tested directly.
 */
import { expect, it, vi } from 'vitest'
import { createOrder, payOrder } from '#demo/orders/ticketSales'
import { openClient, screen, waitFor, within } from '#testing'
import { checkRate } from './wallFigures'

const SUMMARY = '/api/v1/cockpit/summary'
/**
 * Both ends count: 6 days in February and 1 March make 7. `MONTH` likewise covers 30 days.
 */
const WEEK = '2027-02-23 ~ 2027-03-01'
const MONTH = '2027-01-31 ~ 2027-03-01'
const SKYWALK_TICKET = 8

const tile = (label: string) => screen.getByText(label, { selector: 'dt' }).parentElement!
/**
 * Drops everything except digits and the point, so "¥1,200.50" gives 1200.5. A bare "—" gives 0,
 * and a tile without `.value` gives NaN, which fails every comparison.
 */
const valueOf = (label: string) =>
  Number(
    tile(label)
      .querySelector('.value')
      ?.textContent?.replace(/[^\d.]/g, ''),
  )
/**
 * A mask that is fading out is still in the document, but no longer counts as loading.
 */
const hasLoadingMask = () => !!document.querySelector('.el-loading-mask:not(.el-loading-fade-leave-active)')

async function openWall() {
  // The spy must be in place before the page opens, or the page's timer would go unrecorded.
  const timers = vi.spyOn(globalThis, 'setInterval')
  const client = await openClient('/cockpit', { as: 'leader01', now: '2027-03-01 14:30' })
  await waitFor(() => expect(valueOf('售票总量')).toBeGreaterThan(0))
  // The delay of 60 s tells the refresh apart from other timers.
  const refresh = timers.mock.calls.findLast(([, ms]) => ms === 60_000)![0] as () => void
  timers.mockRestore()
  return { ...client, refresh }
}

it('adds newly sold tickets every minute, without a loading mask', async () => {
  const { service, network, refresh } = await openWall()
  // The mask of the first load must be gone, or it could be mistaken for one caused by the
  // refresh.
  await waitFor(() => expect(hasLoadingMask()).toBe(false))
  const before = { qty: valueOf('售票总量'), yuan: valueOf('销售总额') }
  const scope = service.world.tenant(1)
  const request = { ticketTypeId: SKYWALK_TICKET, qty: 2, channel: 'self' }
  // The sale goes straight into the service's data, past the page, so only a refresh can bring it
  // to the screen.
  payOrder(scope, createOrder(scope, request, null).orderNo, 'wx')

  // Starts as true, so that the test fails if the interceptor never runs.
  let hadLoadingMask = true
  network.intercept(SUMMARY, async (pass) => {
    // Holds the request open long enough for a mask to appear, then looks for it before the reply
    // is passed on.
    await new Promise((later) => setTimeout(later, 20))
    hadLoadingMask = hasLoadingMask()
    return pass()
  })
  refresh()
  await waitFor(() => expect(valueOf('售票总量')).toBe(before.qty + 2))
  // The two tickets add 100 yuan together, 50 each.
  expect(valueOf('销售总额')).toBe(before.yuan + 100)
  expect(hadLoadingMask).toBe(false)
})

it('shows the range selected last, whichever reply arrives last', async () => {
  const { user, network } = await openWall()
  let sendReply = () => {}
  const restore = network.intercept(SUMMARY, async (pass) => {
    // Each intercepted request waits here until `sendReply` is called.
    await new Promise<void>((resolve) => (sendReply = resolve))
    return pass()
  })
  await user.click(screen.getByText('近 14 天'))
  // Only the request for 14 days stays held; the one for 30 days is answered normally and so
  // overtakes it.
  restore()
  await user.click(screen.getByText('近 30 天'))
  await screen.findByText(MONTH)
  const sold = valueOf('售票总量')
  sendReply()
  // Nothing visible marks the arrival of an ignored reply, so the test gives it 50 ms to do
  // damage.
  await new Promise((settled) => setTimeout(settled, 50))
  expect([tile('售票总量').textContent?.includes(MONTH), valueOf('售票总量')]).toEqual([true, sold])
  expect(network.calls).toContain(`GET ${SUMMARY}?from=2027-01-31&to=2027-03-01`)
})

it('keeps the figures after a failure and shows their period, until the next refresh succeeds', async () => {
  const { user, network, refresh } = await openWall()
  const sold = valueOf('售票总量')
  // The range changes to 30 days while the service is unreachable, so the notice must name the 7
  // days that the figures still belong to.
  const restore = network.disconnect(SUMMARY)
  await user.click(screen.getByText('近 30 天'))
  const notice = await screen.findByRole('alert')
  expect(notice.textContent).toContain(`以下仍是 ${WEEK} 的数据`)
  expect(valueOf('售票总量')).toBe(sold)

  restore()
  // The refresh asks for the range selected meanwhile, hence 30 days and not the week shown until
  // now.
  refresh()
  await screen.findByText(MONTH)
  expect(screen.queryByRole('alert')).toBeNull()
})

// 5 of 200 is 2.5, rounded up to 3. 240 of 200 would be 120 and is capped at 100. Without sales
// the rate is 0 instead of a division by zero.
it.each([
  [200, 150, 75],
  [200, 5, 3],
  [200, 240, 100],
  [0, 4, 0],
])('calculates for %i sold and %i checked tickets a rate of %i percent', (sold, checked, rate) => {
  expect(checkRate(sold, checked)).toBe(rate)
})

it('lists enabled and disabled modules', async () => {
  const ticket = {
    module: 'ticket',
    name: '智慧票务',
    enabled: true,
    summary: { qty: 1200, amountYuan: '3456.50', netYuan: '3400.00', refundYuan: '56.50', checkQty: 300 },
    trend: [{ date: '2027-03-01', qty: 1200, amountCent: 345650, netCent: 340000, checkQty: 300 }],
  }
  const hotel = { module: 'hotel', name: '酒店民宿', enabled: false }
  // Enabled but without a summary: it counts as online, yet has no figures to show.
  const shop = { module: 'ecommerce', name: '电商平台', enabled: true }
  await openClient('/cockpit', {
    as: 'leader01',
    prepare: ({ network }) => {
      network.intercept(SUMMARY, async () =>
        Response.json({ code: 0, data: { modules: [ticket, hotel, shop] } }),
      )
    },
  })
  await waitFor(() => expect(tile('在线模块').textContent).toContain('2 / 3'))
  const lines = within(screen.getByRole('list', { name: '业务模块' })).getAllByRole('listitem')
  // The quantity gets a thousands separator, while the amount keeps the service's text. The shop's
  // two dashes stand for its quantity and its amount.
  expect(lines.map((line) => line.textContent)).toEqual([
    '智慧票务1,200¥3456.50',
    '酒店民宿模块未开通',
    '电商平台——',
  ])
})

it('shows "—" for ticket sales without the ticket module', async () => {
  await openClient('/cockpit', {
    as: 'leader01',
    prepare: ({ network }) => {
      network.intercept(SUMMARY, async () => Response.json({ code: 0, data: { modules: [] } }))
    },
  })
  await waitFor(() => expect(tile('在线模块').textContent).toContain('0 / 0'))
  expect(tile('售票总量').textContent).toContain('—')
  // Missing amounts fall back to "0.00", unlike a missing quantity, which becomes a dash.
  expect(tile('净收入').textContent).toContain('¥0.00退款 ¥0.00')
  expect(screen.getAllByText('暂无数据').length).toBeGreaterThan(1)
})

it('shows an error to users without the permission', async () => {
  await openClient('/cockpit', { as: 'gate01' })
  expect((await screen.findByRole('alert')).textContent).toContain('当前账号没有该操作的权限')
})
