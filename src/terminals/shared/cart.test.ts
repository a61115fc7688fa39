import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { beforeEach, describe, expect, it } from 'vitest'
import { useAuthStore } from '@/core/session/auth'
import { paidIn, unpaidIn, useCartStore, type NewCartLine } from './cart'
import { UNKNOWN } from './sellLine'

const adult: NewCartLine = {
  ticketTypeId: 1,
  name: '成人票',
  priceCent: 500,
  qty: 1,
  needRealname: 1,
  bookDate: '2027-03-09',
  slot: '',
}

beforeEach(() => setActivePinia(createPinia()))

it.each<[string, Partial<NewCartLine>, number]>([
  ['the same type for the same date and slot', {}, 1],
  ['another date', { bookDate: '2027-03-10' }, 2],
  ['another slot', { slot: 'A-08:00-12:00' }, 2],
  ['another type', { ticketTypeId: 2 }, 2],
])('adding %s gives %d line(s)', (_name, fields, count) => {
  const cart = useCartStore()
  const first = cart.add(adult)
  cart.add({ ...adult, ...fields })
  expect(cart.lines).toHaveLength(count)
  expect(first.certs).toHaveLength(first.qty)
  expect(new Set(cart.lines.map(({ key }) => key)).size).toBe(count)
  expect(cart.totalQty).toBe(2)
})

describe('holders follow the tickets', () => {
  it('keeps the first ones when tickets are taken back', () => {
    const cart = useCartStore()
    const line = cart.add({ ...adult, qty: 3 })
    for (const i of [0, 1, 2, 3]) cart.updateCert(line.key, i, { name: `游客${i}` })
    cart.setQty(line.key, 2)
    cart.setQty(line.key, 3)
    expect(line.certs.map(({ name }) => name)).toEqual(['游客0', '游客1', ''])
    cart.clearCerts()
    expect(line.certs.map(({ name }) => name)).toEqual(['', '', ''])
  })

  it.each([0, -2, 'viele', undefined, 1.9])('never goes below one ticket, not with %s', (qty) => {
    const cart = useCartStore()
    const line = cart.add({ ...adult, qty: 2 })
    cart.setQty(line.key, qty)
    expect([line.qty, line.certs.length]).toEqual([1, 1])
  })

  it('counts a real-name line as complete only with every name and number', () => {
    const cart = useCartStore()
    const line = cart.add({ ...adult, qty: 2 })
    cart.add({ ...adult, ticketTypeId: 3, needRealname: 0 })
    cart.updateCert(line.key, 0, { name: '李安', idNo: '110105199003070025' })
    cart.updateCert(line.key, 1, { name: '李宁' })
    expect(cart.incompleteLines).toHaveLength(1)
    cart.updateCert(line.key, 1, { idNo: '1' })
    expect(cart.incompleteLines).toHaveLength(0)
  })
})

it('lets another number of tickets be paid in another way', () => {
  const cart = useCartStore()
  const line = cart.add(adult)
  const payment = { orderNo: 'C1', payMethod: 'wx' as const }
  Object.assign(line, { unknown: true, payment })
  cart.setQty(line.key, 1)
  expect(line).toMatchObject({ unknown: true, payment })
  cart.setQty(line.key, 2)
  expect(line).toMatchObject({ unknown: false, payment: undefined })
})

it('takes no second payment when the number of tickets is changed there and back', () => {
  const cart = useCartStore()
  const line = cart.add({ ...adult, qty: 2 })
  cart.updateCert(line.key, 1, { name: '李宁' })
  const change = () => [1, 2].forEach((qty) => cart.setQty(line.key, qty))
  cart.settle(line, UNKNOWN, 'cash')
  change()
  expect([unpaidIn(cart.due), paidIn(cart.due, 'cash'), line.certs[1]?.name]).toEqual([0, 1000, '李宁'])
  // Once it was refused, the cash has gone back.
  cart.settle(line, { end: 'refused', error: '余票不足' }, 'cash')
  change()
  expect([unpaidIn(cart.due), paidIn(cart.due, 'cash')]).toEqual([1000, 0])
})

it('sells to one customer at a time, and keeps of those who left only what may be paid for', () => {
  const cart = useCartStore()
  const shown = () => cart.due.map(({ name, bookDate }) => `${name} ${bookDate}`)
  cart.add({ ...adult, name: '张家' }).unknown = true
  cart.add({ ...adult, name: '张家被拒', ticketTypeId: 2 })
  cart.nextCustomer()
  cart.add({ ...adult, name: '李家' }).unknown = true
  expect(shown()).toEqual(['李家 2027-03-09'])
  cart.nextCustomer()
  expect(cart.lines.map(({ name }) => name)).toEqual(['张家', '李家'])
  expect(shown()).toEqual(['张家 2027-03-09'])
})

it('adds up in cents', () => {
  const cart = useCartStore()
  expect(cart.totalYuan).toBe('0.00')
  cart.add({ ...adult, qty: 2 })
  cart.add({ ...adult, ticketTypeId: 2, priceCent: 150 })
  expect([cart.totalCent, cart.totalYuan]).toEqual([1150, '11.50'])
})

it('is found again by its seller after the session ended, and by nobody else', async () => {
  const auth = useAuthStore()
  const signIn = async (userId: number) => {
    auth.persist({ token: 't', user: { userId, username: `seller${userId}` } } as never)
    await nextTick()
  }
  await signIn(3)
  const cart = useCartStore()
  cart.add(adult)
  auth.reset()
  await nextTick()
  await signIn(3)
  expect(cart.isEmpty).toBe(false)
  auth.reset()
  await nextTick()
  await signIn(4)
  expect(cart.isEmpty).toBe(true)
})
