/*
 * Sends write requests to a demo service and checks what is refused, what gets stored and what a
 * repeat does. `callAs` signs a user in and returns the service; passing that service to a later
 * `callAs` lets the next user work on the same data. Orders need an open shift, so `sell` may run
 * only after `shiftApi.open`.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { cardApi } from '@/core/api/cards'
import { orderApi } from '@/core/api/orders'
import { refundApi } from '@/core/api/refunds'
import { shiftApi } from '@/core/api/shifts'
import { http } from '@/core/http'
import { ticketTypes } from '../tickets/ticketTypes'

const SENIOR = 3
const CARD = 10
const holder = { name: '李安娜', idNo: '110105199003070025', certType: 'idcard' }

async function sell(ticketTypeId: number, qty: number) {
  const certs = ticketTypeId === CARD ? [holder] : []
  const { orderNo } = await orderApi.create({ ticketTypeId, qty, certs, channel: 'window' })
  const { items } = await orderApi.pay({ orderNo, payMethod: 'cash' })
  return { orderNo, ticketNo: items[0]!.ticketNo }
}

it.each([
  ['a text as the opening cash', 'shift/open', { cashCent: '100' }],
  ['a fraction of a cent as the opening cash', 'shift/open', { cashCent: 99.5 }],
  ['letters as the handover amount', 'shift/close', { handoverCent: 'abc' }],
  ['a negative handover amount', 'shift/close', { handoverCent: -1 }],
  ['a fractional number of tickets', 'order/create', { ticketTypeId: SENIOR, qty: 1.5, channel: 'window' }],
  ['a day that does not exist', 'order/create', { ticketTypeId: SENIOR, qty: 1, bookDate: '2099-02-30' }],
  ['an unknown payment method', 'order/pay', { orderNo: 'W1', payMethod: 'constructor' }],
])('refuses %s', async (_name, path, body) => {
  await callAs('seller01')
  // The case for opening a shift has to start without one. The other cases open it first, so the
  // final check shows that a refused request neither opened nor closed a shift.
  if (path !== 'shift/open') await shiftApi.open()
  await expect(http.post(`/api/v1/${path}`, body)).rejects.toMatchObject({
    msg: expect.stringMatching(/正确|支持/),
  })
  expect(await shiftApi.current()).toMatchObject({ onDuty: path !== 'shift/open' })
})

it('ignores the id and unknown fields in the request when a record is created', async () => {
  const { world } = await callAs('manager')
  const types = ticketTypes(world.tenant(1))
  const { name } = types.get(SENIOR)
  const before = types.all().length
  // The spread also sends the ID of an existing ticket type. If the service used it, that record
  // would be overwritten, which the unchanged name and the grown count rule out.
  await http.post('/api/v1/ticket-type', { ...types.get(SENIOR), name: '研学票', secret: 1 })
  expect(types.get(SENIOR).name).toBe(name)
  expect(types.all()).toHaveLength(before + 1)
  expect(types.all().at(-1)).toMatchObject({ name: '研学票' })
  expect(types.all().at(-1)).not.toHaveProperty('secret')
})

it('moves money only once when a request is repeated with the same idempotency key', async () => {
  const service = await callAs('seller01')
  await shiftApi.open()
  const refunded = await sell(SENIOR, 3)
  const exchanged = await sell(SENIOR, 1)
  const card = await sell(CARD, 1)
  // Equal answers alone don't prove that the work was done once; the cash total checked further
  // down does.
  const twice = async (send: () => Promise<unknown>) => {
    const first = await send()
    expect(await send()).toEqual(first)
  }

  const authPassword = 'leader01-word'
  // Three tickets cost 18,000 cents, so a second refund of 6000 would still be covered and would
  // show up in the total.
  const part = { orderNo: refunded.orderNo, type: 'CUSTOM', amountCent: 6000, authPassword } as const
  await twice(() => refundApi.apply(part, 'refund'))
  const exchange = { orderNo: exchanged.orderNo, newTicketTypeId: 6, payMethod: 'cash' } as const
  await twice(() => orderApi.exchange(exchange, 'exchange'))
  // The refunded order leaves 18,000 - 6000 = 12,000, the exchanged ticket 4500 and the card
  // 19,900. Together that is 36,400, the amount handed over below.
  expect(await shiftApi.current()).toMatchObject({ cashCent: 12_000 + 4500 + 19_900 })

  await callAs('manager', service)
  await shiftApi.open()
  await twice(() => cardApi.refund({ cardNo: card.ticketNo, reason: '买多了' }, 'card'))
  await callAs('seller01', service)
  // The repeat arrives after the shift has ended, so its equal answer has to come from the first
  // request.
  await twice(() => shiftApi.close({ handoverCent: 36_400 }, 'handover'))
})

it('accepts a refused request again with the same idempotency key', async () => {
  await callAs('seller01')
  const sale = { ticketTypeId: SENIOR, qty: 1, certs: [], channel: 'window' }
  // A refusal must not use up the key: the same request with the same key succeeds once the shift
  // is open.
  await expect(orderApi.create(sale, 'sale')).rejects.toThrow('当前未开班')
  await shiftApi.open()
  expect(await orderApi.create(sale, 'sale')).toMatchObject({ totalAmountCent: 6000 })
})
