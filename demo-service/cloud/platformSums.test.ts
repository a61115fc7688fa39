import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { SHOP_STATUS, shopOrders, type ShopLine } from '../ec/orders/shopOrders'
import { platformSums } from './platformSums'

it('counts a ticket that the shop sold once, and nothing that was refunded', () => {
  const { world } = createDemoService({ password: () => 'word' })
  const sums = () => platformSums(world.platform)
  const before = sums()
  const lamps = { productName: '竹编灯', categoryCode: 'SOUVENIR', paidCent: 4500 } as ShopLine
  const ticket = { productName: '成人票', ticketOrder: 'M1', paidCent: 12_000 } as ShopLine
  const sell = (orderNo: string, status: number, lines: ShopLine[]) =>
    shopOrders(world.tenant(2)).add({ orderNo, status, lines, payTime: world.clock.now() })
  sell('EC1', SHOP_STATUS.done, [lamps])
  sell('EC2', SHOP_STATUS.refunded, [{ ...lamps, refundTime: world.clock.now() }])
  sell('EC3', SHOP_STATUS.toUse, [ticket, lamps])

  const after = sums()
  expect(after.ecRevenueCent! - before.ecRevenueCent!).toBe(9000)
  expect(after.ecRevenueTrend!.at(-1)!.value - before.ecRevenueTrend!.at(-1)!.value).toBe(9000)
  expect(after.ticketRevenueCent).toBe(before.ticketRevenueCent)
})
