import { describe, expect, it } from 'vitest'
import { loseReply, openClient, passwordOf, screen, waitFor, within } from '#testing'
import { orderApi } from '@/core/api/orders'

const PATH = '/admin/order/list'
const NOW = '2027-03-09 10:00'

const lastPageCall = (calls: string[]) => calls.findLast((call) => call.includes('/order/page'))

describe('the order screen', () => {
  it('finds an order by one of its numbers and opens it once', async () => {
    // A clock that stands still would stop the click on its way from the button to the row.
    const { user, network } = await openClient(PATH, { as: 'manager' })
    const orderNo = (await screen.findAllByText(/^[A-Z]\d{11}$/))[0]!.textContent!
    const search = screen.getByText('检索')
    await user.click(search)
    await screen.findByText('请输入订单号')

    const box = screen.getByPlaceholderText<HTMLInputElement>('输入订单号后回车检索')
    await user.type(box, ` ${orderNo} {Enter}`)
    expect([box.selectionStart, box.selectionEnd]).toEqual([0, box.value.length])
    const hits = within(await screen.findByLabelText('快速检索'))
    const row = (await hits.findByText(orderNo)).closest('tr')!
    await user.click(within(row).getByText('详情'))
    const drawer = within(await screen.findByLabelText('订单详情'))
    await drawer.findByText('支付记录')
    expect(network.calls.filter((call) => /order\/(query|detail)/.test(call))).toEqual([
      `GET /api/v1/order/query?limit=50&orderNo=${orderNo}`,
      `GET /api/v1/order/detail?orderNo=${orderNo}`,
    ])
  })

  it('looks for a scanned code of no known form in the way that is chosen', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    await user.click(await screen.findByText('票号'))
    await user.keyboard('98765432100012{Enter}')
    await screen.findByText('没有检索到订单')
    expect(network.calls.at(-1)).toBe('GET /api/v1/order/query?limit=50&ticketNo=98765432100012')
  })

  it('asks for unpaid orders by status 0, and for all without one', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    await screen.findAllByText('已支付')
    await user.click(screen.getByLabelText('订单状态', { selector: 'input' }))
    await user.click(await screen.findByText('待支付'))
    await user.click(screen.getByText('查询'))
    await screen.findByText('没有符合条件的订单')
    expect(lastPageCall(network.calls)).toMatch(/status=0$/)
    await user.click(screen.getByText('重置'))
    await waitFor(() => expect(lastPageCall(network.calls)).toMatch(/\?pageNo=1&pageSize=20$/))
  })

  it('refunds a typed amount with the password of somebody who may authorise it', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    const { rows } = await orderApi.page({ pageNo: 1, pageSize: 1, status: 1 })
    const { orderNo } = rows[0]!
    await user.type(screen.getByPlaceholderText('订单号 / 手机号 / 姓名'), ` ${orderNo} `)
    await user.click(screen.getByText('查询'))
    await waitFor(() => screen.getByText('共 1 笔'))
    const row = within(screen.getByText(orderNo).closest('tr')!)
    await user.click(row.getByText('退票'))
    await screen.findByText('可退金额（元）')
    await user.click(screen.getByText('自定义金额'))
    await user.clear(screen.getByLabelText('退款金额（元）'))
    await user.type(screen.getByLabelText('退款金额（元）'), '19.99')
    const confirm = screen.getByText('确认退票')
    await user.click(confirm)
    await screen.findByText('自定义金额退票需要授权口令')
    await user.type(screen.getByLabelText('授权口令'), passwordOf('seller01'))
    await user.click(confirm)
    await screen.findByText('授权口令不正确')
    expect(screen.getByLabelText<HTMLInputElement>('退款金额（元）').value).toBe('19.99')

    await user.clear(screen.getByLabelText('授权口令'))
    await user.type(screen.getByLabelText('授权口令'), passwordOf('leader01'))
    // The order says that the money went back, though the answer is lost: nobody pays it a second time.
    network.intercept('/api/v1/refund/apply', loseReply)
    await user.click(confirm)
    await screen.findByText('退票成功')
    await screen.findByText('退 ¥19.99')
  })

  it('takes a scan for a search, though the focus is on a refund or in its form', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    const { rows } = await orderApi.page({ pageNo: 1, pageSize: 1, status: 1 })
    const [{ ticketNo }] = (await orderApi.detail(rows[0]!.orderNo)).items!
    const scan = () => user.keyboard(`${ticketNo}{Enter}`)
    await user.click((await screen.findAllByText('退票'))[0]!)
    await screen.findByText('可退金额（元）')
    await user.click(screen.getByText('自定义金额'))
    const amount = screen.getByLabelText<HTMLInputElement>('退款金额（元）')
    await user.clear(amount)
    await user.type(amount, '20')
    await new Promise((resolve) => setTimeout(resolve, 600)) // What a person typed before isn't the scan's.
    await scan()
    expect(amount.value).toBe('20')
    await user.click(screen.getByText('全额退'))
    screen.getByRole('button', { name: '确认退票' }).focus()
    await scan()

    await user.click(screen.getByRole('button', { name: '取消' }))
    await waitFor(() => expect(document.activeElement?.textContent).toContain('退票'))
    await scan()
    await screen.findByText(/^命中/)
    expect(screen.queryByText('可退金额（元）')).toBeNull()
    expect(network.calls.filter((call) => /refund\/apply|order\/query/.test(call))).toEqual([
      `GET /api/v1/order/query?limit=50&ticketNo=${ticketNo}`,
    ])
  })

  it('offers a refund only while money can still go back', async () => {
    const states = [0, 1, 2, 3, 4, 5].map((status) => ({ status, payStatus: status % 5 ? 1 : 0 }))
    await openClient(PATH, {
      as: 'manager',
      now: NOW,
      prepare: ({ network }) =>
        void network.intercept('/api/v1/order/page', async (pass) => {
          const reply = await (await pass()).json()
          reply.data.rows = states.map((state, i) => ({
            ...reply.data.rows[i],
            ...state,
            orderNo: `W${state.status}`,
          }))
          return Response.json(reply)
        }),
    })
    await screen.findByText('W5')
    const offered = states.filter(({ status }) =>
      within(screen.getByText(`W${status}`).closest('tr')!).queryByText('退票'),
    )
    expect(offered.map(({ status }) => status)).toEqual([1, 2, 3])
  })

  it('offers no refund to who may not give one', async () => {
    await openClient(PATH, { as: 'finance01', now: NOW })
    await screen.findAllByText('详情')
    expect(screen.queryByText('退票')).toBeNull()
  })
})
