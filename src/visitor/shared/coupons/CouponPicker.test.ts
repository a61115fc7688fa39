import { it } from 'vitest'
import { openClient, screen } from '#testing'
import { ecCouponApi } from '@/core/api/ec/visitors'
import { writeVisitorCart } from '@/visitor/shared/cart'

it.each([
  ['it has checked the order again', true],
  ['its check is still under way', false],
])('takes off what the coupon is worth now, when the price changes and %s', async (_case, isChecked) => {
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
  let tellPrice = () => {}
  network.intercept('/api/v1/ec/product/101/sku', async (pass) => {
    await new Promise<void>((resolve) => (tellPrice = resolve))
    return pass()
  })
  await router.push('/ec/h5/cart')
  const press = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }))

  await press(/选择优惠券/)
  await press(/门票九折/)
  await press(/已减 ¥5.00/)
  if (!isChecked) network.intercept('/api/v1/ec/coupon/usable', () => new Promise(() => {}))
  tellPrice()
  if (isChecked) await screen.findByText('-¥12.00')
  else await screen.findByText('¥115.00')
  await press('完成')
  await screen.findByRole('button', { name: /已减 ¥12.00/ })
  screen.getByText('¥108.00')
})
