/*
 * Sells goods and a ticket in the shop of one tenant and checks how the platform's sums change.
 */
import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { EC_ORDER_STATUS_CODES, shopOrders, type ShopLine } from '../ec/orders/shopOrders'
import { platformSums } from './platformSums'

it('leaves tickets and refunded goods out of the shop revenue', () => {
  const { world } = createDemoService({ password: () => 'word' })
  const sums = () => platformSums(world.platform)
  // The test compares differences, so it doesn't depend on the sums that the service starts with.
  const before = sums()
  const lamps = { productName: '竹编灯', categoryCode: 'SOUVENIR', paidCent: 4500 } as ShopLine
  const ticket = { productName: '成人票', ticketOrder: 'M1', paidCent: 12_000 } as ShopLine
  const sell = (orderNo: string, status: number, lines: ShopLine[]) =>
    shopOrders(world.tenant(2)).add({ orderNo, status, lines, payTime: world.clock.now() })
  sell('EC1', EC_ORDER_STATUS_CODES.done, [lamps])
  sell('EC2', EC_ORDER_STATUS_CODES.refunded, [{ ...lamps, refundTime: world.clock.now() }])
  sell('EC3', EC_ORDER_STATUS_CODES.toUse, [ticket, lamps])

  const after = sums()
  // EC1 and EC3 add 4500 each for the lamps. The refunded 4500 of EC2 and the 12,000 for the
  // ticket in EC3 stay out.
  expect(after.ecRevenueCent! - before.ecRevenueCent!).toBe(9000)
  // The orders are paid now, so they count towards the last point of the trend.
  expect(after.ecRevenueTrend!.at(-1)!.value - before.ecRevenueTrend!.at(-1)!.value).toBe(9000)
  expect(after.ticketRevenueCent).toBe(before.ticketRevenueCent)
})
