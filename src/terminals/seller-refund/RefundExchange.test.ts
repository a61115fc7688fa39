/*
 * Tests refunds and exchanges at the seller's window, above all that money is returned once when
 * replies are lost, late or refused. Most tests start from `openWithOrder`, act on the page, and
 * then ask the API for the order, because the page's own message doesn't prove what was booked.
 * Interceptors on `network` delay, drop or replace single replies, and its list of calls shows how
 * often a refund was sent. Amounts are typed and shown in yuan, but the API returns them in cents.
 */
import { describe, expect, it } from 'vitest'
import { waitAfterScan, loseReply, openClient, passwordOf, screen, waitFor, within } from '#testing'
import { sellTickets } from '#testing/sales'
import { checkApi } from '@/core/api/checks'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'
import { shiftApi } from '@/core/api/shifts'

/** Opens the page, sells an order with two tickets at ¥60 each, and scans it. */
async function openWithOrder() {
  const client = await openClient('/seller/refund', { as: 'seller01', now: '2027-03-09 10:00' })
  await shiftApi.open()
  const { orderNo } = await sellTickets(2)
  // The order number is typed like a scan, so the page has to be ready for scans first.
  await screen.findByText('扫码枪已就绪')
  await client.user.keyboard(`${orderNo}{Enter}`)
  await screen.findByText('¥120.00', { selector: 'strong' })
  return { ...client, orderNo }
}

const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label)

describe('the refund form', () => {
  it('keeps its values when the service refuses the refund, and can send it again', async () => {
    const { user, orderNo } = await openWithOrder()
    const confirm = screen.getByRole('button', { name: '确认退票' })
    await user.click(screen.getByText('自定义金额'))
    // ¥500 is more than the ¥120 paid, but the missing reason and then the missing password are
    // reported before the amount is refused.
    await user.type(field('退款金额(元)'), '500')
    await user.click(confirm)
    await screen.findByText('自定义金额退票必须填写原因')
    await user.type(field('退票原因'), '一位游客临时有事')
    await user.click(confirm)
    await screen.findByText('自定义金额退票需管理员二次授权口令')
    await user.type(field('管理员口令'), passwordOf('leader01'))
    await user.click(confirm)

    await screen.findByText('退款金额超过可退金额 ¥120.00')
    // The field shows the typed 500 with two decimals.
    expect(field('退款金额(元)').value).toBe('500.00')
    expect(field('退票原因').value).toBe('一位游客临时有事')
    expect(field('管理员口令').value).toBe(passwordOf('leader01'))
    expect(await orderApi.detail(orderNo)).toMatchObject({ status: 1, refundAmountCent: 0 })

    await user.clear(field('退款金额(元)'))
    await user.type(field('退款金额(元)'), '19.99')
    await user.click(confirm)
    await screen.findByText('部分退')
    // 19.99 * 100 is slightly below 1999 in floating point, so cutting off the decimals would book
    // 1998 cents.
    expect(await orderApi.detail(orderNo)).toMatchObject({ refundAmountCent: 1999 })
    expect(screen.queryByText('确认退票')).toBeNull()
  })

  it('is removed when the next search starts, and clicks on the old results are ignored', async () => {
    const { user, network, orderNo } = await openWithOrder()
    let fail = () => {}
    // The query stays pending until `fail` is called, which keeps the page between the old results
    // and the new ones. `fail` gets its real function when the request is made.
    network.intercept(
      '/api/v1/order/query',
      () => new Promise((_, reject) => (fail = () => reject(new TypeError('no connection')))),
    )
    await user.keyboard('TK9999999999{Enter}')
    await waitFor(() => expect(screen.queryByRole('button', { name: '确认退票' })).toBeNull())
    // An impatient seller clicks on a row before the new results arrive.
    await user.click(screen.getByRole('row', { name: new RegExp(orderNo) }))
    fail()
    await screen.findByText('无法连接到服务，请确认后端已启动')
    // Neither the click on the old row nor the failed search may bring the form back, since it
    // would act on an order the seller has already left.
    expect(screen.queryByRole('button', { name: /确认/ })).toBeNull()
  })

  it('subtracts used tickets from the refundable sum', async () => {
    const { user, orderNo } = await openWithOrder()
    // One of the two tickets is used behind the page's back. Scanning the order again loads the
    // new sum: 120 − 0 − 60 = 60.
    await checkApi.verify({ method: 'ticketNo', ticketNo: `TK${orderNo}` })
    await user.keyboard(`${orderNo}{Enter}`)
    await screen.findByText('¥60.00', { selector: 'strong' })
    screen.getByText(/实付 ¥120.00 − 已退 ¥0.00\s+− 已核销 ¥60.00/)
  })

  it('deletes the password when the refund type changes, and never sends it with a full refund', async () => {
    const { user, network } = await openWithOrder()
    const sent: unknown[] = []
    // The current `fetch` is kept before it is replaced; the wrapper would otherwise call itself.
    // It records the body of each refund request and passes the request on.
    const { fetch } = globalThis
    globalThis.fetch = (path, init) => {
      if (String(path).endsWith('/refund/apply')) sent.push(JSON.parse(String(init?.body)))
      return fetch(path, init)
    }
    await user.click(screen.getByText('自定义金额'))
    await user.type(field('管理员口令'), 'spoken-aloud')
    // Switching to the full refund and back must empty the password field, not just hide it.
    await user.click(screen.getByText('整单全额退'))
    await user.click(screen.getByText('自定义金额'))
    expect(field('管理员口令').value).toBe('')
    await user.click(screen.getByText('整单全额退'))
    await user.click(screen.getByRole('button', { name: '确认退票' }))
    await screen.findByText('已退款')
    // The focus returns to the search field, ready for the next scan.
    await waitFor(() => expect(document.activeElement).toBe(screen.getByPlaceholderText(/^扫码枪直接扫票面/)))
    // No reason was typed, so the default one is sent, and the password is null although one had
    // been entered before.
    expect(sent).toEqual([expect.objectContaining({ type: 'FULL', reason: '窗口退票', authPassword: null })])
    expect(network.calls.filter((call) => call.includes('refund/apply'))).toHaveLength(1)
  })

  // The amounts are in cents: two tickets at ¥60 are 12,000, and the typed ¥20 is 2000.
  it.each([
    ['in full', '整单全额退', 12_000],
    ['in part', '自定义金额', 2000],
  ])('refunds an order %s only once, even if the responses are lost', async (_name, type, amountCent) => {
    const { user, network, orderNo } = await openWithOrder()
    await user.click(screen.getByText(type))
    if (type === '自定义金额') {
      await user.type(field('退款金额(元)'), '20')
      await user.type(field('退票原因'), '少来一位')
      await user.type(field('管理员口令'), passwordOf('leader01'))
    }
    network.intercept('/api/v1/refund/apply', loseReply)
    // With the preview unreachable too, the page can't find out what became of the refund, and has
    // to report the result as unknown.
    const reconnect = network.disconnect('/api/v1/refund/preview')
    await user.click(screen.getByRole('button', { name: '确认退票' }))
    await screen.findByText(/结果也没有查到/)
    await user.click(screen.getByText('知道了'))

    reconnect()
    const exchange = screen.getByRole<HTMLInputElement>('radio', { name: '换票' })
    // While the result is unknown, the order can't be exchanged either, as it may already be
    // refunded.
    expect(exchange.disabled).toBe(true)
    await user.click(await screen.findByRole('button', { name: '查询结果' }))
    await screen.findByText('退票成功')
    expect(await orderApi.detail(orderNo)).toMatchObject({ refundAmountCent: amountCent })
    // The button asked for the result and didn't repeat the refund, so there is still one request.
    expect(network.calls.filter((call) => call.includes('refund/apply'))).toHaveLength(1)
  })

  it('does not send another amount if the earlier refund has succeeded after a timeout', async () => {
    const { user, network, orderNo } = await openWithOrder()
    await user.click(screen.getByText('自定义金额'))
    await user.type(field('退款金额(元)'), '60')
    await user.type(field('退票原因'), '少来一位')
    await user.type(field('管理员口令'), passwordOf('leader01'))
    let finish: () => Promise<unknown> = async () => {}
    // The request isn't passed on yet: `finish` keeps it for later, while the page gets a
    // gateway's HTML error in place of JSON. A lookup at this moment finds no refund.
    network.intercept('/api/v1/refund/apply', async (pass) => {
      finish = pass
      return new Response('<html><body>网关超时</body></html>', { status: 504 })
    })
    await user.click(screen.getByRole('button', { name: '确认退票' }))
    await screen.findByText(/目前没有查到刚才的操作，可能仍在处理/)
    await user.click(screen.getByText('知道了'))

    // The first refund of ¥60 goes through now, after the page has reported that it found nothing.
    await finish()
    await user.clear(field('退款金额(元)'))
    await user.type(field('退款金额(元)'), '50')
    await user.click(screen.getByRole('button', { name: '确认退票' }))
    // The second click finds the earlier refund and doesn't send the changed ¥50. Sending it would
    // add a second refund to the first.
    await screen.findByText(/修改后的内容没有提交/)
    await user.click(screen.getByText('知道了'))
    // Waits for the dialog to close before looking for a success message that might follow it.
    await waitFor(() => expect(screen.queryByText(/修改后的内容没有提交/)).toBeNull())
    expect(screen.queryByText('退票成功')).toBeNull()
    // 6000 cents are the first amount, from a single request.
    expect(await orderApi.detail(orderNo)).toMatchObject({ refundAmountCent: 6000 })
    expect(network.calls.filter((call) => call.includes('refund/apply'))).toHaveLength(1)
  })

  it.each([
    ['and keeps its new reason', '下雨', '下雨'],
    ['and clears the old reason', '', ''],
  ])('keeps the next order selected when an earlier refund ends late, %s', async (_name, typed, reason) => {
    const { user, network, orderNo } = await openWithOrder()
    await user.click(field('退票原因'))
    await user.paste('游客突发疾病')
    const next = await sellTickets(1)
    let release = () => {}
    // Holds the refund of the first order until `release` is called, so the seller can scan the
    // next order meanwhile.
    network.intercept('/api/v1/refund/apply', async (pass) => {
      await new Promise<void>((resolve) => (release = resolve))
      return pass()
    })
    await user.click(screen.getByRole('button', { name: '确认退票' }))
    await user.keyboard(`${next.orderNo}{Enter}`)
    // ¥60 is the sum of the next order with its one ticket; the first showed ¥120.
    await screen.findByText('¥60.00', { selector: 'strong' })
    if (typed) {
      await user.clear(field('退票原因'))
      await user.paste(typed)
    }
    release()
    await screen.findByText(/^退票成功，/)
    expect(await orderApi.detail(orderNo)).toMatchObject({ statusDesc: '已退款' })
    screen.getByText('¥60.00', { selector: 'strong' })
    // A reason typed for the next order survives the late success. Without one, the first order's
    // reason has to go, or it would be booked with the wrong order.
    await waitFor(() => expect(field('退票原因').value).toBe(reason))
  })

  it('shows no sum if the refundable sum can’t be loaded', async () => {
    const { user, network } = await openWithOrder()
    const { orderNo } = await sellTickets(1)
    network.disconnect('/api/v1/refund/preview')
    await user.keyboard(`${orderNo}{Enter}`)
    await screen.findByText('无法连接到服务，请确认后端已启动')
    // A dash replaces the sum. Leaving ¥120.00 there would show the previous order's money beside
    // the new one.
    screen.getByText('—', { selector: 'strong' })
  })

  it('shows a refusal and the new sums if another window has refunded the order', async () => {
    const { user, orderNo } = await openWithOrder()
    // The refund goes directly to the API, so the page still offers ¥120 when the seller confirms.
    await refundApi.apply({ orderNo, type: 'FULL' })
    await user.click(screen.getByRole('button', { name: '确认退票' }))
    await screen.findByText('该订单没有可退金额')
    await screen.findByText(/已退 ¥120\.00/)
    expect(await orderApi.detail(orderNo)).toMatchObject({ refundAmountCent: 12_000 })
  })
})

describe('the exchange form', () => {
  it('replaces the order with a new one, and shows both numbers', async () => {
    const { user, orderNo } = await openWithOrder()
    await user.click(screen.getByText('换票', { selector: 'span' }))
    // The new ticket starts as the same type and date, which leaves nothing to pay or return.
    await screen.findByText(/平换，无需补退/)
    await user.click(field('新票型'))
    await user.click(await screen.findByText(/^夜游潮音/))
    const difference = await screen.findByText(/退还游客 ¥/)
    await user.click(screen.getByRole('button', { name: '确认换票' }))

    const notice = await screen.findByText(new RegExp(`原订单：${orderNo} → 新订单：`))
    const newOrderNo = /新订单：(\w+)/.exec(notice.textContent!)![1]!
    // The notice has to name the same amount as the form did before confirming, because the seller
    // hands out the cash by it.
    expect(notice.textContent).toContain(difference.textContent!.replace('退还游客 ', '需退还游客现金：'))
    const row = await screen.findByRole('row', { name: new RegExp(newOrderNo) })
    within(row).getByText('已支付')
    expect(await orderApi.detail(orderNo)).toMatchObject({ exchanged: true, statusDesc: '已退款' })
  })

  it('exchanges to another date and a more expensive ticket, with the difference in cash', async () => {
    const { user, orderNo } = await openWithOrder()
    await user.click(screen.getByText('换票', { selector: 'span' }))
    await screen.findByText(/平换，无需补退/)
    await user.clear(field('新游玩日期'))
    await user.paste('2027-03-12')
    // The pause separates the pasted date from the Enter that follows.
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await user.click(field('新票型'))
    await user.click(await screen.findByText(/^景区 \+ 栈道/))
    await screen.findByText('游客补收 ¥216.00')
    await user.clear(field('现金实收'))
    await user.type(field('现金实收'), '216')
    await user.click(screen.getByRole('button', { name: '确认换票' }))
    const notice = await screen.findByText(new RegExp(`原订单：${orderNo} → 新订单：`))
    const newOrderNo = /新订单：(\w+)/.exec(notice.textContent!)![1]!
    // The new order costs the ¥120 already paid plus the ¥216 collected: 336, or 33,600 cents for
    // two tickets.
    expect(await orderApi.detail(newOrderNo)).toMatchObject({ bookDate: '2027-03-12', amountCent: 33_600 })
  })

  it('shows the difference to settle even if the response was lost', async () => {
    const { user, network, orderNo } = await openWithOrder()
    await user.click(screen.getByText('换票', { selector: 'span' }))
    await user.click(field('新票型'))
    await user.click(await screen.findByText(/^夜游潮音/))
    await screen.findByText('退还游客 ¥30.00')
    let tries = 0
    // `tries++` is 0 for the first request, whose reply is lost; later requests pass. The notice
    // must still name the new order and the ¥30.00 shown before.
    network.intercept('/api/v1/order/exchange', (pass) => (tries++ ? pass() : loseReply(pass)))
    await user.click(screen.getByRole('button', { name: '确认换票' }))
    await screen.findByText(new RegExp(`原订单：${orderNo} → 新订单：[A-Z]\\d+.*需退还游客现金：¥30.00`))
  })

  it('shows no difference while the selected type is not on sale on the new date', async () => {
    const { user, network } = await openWithOrder()
    await user.click(screen.getByText('换票', { selector: 'span' }))
    await screen.findByText(/平换，无需补退/)
    // Set up after the first list has loaded, so the empty list answers the request for the new
    // date while the old type is still selected.
    network.intercept('/api/v1/ticket-type/list', async () => Response.json({ code: 0, data: [] }))
    await user.clear(field('新游玩日期'))
    await user.paste('2027-03-12')
    await waitAfterScan()
    await user.keyboard('{Enter}')
    await screen.findByText('该日没有这种票，请另选')
    // The old difference has to disappear, since it was worked out for a ticket that can't be sold
    // on that day.
    await waitFor(() => expect(screen.queryByText(/原票退款：/)).toBeNull())
  })
})
