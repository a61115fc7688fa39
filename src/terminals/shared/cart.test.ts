/*
 * Tests the cart store on its own, without a page: merging lines, ticket holders, changed
 * quantities, customers and users. Many cases concern lines with an unknown result, which may be
 * paid already and so must be neither lost nor charged again. The tests work on the line that
 * `add` returns, which is the store's own reactive object and shows later changes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { beforeEach, describe, expect, it } from 'vitest'
import { useAuthStore } from '@/core/session/auth'
import { paidSumOf, unpaidSumOf, useCartStore, type NewCartLine } from './cart'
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

// Each test gets a new store. The counter for line keys lives in the module and runs on, so tests
// compare keys but don't expect certain values.
beforeEach(() => setActivePinia(createPinia()))

it.each<[string, Partial<NewCartLine>, number]>([
  ['the same type for the same date and slot', {}, 1],
  ['another date', { bookDate: '2027-03-10' }, 2],
  ['another slot', { slot: 'A-08:00-12:00' }, 2],
  ['another type', { ticketTypeId: 2 }, 2],
])('adding %s results in %d line(s)', (_name, fields, count) => {
  const cart = useCartStore()
  const first = cart.add(adult)
  cart.add({ ...adult, ...fields })
  expect(cart.lines).toHaveLength(count)
  // When the second ticket joins the first line, its quantity becomes 2 and a second blank holder
  // must be added.
  expect(first.certs).toHaveLength(first.qty)
  expect(new Set(cart.lines.map(({ key }) => key)).size).toBe(count)
  expect(cart.totalQty).toBe(2)
})

describe('the holders of a line', () => {
  it('are removed from the end when the quantity is reduced', () => {
    const cart = useCartStore()
    const line = cart.add({ ...adult, qty: 3 })
    // Index 3 is beyond the three holders, and `updateCert` ignores it.
    for (const i of [0, 1, 2, 3]) cart.updateCert(line.key, i, { name: `游客${i}` })
    cart.setQty(line.key, 2)
    // The third holder comes back blank: the result was not unknown, so no copy of the line was
    // kept.
    cart.setQty(line.key, 3)
    expect(line.certs.map(({ name }) => name)).toEqual(['游客0', '游客1', ''])
    cart.clearCerts()
    expect(line.certs.map(({ name }) => name)).toEqual(['', '', ''])
  })

  // Zero and text that is no number fall back to 1, -2 is raised to 1, and 1.9 is cut to 1.
  it.each([0, -2, 'viele', undefined, 1.9])('are reduced to one for the quantity %s', (qty) => {
    const cart = useCartStore()
    const line = cart.add({ ...adult, qty: 2 })
    cart.setQty(line.key, qty)
    expect([line.qty, line.certs.length]).toEqual([1, 1])
  })

  it('are complete on a real-name line only when each has a name and an ID number', () => {
    const cart = useCartStore()
    const line = cart.add({ ...adult, qty: 2 })
    // This line has a blank holder but needs no names, so it must not count as incomplete.
    cart.add({ ...adult, ticketTypeId: 3, needRealname: 0 })
    cart.updateCert(line.key, 0, { name: '李安', idNo: '110105199003070025' })
    cart.updateCert(line.key, 1, { name: '李宁' })
    expect(cart.incompleteLines).toHaveLength(1)
    // Only the given field is changed, so the name stays. Any ID number that isn't empty is enough
    // here.
    cart.updateCert(line.key, 1, { idNo: '1' })
    expect(cart.incompleteLines).toHaveLength(0)
  })
})

it('setQty clears an unconfirmed payment only when the quantity really changes', () => {
  const cart = useCartStore()
  const line = cart.add(adult)
  const payment = { orderNo: 'C1', payMethod: 'wx' as const }
  Object.assign(line, { unknown: true, payment })
  // The line has this quantity already, so the payment must survive. A retry has to send exactly
  // the same request.
  cart.setQty(line.key, 1)
  expect(line).toMatchObject({ unknown: true, payment })
  cart.setQty(line.key, 2)
  expect(line).toMatchObject({ unknown: false, payment: undefined })
})

it('setQty restores an unconfirmed payment when the quantity is changed back', () => {
  const cart = useCartStore()
  const line = cart.add({ ...adult, qty: 2 })
  cart.updateCert(line.key, 1, { name: '李宁' })
  // Going from 2 to 1 saves a copy of the unknown line. Going back to 2 finds the copy with that
  // quantity and restores it, holders included.
  const change = () => [1, 2].forEach((qty) => cart.setQty(line.key, qty))
  cart.settle(line, UNKNOWN, 'cash')
  change()
  // The restored line is unknown again: nothing is left to pay, and 2 × 500 cents count as cash in
  // the till.
  expect([
    unpaidSumOf(cart.checkoutLines),
    paidSumOf(cart.checkoutLines, 'cash'),
    line.certs[1]?.name,
  ]).toEqual([0, 1000, '李宁'])
  // After a refusal the cash was returned, so nothing is restored.
  cart.settle(line, { status: 'refused', error: '余票不足' }, 'cash')
  change()
  expect([unpaidSumOf(cart.checkoutLines), paidSumOf(cart.checkoutLines, 'cash')]).toEqual([1000, 0])
})

it('the cart checks out one customer at a time, and keeps only lines with an unknown result for those who left', () => {
  const cart = useCartStore()
  const shown = () => cart.checkoutLines.map(({ name, bookDate }) => `${name} ${bookDate}`)
  // All lines in this test have the same date. The unknown result is what lets this one outlive
  // its customer.
  cart.add({ ...adult, name: '张家' }).unknown = true
  cart.add({ ...adult, name: '张家被拒', ticketTypeId: 2 })
  cart.nextCustomer()
  // Same type, date and slot as the first line, but another customer, so it must not be merged.
  cart.add({ ...adult, name: '李家' }).unknown = true
  expect(shown()).toEqual(['李家 2027-03-09'])
  cart.nextCustomer()
  expect(cart.lines.map(({ name }) => name)).toEqual(['张家', '李家'])
  // The third customer has no lines, so the checkout falls back to the first customer who left,
  // and not to both together.
  expect(shown()).toEqual(['张家 2027-03-09'])
})

it('the cart calculates the total in cents', () => {
  const cart = useCartStore()
  expect(cart.totalYuan).toBe('0.00')
  cart.add({ ...adult, qty: 2 })
  cart.add({ ...adult, ticketTypeId: 2, priceCent: 150 })
  // 2 × 500 + 150 = 1150 cents.
  expect([cart.totalCent, cart.totalYuan]).toEqual([1150, '11.50'])
})

it('the cart stays when the same seller signs in again, and is cleared for another one', async () => {
  const auth = useAuthStore()
  const signIn = async (userId: number) => {
    auth.persist({ token: 't', user: { userId, username: `seller${userId}` } } as never)
    // The watcher of the user id runs only after a tick. Without the wait, a sign-out and the next
    // sign-in could look like no change.
    await nextTick()
  }
  // Must come before the store is created, which takes the current user as the cart's owner.
  await signIn(3)
  const cart = useCartStore()
  cart.add(adult)
  // The user id becomes null, which the watcher skips: seller 3 remains the owner.
  auth.reset()
  await nextTick()
  await signIn(3)
  expect(cart.isEmpty).toBe(false)
  auth.reset()
  await nextTick()
  // User 4 differs from the remembered owner 3, so the cart is emptied.
  await signIn(4)
  expect(cart.isEmpty).toBe(true)
})
