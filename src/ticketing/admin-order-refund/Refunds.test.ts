/*
 * Tests the refund page: finding a refund by order number, filtering by status and calculating a
 * refundable amount. Each test opens the page first and then files a full refund directly through
 * the API, so the refund appears only once the page asks the service again.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'

const PATH = '/admin/order/refund'

async function refundedOrder(): Promise<string> {
  // The demo data must hold at least one order of status 1.
  const { rows } = await orderApi.page({ pageNo: 1, pageSize: 1, status: 1 })
  const { orderNo } = rows[0]!
  await refundApi.apply({ orderNo, type: 'FULL', reason: '台风停航' })
  return orderNo
}

it('lists refunds with their reason, and links to the order', async () => {
  const { user, router } = await openClient(PATH, { as: 'manager', now: '2027-03-09 10:00' })
  const orderNo = await refundedOrder()
  await user.type(screen.getByPlaceholderText('订单号'), `${orderNo}{Enter}`)
  const row = within((await screen.findByText('台风停航')).closest('tr')!)
  row.getByText('全额退')
  await user.click(row.getByText(orderNo))
  await screen.findByText(`可在订单中心检索 ${orderNo}`)
  expect(router.currentRoute.value.path).toBe('/admin/order/list')
})

it('shows only the refunds of the chosen status', async () => {
  const { user } = await openClient(PATH, { as: 'manager', now: '2027-03-09 10:00' })
  await refundedOrder()
  await user.click(screen.getByLabelText('退票状态', { selector: 'input' }))
  // The refund just filed has not been rejected, so this status must leave the list empty.
  await user.click(await screen.findByText('已驳回'))
  await user.click(screen.getByText('查询'))
  await screen.findByText('暂无退票记录')
})

it('calculates the refundable amount of an order', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager', now: '2027-03-09 10:00' })
  const orderNo = await refundedOrder()
  const field = screen.getByPlaceholderText('输入订单号试算可退金额')
  await user.type(field, '  {Enter}')
  await screen.findByText('请输入订单号')
  await user.type(field, `${orderNo} {Enter}`)
  await screen.findByText('该订单没有可退金额')
  // Exactly one request proves that the blank input sent none and that the trailing space was
  // trimmed.
  expect(network.calls.filter((call) => call.includes('preview'))).toEqual([
    `GET /api/v1/refund/preview?orderNo=${orderNo}`,
  ])

  // Appends to the number already in the field, which makes it an unknown order; the earlier
  // result must disappear.
  await user.type(field, '9{Enter}')
  await screen.findByText('订单不存在')
  expect(screen.queryByText('该订单没有可退金额')).toBeNull()
})
