import { expect, it, vi } from 'vitest'
import { createOrder, payOrder } from '#demo/orders/ticketSales'
import { openClient, screen, waitFor } from '#testing'
import { checkRate, salesDays, salesTotals } from './salesFigures'

const REPORT = '/api/v1/report/day'
const WEEK = '2027-02-23 ~ 2027-03-01'
const MONTH = '2027-01-31 ~ 2027-03-01'
const SKYWALK_TICKET = 8

// This DOM has no canvas.
vi.mock('@/core/ui/charts', () => ({
  createChart: () => ({ setOption: () => {}, resize: () => {}, dispose: () => {} }),
}))

const tile = (label: string) => screen.getByText(label).parentElement!
const valueOf = (label: string) =>
  Number(
    tile(label)
      .querySelector('.value')
      ?.textContent?.replace(/[^\d.]/g, ''),
  )
const covered = () => !!document.querySelector('.el-loading-mask:not(.el-loading-fade-leave-active)')

async function openWall() {
  const timers = vi.spyOn(globalThis, 'setInterval')
  const client = await openClient('/cockpit', { as: 'leader01', now: '2027-03-01 14:30' })
  await waitFor(() => expect(valueOf('售票总量')).toBeGreaterThan(0))
  const refresh = timers.mock.calls.findLast(([, ms]) => ms === 60_000)![0] as () => void
  timers.mockRestore()
  return { ...client, refresh }
}

it('counts what was sold meanwhile each minute, without covering the board', async () => {
  const { service, network, refresh } = await openWall()
  await waitFor(() => expect(covered()).toBe(false))
  const before = { qty: valueOf('售票总量'), yuan: valueOf('销售总额') }
  const scope = service.world.tenant(1)
  const request = { ticketTypeId: SKYWALK_TICKET, qty: 2, channel: 'self' }
  payOrder(scope, createOrder(scope, request, null).orderNo, 'wx')

  let coveredMeanwhile = true
  network.intercept(REPORT, async (pass) => {
    await new Promise((later) => setTimeout(later, 20))
    coveredMeanwhile = covered()
    return pass()
  })
  refresh()
  await waitFor(() => expect(valueOf('售票总量')).toBe(before.qty + 2))
  expect(valueOf('销售总额')).toBe(before.yuan + 100)
  expect(coveredMeanwhile).toBe(false)
})

it('shows the range chosen last, whichever reply comes last', async () => {
  const { user, network } = await openWall()
  let arrive = () => {}
  const restore = network.intercept(REPORT, async (pass) => {
    await new Promise<void>((late) => (arrive = late))
    return pass()
  })
  await user.click(screen.getByText('近 14 天'))
  restore()
  await user.click(screen.getByText('近 30 天'))
  await screen.findByText(MONTH)
  const sold = valueOf('售票总量')
  arrive()
  await new Promise((settled) => setTimeout(settled, 50))
  expect([tile('售票总量').textContent?.includes(MONTH), valueOf('售票总量')]).toEqual([true, sold])
  expect(network.calls).toContain(`GET ${REPORT}?from=2027-01-31&to=2027-03-01`)
})

it('keeps the figures after a failure and says whose they are, until a minute later all is well', async () => {
  const { user, network, refresh } = await openWall()
  const sold = valueOf('售票总量')
  const restore = network.disconnect(REPORT)
  await user.click(screen.getByText('近 30 天'))
  const notice = await screen.findByRole('alert')
  expect(notice.textContent).toContain(`以下仍是 ${WEEK} 的数据`)
  expect(valueOf('售票总量')).toBe(sold)

  restore()
  refresh()
  await screen.findByText(MONTH)
  expect(screen.queryByRole('alert')).toBeNull()
})

it.each([
  [200, 150, 75],
  [200, 5, 3],
  [200, 240, 100],
  [0, 4, 0],
])('of %i sold tickets %i checked ones are %i per cent', (sold, checked, rate) => {
  expect(checkRate(sold, checked)).toBe(rate)
})

it('gives a day without sales its place between the others', () => {
  const rows = [
    { date: '2027-02-27', qty: 3, amountCent: 900, refundCent: 300, netCent: 600, checkQty: 1 },
    { date: '2027-03-01', qty: 5, amountCent: 1500, refundCent: 0, netCent: 1500, checkQty: 3 },
  ]
  const days = salesDays(rows, '2027-02-27', '2027-03-01')
  expect(days.map(({ date, qty }) => [date, qty])).toEqual([
    ['2027-02-27', 3],
    ['2027-02-28', 0],
    ['2027-03-01', 5],
  ])
  expect(salesTotals(days)).toEqual({
    qty: 8,
    checkQty: 4,
    amountCent: 2400,
    refundCent: 300,
    netCent: 2100,
    checkRate: 50,
    peak: 5,
  })
})
