import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { SHOP_STATUS, shopOrders, type ShopLine } from '../ec/orders/shopOrders'
import { platformSums } from './platformSums'

it('counts a ticket that the shop sold once, and nothing that was refunded', () => {
  const { world } = createDemoService({ password: () => 'word' })
  const sums = () => platformSums(world.platform)
  const before = sums()
  const sell = (orderNo: string, status: number, ticketOrders: string[] = []) =>
    shopOrders(world.tenant(2)).add({
      ...{ orderNo, status, ticketOrders, payTime: world.clock.now(), totalCent: 10_000, payCent: 9000 },
      lines: [{ productName: '竹编灯', priceCent: 5000, quantity: 2 } as ShopLine],
    })
  sell('EC1', SHOP_STATUS.done)
  sell('EC2', SHOP_STATUS.refunded)
  sell('EC3', SHOP_STATUS.toUse, ['M1'])

  const after = sums()
  expect(after.ecRevenueCent! - before.ecRevenueCent!).toBe(9000)
  expect(after.ecRevenueTrend!.at(-1)!.value - before.ecRevenueTrend!.at(-1)!.value).toBe(9000)
  expect(after.ticketRevenueCent).toBe(before.ticketRevenueCent)
})
