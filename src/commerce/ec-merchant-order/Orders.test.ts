/*
 * Tests the order page of a merchant at a fixed time: shipping, filtering and incomplete rows. The
 * shipping tests set up a different failure each time, namely a colleague who was faster, a lost
 * response and a service that can't be reached, and then check what the page tells the user and
 * how many requests it sent.
 */
import { expect, it } from 'vitest'
import { ecLogisticsApi } from '@/core/api/ec/orders'
import type { EcOrder } from '@/core/records/ec/orders'
import { loseReply, openClient, screen, waitFor, within, type Network } from '#testing'

const SHIP = '/api/v1/ec/logistics/ship'

/**
 * `prepare` changes the network before the page sends its first request.
 */
const open = (prepare?: (network: Network) => void) =>
  openClient('/ec/merchant/order', {
    as: 'merchant01',
    now: '2027-03-10 15:00',
    prepare: ({ network }) => prepare?.(network),
  })
type User = Awaited<ReturnType<typeof open>>['user']

/**
 * Waits for the orders to load, and fails if none can be shipped.
 */
const toShip = () => screen.findAllByRole('button', { name: '发货' })

async function shipFirst(user: User, company: string): Promise<void> {
  await user.click((await toShip())[0]!)
  await user.type(await screen.findByLabelText('物流公司'), company)
  await user.type(screen.getByLabelText('快递单号'), 'HX1001')
  await user.click(screen.getByText('确认发货'))
}

it('removes the ship button of an order that a colleague has shipped meanwhile', async () => {
  // Without the list of companies, the name has to be accepted as typed.
  const { user } = await open((network) => network.disconnect('/api/v1/ec/logistics/company'))
  const before = (await toShip()).length
  // The text of a row runs its cells together, so the pattern takes just "EC" and the 11 digits at
  // the start.
  const orderNo = (await toShip())[0]!.closest('tr')!.textContent!.match(/^EC\d{11}/)![0]
  // Ships the first order past the page, which still shows its button when `shipFirst` clicks it.
  await ecLogisticsApi.ship({ orderNo, company: '海星速运', trackingNo: 'HX2002' })
  await shipFirst(user, '鹭岛快递')
  await screen.findByText('订单已发货，不能发货')
  await waitFor(() => expect(screen.queryAllByText('发货', { selector: 'td *' })).toHaveLength(before - 1))
})

it('ships an order only once when the response is lost, and removes its ship button', async () => {
  const { user, network } = await open()
  const before = (await toShip()).length
  network.intercept(SHIP, loseReply)
  await user.click((await toShip())[0]!)
  const dialog = within(await screen.findByRole('dialog'))
  dialog.getByText(/[省市].*[路弄]/)
  await user.click(dialog.getByText('确认发货'))
  // The first click has no company, so the dialog asks for one and sends nothing.
  await dialog.findByText('请选择或填写物流公司')
  await user.click(dialog.getByLabelText('物流公司'))
  await user.click(await screen.findByRole('option', { name: '海星速运' }))
  await user.type(dialog.getByLabelText('快递单号'), 'HX1001')
  await user.click(dialog.getByText('确认发货'))
  await screen.findByText('已发货', { selector: '.el-message *' })
  await waitFor(() => expect(screen.queryAllByRole('button', { name: '发货' })).toHaveLength(before - 1))
  // The page must find out by reading that the shipment exists. Sending it again would make a
  // second call here.
  expect(network.calls.filter((call) => call.includes(SHIP))).toHaveLength(1)
})

it('looks for the shipment and reports an unknown result when the service does not respond', async () => {
  const { user, network } = await open((network) => network.disconnect('/api/v1/ec/logistics/company'))
  await toShip()
  network.disconnect(SHIP)
  await shipFirst(user, '村口快递站')
  await screen.findByText(/^服务没有答复。目前没有查到刚才的操作/)
  // One read comes from loading the page, so a second shows that it looked for the shipment.
  const reads = network.calls.filter((call) => call.includes('/order/list')).length
  expect(reads).toBeGreaterThan(1)
})

it('filters by status, including unpaid orders, and leaves empty filters out of the request', async () => {
  const { user, network } = await open()
  await toShip()
  const lastRequest = () => network.calls.filter((call) => call.includes('/order/list')).at(-1)
  expect(lastRequest()).toBe('GET /api/v1/ec/order/list?page=1&size=10')
  await user.click(screen.getByLabelText('订单状态'))
  await user.click(await screen.findByRole('option', { name: '待支付' }))
  await user.click(screen.getByText('查询'))
  await screen.findByText('暂无订单')
  // 0 is a real status and must not be dropped like an empty filter.
  expect(lastRequest()).toContain('status=0')
})

it('shows placeholders when the service sends incomplete rows', async () => {
  const rows: Array<Partial<EcOrder>> = [
    { orderNo: 'EC1', payAmount: 15, userName: '周静', status: 9 },
    { orderNo: 'EC2', amount: 0, payAmount: 15, status: 2 },
  ]
  await open((network) =>
    network.intercept('/api/v1/ec/order/list', async () => Response.json({ code: 0, data: { rows } })),
  )
  const cells = (text: string) =>
    [...screen.getByText(text).closest('tr')!.cells].map((cell) => cell.textContent!.trim())
  await screen.findByText('EC1')
  expect(cells('EC1')).toEqual(['EC1', '—', '1', '¥15.00', '周静', '未知', '—', '—'])
  // An amount of 0 is shown as it is. Only EC1, which has no amount, falls back to the 15 of
  // `payAmount`.
  expect(cells('EC2')).toEqual(['EC2', '—', '1', '¥0.00', '—', '待发货', '—', '发货'])
})
