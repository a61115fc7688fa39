/*
 * Drives the product page and the cart the way a visitor does, through the visible names of
 * buttons, links and fields. `openClient` starts on a path, signed in with `as` or as a guest
 * without it, and hands back the router and the demo service. The tests then compare what the
 * screen shows with what was really stored: the order records of the tenant, the footprints and
 * the visitor's cart. Pages load asynchronously, so a step first waits for a text or button of the
 * new page before it acts.
 */
import { expect, it } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { skus } from '#demo/ec/products/productBook'
import { shopOrders } from '#demo/ec/orders/shopOrders'
import type { DemoService } from '#demo/index'
import { openClient, screen, waitFor, within } from '#testing'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import { readVisitorCart } from '@/visitor/shared/cart'

const SEAWEED_CRISPS = '/ec/h5/product/4'
/**
 * Anchored at both ends, so that only the cashier's own path matches, with an order number of "EC"
 * and digits.
 */
const CASHIER = /^\/ec\/h5\/pay\/EC\d+$/

const button = (name: string | RegExp) => screen.findByRole('button', { name })
const park = (service: DemoService) => service.world.tenant(DEMO_TENANT_ID)
/** The orders of tourist01. */
const ordersOf = (service: DemoService) => shopOrders(park(service)).where(({ userId }) => userId === 9)

it('the product page orders a product through the cart with a coupon, and opens the cashier', async () => {
  const { user, router, service } = await openClient('/ec/h5/product/1', { as: 'tourist01' })

  await user.click(await button(/双条礼盒/))
  await user.click(await button('增加'))
  await user.click(await button('加入购物车'))
  // The cart button of the frame, which loads later, may have the same name.
  const [cart] = await screen.findAllByRole('link', { name: '购物车，2 件' })
  await user.click(cart!)

  // Waiting for this button also waits for the cart page. The element is kept, and clicked only
  // after the coupon is chosen.
  const order = await button('结算')
  await user.click(await button(/优惠券/))
  await user.click(await button(/新客立减/))
  // The order must not be sent before the discounted total is there, or it could go out without
  // the coupon.
  await screen.findByText('¥326.00')
  // A double click must still create a single order.
  await user.dblClick(order)

  await waitFor(() => expect(router.currentRoute.value.path).toMatch(CASHIER))
  // An array in `toMatchObject` must also match in length, so this proves that there is exactly
  // one order. 32,600 cents are the ¥326.00 shown before.
  expect(ordersOf(service)).toMatchObject([{ payCent: 32_600, lines: [{ categoryCode: 'FOOD' }] }])
  expect(readVisitorCart()).toEqual([])
})

it('the product page saves one footprint for a signed-in visitor who opens a product twice', async () => {
  const { router } = await openClient('/ec/h5/product/3', { as: 'tourist01' })
  await screen.findByText('烤虾干')
  await router.push('/ec/h5/product/4')
  await screen.findByText('海苔苔条酥')
  await router.push('/ec/h5/product/3')
  await screen.findByText('烤虾干')
  // Product 3 was opened first and last, but is listed once, and at the top. The check is repeated
  // until it passes, because the page shows nothing when a footprint is saved.
  await waitFor(async () =>
    expect((await ecVisitorApi.footprintList()).map(({ title }) => title)).toEqual(['烤虾干', '海苔苔条酥']),
  )
})

it('the cart marks sold-out products, and orders the others', async () => {
  const { user, router, service } = await openClient(SEAWEED_CRISPS, { as: 'tourist01' })
  await user.click(await button('加入购物车'))
  await router.push('/ec/h5/product/3')
  await screen.findByText('烤虾干')
  await user.click(await button('加入购物车'))
  // The stock runs out after the product was put into the cart, so the cart page has to notice it
  // by itself.
  for (const sku of skus(park(service)).where(({ productId }) => productId === 4)) sku.stock = 0

  await router.push('/ec/h5/cart')
  await screen.findByText('已售罄或下架')
  expect(screen.getByRole('checkbox', { name: '选择海苔苔条酥' })).toHaveProperty('disabled', true)
  await user.click(await button('结算'))
  await waitFor(() => expect(router.currentRoute.value.path).toMatch(CASHIER))
  // Only the ordered product leaves the cart. The sold-out one stays.
  expect(readVisitorCart().map(({ name }) => name)).toEqual(['海苔苔条酥'])
})

it('the product page creates one order when the reply is lost and the visitor tries again', async () => {
  const { user, router, service, network } = await openClient('/ec/h5/product/1', { as: 'tourist01' })
  // The request reaches the service, which creates the order, and only then fails for the page.
  // `fetch` also reports a lost connection as a TypeError.
  const restore = network.intercept('/api/v1/ec/order/create', async (pass) => {
    await pass()
    throw new TypeError('the line went down')
  })
  await user.click(await button('立即购买'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  expect(ordersOf(service)).toHaveLength(1)
  // From here on replies arrive again, so the second click can lead to the cashier.
  restore()
  await user.click(await button('立即购买'))
  await waitFor(() => expect(router.currentRoute.value.path).toMatch(CASHIER))
  // Still one order: the second try must end at the order that the first one created.
  expect(ordersOf(service)).toHaveLength(1)
})

it('the product page limits the quantity to the stock of the SKU', async () => {
  const { user } = await openClient('/ec/h5/product/8', {
    prepare: ({ service }) => {
      // Relies on the order of the records: the weekday SKU comes before the weekend one.
      const [weekday, weekend] = skus(park(service)).where(({ productId }) => productId === 8)
      Object.assign(weekday!, { stock: 5 })
      Object.assign(weekend!, { stock: 2 })
    },
  })
  const quantity = within(await screen.findByRole('group', { name: '购买数量' })).getByRole('textbox')
  await user.clear(quantity)
  // Tab leaves the field, and the 9 becomes the 5 in stock.
  await user.type(quantity, '9{Tab}')
  expect(quantity).toHaveProperty('value', '5')
  await user.click(await button(/周末一晚/))
  // The quantity of 5 is now above the stock of the new SKU, and must drop to 2 without further
  // typing.
  await waitFor(() => expect(quantity).toHaveProperty('value', '2'))
})

it('the product page leads a guest to the login page for an order, but not for the cart', async () => {
  const { user, router } = await openClient('/ec/h5/product/1')
  await user.click(await button('加入购物车'))
  expect(readVisitorCart()).toHaveLength(1)
  await user.click(await button('立即购买'))
  // The login address carries the path of the product page along. Adding to the cart before it
  // needed no account.
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/h5?redirect=/ec/h5/product/1'))
})

it('the product page shows a message when the product no longer exists', async () => {
  await openClient('/ec/h5/product/999')
  await screen.findByText('商品不存在或已下架')
  // `queryByRole` returns null for a missing button, where `getByRole` would throw.
  expect(screen.queryByRole('button', { name: '加入购物车' })).toBeNull()
})
