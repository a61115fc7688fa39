/*
 * Opens the cart with an outdated price of 50 yuan, chooses a coupon for 10% off, and only then
 * lets the current price of 120 yuan arrive. The deduction must grow from 5 to 12 yuan, whether or
 * not the coupons' new check has finished.
 */
import { it } from 'vitest'
import { openClient, screen } from '#testing'
import { ecCouponApi } from '@/core/api/ec/visitors'
import { writeVisitorCart } from '@/visitor/shared/cart'

it.each([
  ['the coupons have been checked again', true],
  ['their check is still running', false],
])('the coupon deducts the sum for the new price when the price changes and %s', async (_case, isChecked) => {
  const { user, router, network } = await openClient('/ec/h5/mine', { as: 'tourist01' })
  const tenPercentOff = (await ecCouponApi.receivable()).find(({ couponType }) => couponType === 'DISCOUNT')!
  await ecCouponApi.receive(tenPercentOff.id)
  const ticket = {
    productId: 101,
    skuId: 101,
    name: '成人票',
    coverImage: '',
    spec: '',
    categoryCode: 'TICKET',
  }
  writeVisitorCart([{ ...ticket, price: 50, merchantId: 1, merchantName: '', quantity: 1 }])
  // Replaced once the price is requested; calling it then releases the reply that is held back.
  let sendPrice = () => {}
  network.intercept('/api/v1/ec/product/101/sku', async (pass) => {
    await new Promise<void>((resolve) => (sendPrice = resolve))
    return pass()
  })
  await router.push('/ec/h5/cart')
  const click = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }))

  await click(/选择优惠券/)
  await click(/门票九折/)
  await click(/已减 ¥5.00/)
  // This promise never settles, so the check after the price change stays open.
  if (!isChecked) network.intercept('/api/v1/ec/coupon/usable', () => new Promise(() => {}))
  sendPrice()
  if (isChecked) await screen.findByText('-¥12.00')
  else await screen.findByText('¥115.00')
  await click('完成')
  await screen.findByRole('button', { name: /已减 ¥12.00/ })
  screen.getByText('¥108.00')
})
