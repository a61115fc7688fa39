/*
 * Ships a parcel from the logistics page and queries its tracking data. The shared open function
 * picks an order that is still to be shipped and returns it with a helper that fills in and sends
 * the form, so tests can compare the page with the order's own lines. The tracking tests replace
 * the response instead, to cover incomplete data and answers that arrive after the order number
 * was edited.
 */
import { expect, it } from 'vitest'
import { stateOf } from '#demo/ec/orders/orderState'
import { shopOrders } from '#demo/ec/orders/shopOrders'
import { loseReply, openClient, screen, waitFor } from '#testing'

const TO_SHIP = 2

async function open() {
  const opened = await openClient('/ec/admin/logistics', { as: 'manager', now: '2027-03-10 15:00' })
  const park = opened.service.world.tenant(1)
  // The status is computed from the order by stateOf, so it cannot be matched as a plain field of
  // the record.
  const [order] = shopOrders(park).where((one) => stateOf(park, one).status === TO_SHIP)
  await screen.findByText('HAXING')

  // Types into the fields without clearing them, so it fits an empty form only. A test that
  // corrects a value afterwards has to clear that field itself.
  async function ship(trackingNo: string): Promise<void> {
    const { user } = opened
    await user.type(screen.getByPlaceholderText('电商订单号'), order!.orderNo)
    await user.click(screen.getByLabelText('物流公司'))
    await user.click(await screen.findByRole('option', { name: '海星速运' }))
    await user.type(screen.getByPlaceholderText('快递运单号'), trackingNo)
    await user.type(screen.getByPlaceholderText('收货人姓名'), '周静')
    await user.type(screen.getByPlaceholderText('收货人电话'), '13800001111')
    await user.click(screen.getByText('确认发货'))
  }
  return { ...opened, order: order!, ship }
}

it('ships a parcel to the address of the order, and fills in the tracking query', async () => {
  const { user, order, network, ship } = await open()
  await user.click(screen.getByText('确认发货'))
  await screen.findByText('请选择物流公司')
  expect(network.calls.some((call) => call.endsWith('/ship'))).toBe(false)

  // The slash is refused by the form. The other fields keep their contents, so only the tracking
  // number has to be replaced below.
  await ship('HX/1')
  await screen.findByText(/^运单号只能是/)

  await user.clear(screen.getByPlaceholderText('快递运单号'))
  await user.type(screen.getByPlaceholderText('快递运单号'), 'HX1001')
  await user.click(screen.getByText('确认发货'))
  await screen.findByText('发货成功')
  const { name, phone, address } = order.lines[0]!.parcel!.receiver!
  // Name and phone come from the form, while the address, which was not entered there, is taken
  // from the order.
  expect([name, phone, address]).toEqual(['周静', '13800001111', order.receiver!.address])
  await waitFor(() => expect(screen.getByPlaceholderText<HTMLInputElement>('快递运单号').value).toBe(''))
  // Emptying the form after a success must not set off its "required" messages.
  expect(screen.queryByText('请输入订单号')).toBeNull()

  const trackingInput = screen.getByPlaceholderText<HTMLInputElement>('输入订单号查询物流轨迹')
  expect(trackingInput.value).toBe(order.orderNo)
  // The order number is copied into the query field, but nothing is looked up until Enter is
  // pressed.
  expect(screen.queryByText('已揽收')).toBeNull()
  await user.type(trackingInput, '{Enter}')
  await screen.findByText('物流公司：海星速运 · 运单号：HX1001')
})

it('finds a parcel by its tracking number after a lost response, even if the order has unused items', async () => {
  const { order, network, ship } = await open()
  // The extra line is not a parcel, so the order as a whole may still look unfinished after
  // shipping. The page has to recognise its own parcel by the tracking number.
  order.lines.push({ ...order.lines[0]!, detailId: 2, categoryCode: 'TOUR' })
  network.intercept('/api/v1/ec/logistics/ship', loseReply)
  await ship('HX1001')
  await screen.findByText('发货成功')
})

// In the first case the order number is shown because there is no tracking number, and the state
// is shown as received. In the second there is neither number nor state, so a dash and the default
// state appear, and the text of the entry comes from its context field.
it.each([
  [{ state: '清关中', orderNo: 'EC1' }, '清关中', '物流公司：— · 运单号：EC1', '暂无轨迹信息'],
  [
    { list: [{ acceptTime: '2027-03-01', context: '在路上' }] },
    '运输中',
    '物流公司：— · 运单号：—',
    '在路上',
  ],
])('shows the tracking data %j', async (data, state, parcel, text) => {
  const { user, network } = await open()
  network.intercept('/api/v1/ec/logistics/track', async () => Response.json({ code: 0, data }))
  await user.type(screen.getByPlaceholderText('输入订单号查询物流轨迹'), 'EC1{Enter}')
  await screen.findByText(parcel)
  screen.getByText(state)
  screen.getByText(text)
})

it('shows no tracking data under another order number', async () => {
  const { user, network } = await open()
  let respond = () => {}
  const restore = network.intercept('/api/v1/ec/logistics/track', async () => {
    // Holds the response back until the test calls respond, which does nothing before the request
    // has arrived here.
    await new Promise<void>((resolve) => (respond = resolve))
    return Response.json({ code: 0, data: { trackingNo: 'HX1' } })
  })
  const trackingInput = screen.getByPlaceholderText('输入订单号查询物流轨迹')
  await user.type(trackingInput, 'EC1{Enter}')
  // The field now reads EC12 while the answer for EC1 is still on its way.
  await user.type(trackingInput, '2')
  respond()
  // Without this wait the check below could pass simply because the late response had not been
  // handled yet.
  await network.answered()
  expect(screen.queryByText(/运单号：HX1/)).toBeNull()

  restore()
  network.intercept('/api/v1/ec/logistics/track', async () =>
    Response.json({ code: 0, data: { trackingNo: 'HX2' } }),
  )
  await user.type(trackingInput, '{Enter}')
  await screen.findByText(/运单号：HX2/)
  // The field becomes EC123, and the result for EC12 must vanish at once, without a new query.
  await user.type(trackingInput, '3')
  expect(screen.queryByText(/运单号：HX2/)).toBeNull()
})
