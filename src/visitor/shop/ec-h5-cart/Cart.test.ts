/*
 * Drives the real cart page against the demo service, and compares what the visitor sees with the
 * stored cart and the orders that the service holds. The tests start from one line of fridge
 * magnets, written to storage before the page opens. They then disturb the normal course: with
 * changes from another tab, an expired coupon, lost or late replies, and a visitor who leaves too
 * early. Helpers that change the cart as another tab would must also dispatch the storage event,
 * or the page doesn't notice.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { heldCoupons } from '#demo/ec/coupons/couponBook'
import { skus } from '#demo/ec/products/productBook'
import { shopOrders } from '#demo/ec/orders/shopOrders'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { ecOrderApi } from '@/core/api/ec/orders'
import { EC_ORDER_STATUS_CODES } from '@/core/records/ec/orders'
import { addToCart, readVisitorCart, writeVisitorCart, type VisitorCartLine } from '@/visitor/shared/cart'

/** User id of tourist01. */
const VISITOR = 9
/**
 * Three pieces at 22 cost 66, which is enough for the coupon with its minimum of 50. Two pieces
 * cost 44 and are not. The tests of the coupon depend on these numbers. The SKU id 0 is a filler
 * that openCart replaces.
 */
const fridgeMagnet: VisitorCartLine = {
  productId: 6,
  skuId: 0,
  name: '潮汐冰箱贴',
  coverImage: '',
  spec: '单枚',
  price: 22,
  categoryCode: 'SOUVENIR',
  merchantId: 2,
  merchantName: '',
  quantity: 3,
}

const button = (name: string | RegExp) => screen.findByRole('button', { name })
/**
 * Takes the SKU id from the demo data of the product, because updatePrices gives a line with an
 * unknown SKU a stock of 0 and deselects it.
 */
const openCart = (line: VisitorCartLine) =>
  openClient('/ec/h5/cart', {
    as: 'tourist01',
    prepare: ({ service }) => {
      const sku = skus(service.world.tenant(DEMO_TENANT_ID)).where(
        (one) => one.productId === line.productId,
      )[0]!
      writeVisitorCart([{ ...line, skuId: sku.skuId }])
    },
  })

async function chooseCoupon(user: Awaited<ReturnType<typeof openCart>>['user']) {
  await user.click(await button(/优惠券/))
  await user.click(await button(/新客立减/))
  // Waits until the discount shows, so that the next step of a test starts with the coupon
  // applied.
  await button(/已减 ¥10.00/)
}

it('the cart page shows the current price and stock of its lines', async () => {
  // Price and quantity differ on purpose from the 22 and the 400 pieces that the service reports.
  const { user } = await openCart({ ...fridgeMagnet, price: 19, quantity: 500 })
  const line = within(await screen.findByRole('region', { name: '潮汐冰箱贴' }))
  await line.findByText('¥22.00')
  await line.findByText('仅剩 400 件')
  await user.click(line.getByLabelText('减少'))
  // One step down from 500 would be 499 and still too many. The warning goes away only because the
  // change also brings the quantity down to the limit.
  expect(line.queryByText('仅剩 400 件')).toBeNull()
  // The stock belongs to the page only. In storage it would be outdated at the next visit.
  expect(readVisitorCart()[0]).not.toHaveProperty('stock')
})

it('the cart page removes a coupon with a message when the order is too small for it', async () => {
  const { user } = await openCart(fridgeMagnet)
  await chooseCoupon(user)
  await user.click(await button('减少'))
  await screen.findByText('已取消用券：未满 50 元')
  await screen.findByText('¥44.00')
  expect(readVisitorCart()).toMatchObject([{ quantity: 2 }])
})

it('the cart page keeps its lines and the selection when the coupon has expired meanwhile', async () => {
  const { user, service } = await openCart(fridgeMagnet)
  await chooseCoupon(user)
  const park = service.world.tenant(DEMO_TENANT_ID)
  // Expires the coupon behind the back of the page, which still has it selected. Only the order
  // request can find out.
  for (const coupon of heldCoupons(park).all()) coupon.expiresAt = 0
  await user.click(await button('结算'))
  await screen.findByText('优惠券不可用：该券已过期')
  expect(readVisitorCart()).toHaveLength(1)
  // The refusal must leave neither an order nor an emptied cart behind.
  expect(shopOrders(park).where(({ userId }) => userId === VISITOR)).toEqual([])

  // The dialog checks the coupons again, and removes the expired one.
  await user.click(await button(/优惠券/))
  await screen.findByText('本单暂无可用优惠券')
  await screen.findByText('¥66.00')
})

it('the cart page shows changes from another tab at once, and keeps the selection', async () => {
  const { user } = await openCart(fridgeMagnet)
  await user.click(await screen.findByRole('checkbox', { name: '选择潮汐冰箱贴' }))
  // Read back from storage because it has the real SKU id. The constant with its id 0 would become
  // a line of its own instead of adding to this one.
  const [magnet] = readVisitorCart()
  addToCart({ ...fridgeMagnet, productId: 5, name: '海盐手工皂' })
  addToCart(magnet!)
  // Browsers send this event only to the other tabs, never to the one that wrote, so the test has
  // to dispatch it.
  window.dispatchEvent(new StorageEvent('storage', { key: 'ec_cart' }))
  const line = within(await screen.findByRole('region', { name: '潮汐冰箱贴' }))
  await user.click(line.getByLabelText('减少'))
  // 3 pieces and 3 from the other tab make 6, and the click lowers them to 5. A page that had
  // missed the change would write 2.
  expect(readVisitorCart()).toMatchObject([{ quantity: 5 }, { productId: 5 }])
  expect(line.getByRole('checkbox')).toHaveProperty('checked', false)
})

it('the cart page keeps what another tab adds while an order is sent or a question is open', async () => {
  const { user, network } = await openCart(fridgeMagnet)
  const [magnet] = readVisitorCart()
  const addElsewhere = (line: VisitorCartLine) => {
    addToCart(line)
    window.dispatchEvent(new StorageEvent('storage', { key: 'ec_cart' }))
  }
  network.intercept('/api/v1/ec/order/create', async (pass) => {
    // Adds 2 pieces after the page has sent its order and before the service sees it.
    addElsewhere({ ...magnet!, quantity: 2 })
    return pass()
  })
  await user.click(await button('删除潮汐冰箱贴'))
  // Arrives while the question is open. The confirmation may remove the magnets only, not write
  // back the list from before the question.
  addElsewhere({ ...fridgeMagnet, productId: 5, name: '海盐手工皂' })
  await user.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '确定' }))
  await waitFor(() => expect(readVisitorCart()).toMatchObject([{ productId: 5 }]))

  writeVisitorCart([])
  addElsewhere(magnet!)
  await user.click(await button('结算'))
  // The cart held 3 pieces when the order was sent and 5 when the reply came. Only the 3 ordered
  // ones are taken off, which leaves 2.
  await waitFor(() => expect(readVisitorCart()).toMatchObject([{ productId: 6, quantity: 2 }]))
})

it('the cart page lowers a quantity above the limit at the next change', async () => {
  const { user } = await openCart({ ...fridgeMagnet, quantity: 103 })
  await user.click(await button('增加'))
  // Even a click on the button for more lowers the quantity here, from 103 to the limit of 99.
  expect(readVisitorCart()).toMatchObject([{ quantity: 99 }])
})

it('the cart page removes a line after a confirmation', async () => {
  const { user } = await openCart(fridgeMagnet)
  await user.click(await button('删除潮汐冰箱贴'))
  await user.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '取消' }))
  expect(readVisitorCart()).toHaveLength(1)
  // The cancelled dialog has to be gone first, or the next search for a dialog could find the old
  // one.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await user.click(await button('删除潮汐冰箱贴'))
  await user.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '确定' }))
  await screen.findByText('购物车还是空的')
  expect(readVisitorCart()).toEqual([])
})

it('the cart page removes the ordered lines when the first reply was lost', async () => {
  const { user, network, router } = await openCart(fridgeMagnet)
  const undo = network.intercept('/api/v1/ec/order/create', (pass) => {
    // Only the first request loses its reply. The repeated one, which the page sends without
    // another click, gets through.
    undo()
    return loseReply(pass)
  })
  await user.click(await button('结算'))
  await waitFor(() => expect(router.currentRoute.value.path).toMatch(/^\/ec\/h5\/pay\//))
  expect(readVisitorCart()).toEqual([])
})

it('the cart page sends no second request after a long wait, and the next click finds the first order', async () => {
  const { user, network, router, service } = await openCart(fridgeMagnet)
  const orders = () => shopOrders(service.world.tenant(DEMO_TENANT_ID)).where(() => true).length
  const ordersBefore = orders()
  const reconnect = network.intercept('/api/v1/ec/order/create', (pass) => {
    // Lets the clock jump by 30 seconds during the request, so that the page takes the failure for
    // the end of a long wait and doesn't repeat the request by itself.
    const later = performance.now() + 30_000
    const clock = vi.spyOn(performance, 'now').mockReturnValue(later)
    onTestFinished(() => clock.mockRestore())
    return loseReply(pass)
  })
  await user.click(await button('结算'))
  await screen.findByText(/^无法连接到服务/)
  expect(network.calls.filter((call) => call.includes('order/create'))).toHaveLength(1)

  reconnect()
  // Leaves the page and comes back, so the link to the first order must not depend on the visitor
  // staying here.
  await router.push('/ec/h5/mine')
  await router.push('/ec/h5/cart')
  await user.click(await button('结算'))
  await waitFor(() => expect(router.currentRoute.value.path).toMatch(/^\/ec\/h5\/pay\//))
  // One more order in all, although two clicks have sent a request: the second one led to the
  // order of the first.
  expect(orders()).toBe(ordersBefore + 1)
})

it('the cart page makes a new order if the one without a reply was cancelled meanwhile', async () => {
  const { user, network, router, service } = await openCart(fridgeMagnet)
  const reconnect = network.intercept('/api/v1/ec/order/create', loseReply)
  await user.click(await button('结算'))
  await screen.findByText(/^无法连接到服务/)
  reconnect()
  const [first] = shopOrders(service.world.tenant(DEMO_TENANT_ID)).where(({ userId }) => userId === VISITOR)
  // The order exists in the service although its reply was lost. Once it is cancelled, the next
  // click must not lead back to it, which the unpaid status below proves.
  await ecOrderApi.cancel(first!.orderNo)
  await user.click(await button('结算'))
  await waitFor(() => expect(router.currentRoute.value.path).toMatch(/^\/ec\/h5\/pay\//))
  const { status } = await ecOrderApi.detail(String(router.currentRoute.value.params.orderNo))
  expect(status).toBe(EC_ORDER_STATUS_CODES.unpaid)
})

it('the cart page keeps a coupon when its refusal for an earlier quantity arrives late', async () => {
  const { user, network } = await openCart(fridgeMagnet)
  await chooseCoupon(user)
  let sendReply = () => {}
  const undo = network.intercept('/api/v1/ec/coupon/', async (pass) => {
    // Holds back the first coupon check only. The check for the restored quantity has to be
    // answered before it.
    undo()
    const refusal = await pass()
    await new Promise<void>((resolve) => (sendReply = resolve))
    return refusal
  })
  await user.click(await button('减少'))
  await network.answered()
  await user.click(await button('增加'))
  await network.answered()
  // The refusal was made for 2 pieces, or 44, but the cart has 3 again, or 66. It is outdated and
  // must not remove the coupon.
  sendReply()
  await network.answered()
  await button(/已减 ¥10.00/)
})

it.each([
  ['marks a product that no longer exists', true],
  ['still offers a product whose stock fails to load', false],
])('the cart page %s', async (_what, isDeleted) => {
  const { network } = await openClient('/ec/h5/cart', {
    prepare: (client) => {
      writeVisitorCart([fridgeMagnet])
      // A refusal by the service counts as an empty list of SKUs, so the stock becomes 0 and the
      // line is deselected. A failed connection leaves the line as it was, selected and with
      // unknown stock.
      client.network.intercept('/api/v1/ec/product/6/sku', async () => {
        if (isDeleted) return Response.json({ code: 1001, message: '商品不存在' })
        throw new TypeError('no connection')
      })
    },
  })
  const checkbox = await screen.findByRole('checkbox', { name: '选择潮汐冰箱贴' })
  await network.answered()
  expect(checkbox).toHaveProperty('disabled', isDeleted)
  expect(checkbox).toHaveProperty('checked', !isDeleted)
})

it('the cart page opens no cashier when the visitor has gone to another page before the reply', async () => {
  const { user, network, router } = await openCart(fridgeMagnet)
  let sendReply = () => {}
  network.intercept('/api/v1/ec/order/create', async (pass) => {
    // Keeps the order request from reaching the service until the visitor is on the home page.
    await new Promise<void>((resolve) => (sendReply = resolve))
    return pass()
  })
  await user.click(await button('结算'))
  await network.answered()
  await router.push('/ec/h5/home')
  sendReply()
  await screen.findByText('下单成功，请完成支付')
  await network.answered()
  expect(router.currentRoute.value.path).toBe('/ec/h5/home')
  // The ordered lines leave the cart although the cart page is no longer open.
  expect(readVisitorCart()).toEqual([])
})
