/*
 * Checks the list of orders, which mixes shop orders with bookings of other services, and the ways
 * from its cards to other pages. Tests about shop orders create an unpaid one and find its card by
 * the order number, because the same product may appear on several cards. Tests about bookings use
 * the demo data and first narrow the list to one kind of service.
 */
import { describe, expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { ecOrderApi } from '@/core/api/ec/orders'

const DRIED_FISH = 1

async function openOrders() {
  const client = await openClient('/ec/h5/mine', { as: 'tourist01' })
  const { orderNo } = await ecOrderApi.create({
    cartItems: [{ productId: DRIED_FISH, quantity: 1 }],
    productType: 'PHYSICAL',
  })
  // Opens the list only after the order exists, so that its first load contains it.
  await client.router.push('/ec/h5/orders')
  return { ...client, orderNo, cardOf: async (text: string) => within(await cardWith(text)) }
}
/**
 * Climbs from a text to the section around it, which is the card. Searches inside it can't hit the
 * buttons of another order.
 */
const cardWith = async (text: string) => (await screen.findByText(text)).closest('section')!

describe('my orders', () => {
  it('cancels an unpaid order after a confirmation, and keeps the chosen status', async () => {
    const { user, orderNo, cardOf } = await openOrders()
    await user.click(await screen.findByRole('tab', { name: '待支付' }))
    await user.click((await cardOf(orderNo)).getByText('取消'))
    await screen.findByText(`确定取消订单 ${orderNo} 吗？`)
    await user.click(screen.getByText('确定'))

    // The list is still filtered by unpaid orders, so the cancelled one drops out and leaves it
    // empty. It is found again under the tab for all.
    await screen.findByText('该状态下暂无订单')
    await user.click(screen.getByRole('tab', { name: '全部' }))
    ;(await cardOf(orderNo)).getByText('已取消')
  })

  it('keeps the filter when the visitor comes back from an order', async () => {
    const { user, router, orderNo, cardOf } = await openOrders()
    await user.click(await screen.findByRole('tab', { name: '待支付' }))
    await user.click((await cardOf(orderNo)).getByText('黄鱼鲞礼盒'))
    await screen.findByText('商品明细')
    router.back()
    // The filter has to survive the return, not just the list.
    await screen.findByRole('tab', { name: '待支付', selected: true })
    await cardOf(orderNo)
  })

  it('opens an order by a click on its card, and the cashier by its button', async () => {
    const { user, router, orderNo, cardOf } = await openOrders()
    // The button lies inside the card, which is clickable itself. Its click must open the cashier
    // and not the order page as well.
    await user.click((await cardOf(orderNo)).getByText('去支付'))
    await screen.findByText(`订单号 ${orderNo}`)
    await router.push('/ec/h5/orders')
    await user.click((await cardOf(orderNo)).getByText('黄鱼鲞礼盒'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe(`/ec/h5/order/${orderNo}`))
  })

  it('lists the bookings of all services, and filters them by kind', async () => {
    const { user, router } = await openClient('/ec/h5/orders', { as: 'tourist01' })
    await screen.findByText('全部服务')
    // The name of a filter button is the kind followed by its number of bookings, so the pattern
    // checks the start and one digit. It doesn't depend on the exact number.
    for (const kind of ['演出', '交通', '项目预约', '汉服', '导游'])
      await screen.findByRole('button', { name: new RegExp(`^${kind} \\d`) })
    await user.click(screen.getByRole('button', { name: /^交通/ }))
    // A show disappears once the filter for transport has taken effect.
    await waitFor(() => expect(screen.queryByText('渔鼓非遗小剧场')).toBeNull())
    await user.click(await screen.findByText('岩汐索道'))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/my-bookings'))
  })

  it.each([
    ['导游', '/ec/h5/tour-guide'],
    ['汉服', '/ec/h5/hanfu'],
  ])('opens the page of the service for a booking of %s', async (kind, page) => {
    const { user, router } = await openClient('/ec/h5/orders', { as: 'tourist01' })
    await user.click(await screen.findByRole('button', { name: new RegExp(`^${kind} \\d`) }))
    // Without this wait, the first button found below could belong to a booking of another kind.
    await waitFor(() => expect(screen.queryByText('渔鼓非遗小剧场')).toBeNull())
    await user.click((await screen.findAllByText('查看'))[0]!)
    await waitFor(() => expect(router.currentRoute.value.path).toBe(page))
  })

  it('shows a message when a booking has no page', async () => {
    const { user } = await openClient('/ec/h5/orders', {
      as: 'tourist01',
      // The booking below has no address for its details, so pageOf returns undefined and the
      // click can only show a message. void drops the function that intercept returns, as prepare
      // has no use for it.
      prepare: ({ network }) =>
        void network.intercept('/api/v1/ec/my/orders?', async () =>
          Response.json({
            code: 0,
            data: {
              list: [
                {
                  bizType: 'SHOW',
                  orderNo: 'SH1',
                  status: 5,
                  statusText: '已观看',
                  title: '潮音',
                  createTime: '',
                },
              ],
            },
          }),
        ),
    })
    await screen.findByText('已观看')
    await user.click(screen.getByText('查看'))
    await screen.findByText('该订单暂无可跳转的详情页')
  })

  it('shows guests a login button, without loading orders', async () => {
    const { network } = await openClient('/ec/h5/orders')
    await screen.findByText(/登录后查看订单/)
    // The login button alone would not show this: the request could still have been sent and
    // refused.
    expect(network.calls.filter((call) => call.includes('/my/orders'))).toEqual([])
  })
})
