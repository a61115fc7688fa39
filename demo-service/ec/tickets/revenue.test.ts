import { expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { createOrder, payOrder } from '../../orders/ticketSales'
import { SHOP_STATUS, shopOrders, type ShopLine } from '../orders/shopOrders'
import { compareRevenue } from './revenue'

it('counts a ticket that the shop sold once, beside what was bought with it', () => {
  const scope = createDemoService({ password: () => 'word' }).world.tenant(1)
  const today = scope.day()
  const before = compareRevenue(scope, today, today).summary!
  const ticket = createOrder(scope, { ticketTypeId: 8, qty: 1, channel: 'self' }, null)
  payOrder(scope, ticket.orderNo, 'wx')
  shopOrders(scope).add({
    orderNo: 'EC1',
    status: SHOP_STATUS.toUse,
    createTime: scope.now(),
    payTime: scope.now(),
    payCent: ticket.amountCent + 4500,
    deduction: { principalCent: 2000, giftCent: 0, pointUsed: 0 },
    ticketOrders: [ticket.orderNo],
    lines: [
      { categoryCode: 'TICKET', paidCent: ticket.amountCent },
      { categoryCode: 'SOUVENIR', paidCent: 4500 },
    ] as ShopLine[],
  })

  const after = compareRevenue(scope, today, today).summary!
  const risen = (field: 'ticketAmountYuan' | 'ecAmountYuan' | 'totalAmountYuan') =>
    Math.round(100 * (Number(after[field]) - Number(before[field])))
  expect(risen('ticketAmountYuan')).toBe(ticket.amountCent)
  expect(risen('ecAmountYuan')).toBe(4500)
  expect(risen('totalAmountYuan')).toBe(ticket.amountCent + 4500)
})
