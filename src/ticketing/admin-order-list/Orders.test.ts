/*
 * Runs the order screen against a simulated service: quick search, scanning, list filters and
 * refunds. Many cases compare the recorded requests as well as the page, because a wrong or
 * repeated call may leave no visible trace. Scans are imitated by typing a code and Enter wherever
 * the focus happens to be, which is why several steps here are about focus.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, passwordOf, screen, waitFor, within } from '#testing'
import { orderApi } from '@/core/api/orders'

const PATH = '/admin/order/list'
const NOW = '2027-03-09 10:00'

/**
 * The list is also loaded when the page opens, so only the latest request tells what a filter did.
 */
const lastPageCall = (calls: string[]) => calls.findLast((call) => call.includes('/order/page'))

describe('the order screen', () => {
  it('finds an order by number, and opens it only once', async () => {
    // Not at a fixed time: with a mocked clock, the click would not bubble from the button to the row.
    const { user, network } = await openClient(PATH, { as: 'manager' })
    const orderNo = (await screen.findAllByText(/^[A-Z]\d{11}$/))[0]!.textContent!
    const search = screen.getByText('检索')
    // An empty search only shows a warning. The list of calls at the end proves that it sent no
    // request.
    await user.click(search)
    await screen.findByText('请输入订单号')

    const searchInput = screen.getByPlaceholderText<HTMLInputElement>('输入订单号后回车检索')
    await user.type(searchInput, ` ${orderNo} {Enter}`)
    // After a search the whole text is selected, so the next input replaces it instead of being
    // appended.
    expect([searchInput.selectionStart, searchInput.selectionEnd]).toEqual([0, searchInput.value.length])
    const hits = within(await screen.findByLabelText('快速检索'))
    const row = (await hits.findByText(orderNo)).closest('tr')!
    // The click also reaches the row around the button. If both opened the order, there would be
    // two detail requests below.
    await user.click(within(row).getByText('详情'))
    const drawer = within(await screen.findByLabelText('订单详情'))
    await drawer.findByText('支付记录')
    expect(drawer.getByText('已退金额').nextSibling?.textContent).toBe('¥0.00')
    // The spaces typed around the number are gone from the query.
    expect(network.calls.filter((call) => /order\/(query|detail)/.test(call))).toEqual([
      `GET /api/v1/order/query?limit=50&orderNo=${orderNo}`,
      `GET /api/v1/order/detail?orderNo=${orderNo}`,
    ])
  })

  it('searches a scanned code of unknown format by the selected field', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    // The digits typed next fit no known format, so this selection decides that they are sent as
    // `ticketNo`.
    await user.click(await screen.findByText('票号'))
    await user.keyboard('98765432100012{Enter}')
    await screen.findByText('没有检索到订单')
    expect(network.calls.at(-1)).toBe('GET /api/v1/order/query?limit=50&ticketNo=98765432100012')
  })

  it('requests unpaid orders with status 0, and all orders without a status', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    await screen.findAllByText('已支付')
    await user.click(screen.getByLabelText('订单状态', { selector: 'input' }))
    await user.click(await screen.findByText('待支付'))
    await user.click(screen.getByText('查询'))
    await screen.findByText('没有符合条件的订单')
    // Status 0 is falsy, so a careless check for empty filters would drop it and list all orders.
    expect(lastPageCall(network.calls)).toMatch(/status=0$/)
    await user.click(screen.getByText('重置'))
    // The end anchor matters: a status after the page size would make the match fail.
    await waitFor(() => expect(lastPageCall(network.calls)).toMatch(/\?pageNo=1&pageSize=20$/))
  })

  it('refunds a typed amount only with the password of an authorised user', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: NOW })
    // Fetches one paid order, so that the test doesn't depend on what the first page happens to
    // show.
    const { rows } = await orderApi.page({ pageNo: 1, pageSize: 1, status: 1 })
    const { orderNo } = rows[0]!
    await user.type(screen.getByPlaceholderText('订单号 / 手机号 / 姓名'), ` ${orderNo} `)
    await user.click(screen.getByText('查询'))
    // Wait for the filtered list, since a row of the previous one would be replaced while the test
    // uses it.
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
    // A correct password, but of a user who may not authorise refunds, so it is turned down.
    await user.type(screen.getByLabelText('授权口令'), passwordOf('seller01'))
    await user.click(confirm)
    await screen.findByText('授权口令不正确')
    // The form keeps the amount after the rejection, so that only the password must be entered
    // again.
    expect(screen.getByLabelText<HTMLInputElement>('退款金额（元）').value).toBe('19.99')

    await user.clear(screen.getByLabelText('授权口令'))
    await user.type(screen.getByLabelText('授权口令'), passwordOf('leader01'))
    // The response is lost, but the order shows the refund, so it is not sent again.
    network.intercept('/api/v1/refund/apply', loseReply)
    await user.click(confirm)
    await screen.findByText('退票成功')
    await screen.findByText('退 ¥19.99')
  })

  it('uses a scan for the search, even if the focus is on a refund button or in its form', async () => {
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
    // Otherwise the typed digits would count as part of the scan.
    await new Promise((resolve) => setTimeout(resolve, 600))
    await scan()
    // Neither the digits of the scan nor its Enter may change the amount.
    expect(amount.value).toBe('20')
    await user.click(screen.getByText('全额退'))
    // The hardest case: Enter presses a focused button, so an unhandled scan would confirm a full
    // refund.
    screen.getByRole('button', { name: '确认退票' }).focus()
    await scan()

    await user.click(screen.getByRole('button', { name: '取消' }))
    // Closing the dialog puts the focus back on the refund button in the table, where the Enter of
    // the next scan could open the dialog again.
    await waitFor(() => expect(document.activeElement?.textContent).toContain('退票'))
    await scan()
    await screen.findByText(/^命中/)
    expect(screen.queryByText('可退金额（元）')).toBeNull()
    // Three scans lead to a single search and no refund request.
    expect(network.calls.filter((call) => /refund\/apply|order\/query/.test(call))).toEqual([
      `GET /api/v1/order/query?limit=50&ticketNo=${ticketNo}`,
    ])
  })

  it('offers a refund only for paid orders that are not refunded or cancelled', async () => {
    const [UNPAID, CANCELLED] = [0, 5]
    // Builds one order for each status from 0 to 5. Just the unpaid and the cancelled one get
    // payStatus 0.
    const states = [UNPAID, 1, 2, 3, 4, CANCELLED].map((status) => ({
      status,
      payStatus: status === UNPAID || status === CANCELLED ? 0 : 1,
    }))
    await openClient(PATH, {
      as: 'manager',
      now: NOW,
      prepare: ({ network }) => {
        // Lets the real request through and rewrites its rows, so that fields this test doesn't
        // care about keep realistic values.
        network.intercept('/api/v1/order/page', async (pass) => {
          const reply = await (await pass()).json()
          reply.data.rows = states.map((state, i) => ({
            ...reply.data.rows[i],
            ...state,
            orderNo: `W${state.status}`,
          }))
          return Response.json(reply)
        })
      },
    })
    // Wait for the last row before looking for buttons in the others.
    await screen.findByText('W5')
    const offered = states.filter(({ status }) =>
      within(screen.getByText(`W${status}`).closest('tr')!).queryByText('退票'),
    )
    // Order 4 was paid, too, but has already been refunded.
    expect(offered.map(({ status }) => status)).toEqual([1, 2, 3])
  })

  it('offers no refund without the permission', async () => {
    await openClient(PATH, { as: 'finance01', now: NOW })
    // The detail buttons prove that rows are there. In a table still empty, the missing refund
    // button would mean nothing.
    await screen.findAllByText('详情')
    expect(screen.queryByText('退票')).toBeNull()
  })
})
