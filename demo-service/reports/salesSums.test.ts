/*
 * Checks which day and which group sumSales assigns sales, entries and refunds to. `openBook`
 * provides a tenant's scope, a function that adds orders and a clock that the test can move. Sales
 * and entries carry explicit times, while a refund takes its time from the clock, so `setNow` must
 * come before `refundOrder`.
 */
import { expect, it } from 'vitest'
import { createDemoService } from '../index'
import { orderBook, STATUS, type Order } from '../orders/orderBook'
import { refundOrder } from '../refunds/refundBook'
import { byChannel, byDay, byTicketType, daysFrom, sumSales, totalSales, type Group } from './salesSums'

/**
 * The expected sums are exact, so the book may hold no orders but those of the test.
 */
const UNSEEDED_TENANT = 77
/**
 * Without a zone the text is read as local time, as the limits in daysFrom are. The days therefore
 * match in any time zone.
 */
const timeOf = (time: string) => new Date(`2027-${time}`).getTime()

function openBook() {
  let now = timeOf('03-01T09:00')
  const scope = createDemoService({ now: () => now }).world.tenant(UNSEEDED_TENANT)
  // Adds one ticket for each element of `checkTimes`; `undefined` means not used yet. `fields`
  // come last and replace the defaults. There is no default payTime, so an order without one isn't
  // a sale.
  const sell = (fields: Partial<Order>, checkTimes: Array<number | undefined>): Order =>
    orderBook(scope).add({
      orderNo: `W${orderBook(scope).orders.length}`,
      scenicId: 1,
      ticketTypeId: 1,
      ticketTypeName: '成人票',
      priceCent: 5000,
      amountCent: 5000 * checkTimes.length,
      channel: 'window',
      bookDate: '2027-03-02',
      slot: '',
      buyerName: '',
      buyerPhone: '',
      buyerIdNo: '',
      createTime: now,
      payMethod: 'cash',
      refundedCent: 0,
      status: STATUS.paid,
      tickets: checkTimes.map((checkTime, index) => ({
        ticketNo: `TK${orderBook(scope).orders.length}-${index}`,
        holderName: '',
        holderIdNo: '',
        usedCount: checkTime ? 1 : 0,
        maxUseCount: 1,
        checkTime,
      })),
      ...fields,
    })
  const setNow = (time: number) => {
    now = time
  }
  return { scope, sell, setNow }
}

it('counts sales, refunds and entries on the day on which they happened', () => {
  const { scope, sell, setNow } = openBook()
  // Paid in the last second of a day and used at the very start of the next, which tests both
  // limits of a day.
  const order = sell({ payTime: timeOf('03-01T23:59:59') }, [timeOf('03-02T00:00'), undefined, undefined])
  // Never paid, so it must not appear in any sum.
  sell({ status: STATUS.open }, [undefined])
  setNow(timeOf('03-03T10:00'))
  refundOrder(scope, order, { amountCent: 5000, type: 'CUSTOM', reason: '' })

  const days = sumSales(scope, daysFrom('2027-03-01', '2027-03-03'), byDay)
  // Three tickets for 15000 make the one entry worth 5000. The refund is charged to its own day,
  // whose net amount becomes negative, and the day of the sale keeps its 15000.
  expect(Object.fromEntries(days)).toMatchObject({
    '2027-03-01': { qty: 3, amountCent: 15000, netCent: 15000, checkQty: 0, checkRate: 0 },
    '2027-03-02': { qty: 0, amountCent: 0, checkQty: 1, checkAmountCent: 5000 },
    '2027-03-03': { qty: 0, refundQty: 1, refundCent: 5000, netCent: -5000 },
  })
  expect(totalSales(scope, daysFrom('2027-03-02')).qty).toBe(0)
})

// The numbers are tickets, not orders: the third order below has three.
it.each<[string, Group<string | undefined>, Record<string, number>]>([
  ['channel', byChannel, { window: 2, self: 3 }],
  ['ticket type', byTicketType, { 成人票: 4, 儿童票: 1 }],
  ['payment method', (order) => order.payMethod, { cash: 1, wx: 4 }],
])('groups sales by %s', (_name, group, tickets) => {
  const { scope, sell } = openBook()
  const payTime = timeOf('03-01T12:00')
  sell({ payTime }, [undefined])
  sell({ payTime, payMethod: 'wx', ticketTypeName: '儿童票' }, [undefined])
  sell({ payTime, payMethod: 'wx', channel: 'self' }, [undefined, undefined, undefined])
  const sums = sumSales(scope, daysFrom('2027-03-01'), group)
  expect(Object.fromEntries([...sums].map(([key, { qty }]) => [key, qty]))).toEqual(tickets)
})
