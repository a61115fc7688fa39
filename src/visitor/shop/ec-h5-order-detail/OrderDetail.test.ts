/*
 * Follows an order on its detail page through cancellation, refund, verification and delivery, and
 * checks which address it uses before and after payment. Orders are created and paid directly
 * through the API, so that a test starts at the step it is about. The order page is opened
 * separately, which leaves room to change replies or break the connection first. The clock is
 * fixed because the sale of tickets depends on the time of day.
 */
import { describe, expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'
import { ecOrderApi } from '@/core/api/ec/orders'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { EcOrderCreateRequest } from '@/core/records/ec/orders'

const PARCEL: EcOrderCreateRequest = {
  productType: 'PHYSICAL',
  cartItems: [{ productId: 1, quantity: 1 }],
}
const TICKET: EcOrderCreateRequest = {
  productType: 'TICKET',
  cartItems: [{ productId: 103, quantity: 1 }],
}
/**
 * Keeps the product type of the ticket although a parcel is included. The need for an address
 * therefore can't be judged from the type of the order alone.
 */
const BOTH = { ...TICKET, cartItems: [...PARCEL.cartItems, ...TICKET.cartItems] }
/** In the morning, because tickets for the same day are not sold in the evening. */
const now = '2027-03-09 09:00'

/**
 * Signs in first, because the order is created for the visitor of the open client. The client
 * waits on another page until the test calls open.
 */
async function openOrder(request: EcOrderCreateRequest, { paid = false } = {}) {
  const client = await openClient('/ec/h5/mine', { as: 'tourist01', now })
  const { orderNo } = await ecOrderApi.create(request)
  if (paid) await ecOrderApi.payByMember({ orderNo })
  return { ...client, orderNo, open: () => client.router.push(`/ec/h5/order/${orderNo}`) }
}

describe('an order', () => {
  it('can be cancelled while it is unpaid, also after a failed attempt', async () => {
    const { user, network, open } = await openOrder(PARCEL)
    await open()
    await screen.findByText('取消订单')
    const reconnect = network.disconnect('/api/v1/ec/order')
    await user.click(screen.getByText('取消订单'))
    await user.click(await screen.findByText('确定'))
    await screen.findByText('无法连接到服务，请确认后端已启动')
    // The failed request must not change the status on display, or the visitor could not try
    // again.
    await screen.findByText('待支付')
    reconnect()

    // The first dialog has to close before the second attempt, or its button could be found again.
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    await user.click(screen.getByText('取消订单'))
    await user.click(await screen.findByText('确定'))
    await screen.findByText('订单已取消', { selector: 'section p' })
    expect(screen.queryByText('去支付')).toBeNull()
  })

  it('can be refunded without a reason', async () => {
    const { user, open } = await openOrder(TICKET, { paid: true })
    await open()
    await screen.findByText('核销信息')
    await user.click(screen.getByText('申请退款'))
    const reason = await screen.findByLabelText<HTMLInputElement>('请输入退款原因')
    expect(reason.value).toBe('行程有变，申请退款')
    // Removes the suggested reason, so the refund is requested with an empty one.
    await user.clear(reason)
    await user.click(screen.getByText('提交'))
    await screen.findByText('已退款')
    expect(screen.queryByText('出示核销码')).toBeNull()
  })

  it('shows its verification code and its ticket number', async () => {
    const { user, open, orderNo } = await openOrder(TICKET, { paid: true })
    await open()
    await user.click(await screen.findByText('出示核销码'))
    await screen.findByText('向工作人员出示此核销码')
    expect(screen.getAllByText(orderNo)).toHaveLength(2)
    expect(screen.queryByText('已核销')).toBeNull()
    screen.getByText('票务单号')
    // This piece of path draws a square of 1 by 1 at the origin. It shows that the picture has
    // content and not just a label.
    expect(screen.getByRole('img', { name: '核销码' }).innerHTML).toContain('M0 0h1v1h-1z')
  })

  it('shows the tracking of its parcel, if there is one', async () => {
    const { network, open, router, orderNo } = await openOrder(PARCEL)
    // Changes two fields of the real order, so that the page still gets a complete record. The API
    // calls of this test can't bring the order to the shipped state.
    const shipped = { ...(await ecOrderApi.detail(orderNo)), status: 3, payMethod: 'CASH' }
    network.intercept(`/api/v1/ec/order/${orderNo}`, async () => Response.json({ code: 0, data: shipped }))
    await open()
    // The payment method shows that the changed record has arrived. Without this wait, the missing
    // tracking below would prove nothing.
    await screen.findByText('CASH')
    expect(screen.queryByText('物流跟踪')).toBeNull()

    const traces = [{ timeText: '今天', status: '派送中', desc: '快递员正在路上' }]
    network.intercept('/api/v1/ec/logistics/track', async () =>
      Response.json({ code: 0, data: { companyName: '海岸快运', trackingNo: 'HA1', traces } }),
    )
    // Goes away and back so that the page asks for the tracking again, this time with the new
    // reply.
    await router.push('/ec/h5/mine')
    await open()
    await screen.findByText('派送中')
  })
})

it.each([
  ['pay', PARCEL],
  ['order', PARCEL],
  ['pay', BOTH],
  ['order', BOTH],
])('page "%s" asks for a missing delivery address, and shows it afterwards: %j', async (page, request) => {
  // This visitor has no address yet, unlike the one in the other tests.
  const { user, router } = await openClient('/ec/h5/mine', { as: 'leader01', now })
  const { orderNo } = await ecOrderApi.create(request)
  await router.push(`/ec/h5/${page}/${orderNo}`)
  await user.click(await screen.findByRole('link', { name: '还没有默认收货地址，去设置' }))
  await screen.findByText('还没有收货地址')
  await ecVisitorApi.createAddress({
    receiverName: '李安娜',
    receiverPhone: '13900010008',
    province: '浙江',
    city: '宁波市',
    district: '',
    detailAddress: '潮声路 8 号',
    isDefault: 0,
  })
  // Goes back through the history, as the visitor would. The page has to load the address that was
  // created meanwhile instead of showing its earlier state.
  router.back()
  await screen.findByText('浙江宁波市潮声路 8 号')
})

it('an order keeps the address from before the payment, which the visitor could change until then', async () => {
  const { user, router, orderNo, open } = await openOrder(PARCEL)
  await open()
  await screen.findByText(/百丈东路/)
  await user.click(screen.getByRole('link', { name: '更换 ›' }))
  await user.click(await screen.findByRole('button', { name: '设为默认' }))
  await screen.findByText('已设为默认地址')
  router.back()
  await screen.findByText('商品明细')
  // The unpaid order has taken over the new default address.
  screen.getByText(/崇和路/)

  await ecOrderApi.payByMember({ orderNo })
  const [home] = await ecVisitorApi.addresses()
  // Changes the default again after the payment. From then on the address of the order is fixed,
  // so it must still be the one from before.
  await ecVisitorApi.setDefaultAddress(home!.addressId)
  expect((await ecOrderApi.detail(orderNo)).receiverAddress).toContain('崇和路')
})
