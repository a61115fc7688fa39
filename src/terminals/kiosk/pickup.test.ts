/*
 * Checks which entered identities can be searched, and which orders can be printed on a given day.
 */
import { expect, it } from 'vitest'
import type { TicketOrder } from '@/core/records/orders'
import { identityFault, isCollectable, type Identity } from './pickup'

it.each<[string, Identity]>([
  ['请输入订票手机号', { way: 'phone', text: ' ' }],
  ['请输入身份证号码', { way: 'idNo', text: '' }],
  ['手机号码格式不正确', { way: 'phone', text: '12800000001' }],
  ['身份证号码格式不正确', { way: 'idNo', text: '110105900307002' }],
  ['', { way: 'idNo', text: '110105199003070025' }],
])('identityFault returns “%s” for %j', (sentence, identity) => {
  expect(identityFault(identity)).toBe(sentence)
})

// Dates are compared as text. A missing one counts as '', which sorts before every date, so that
// order is refused.
it.each<[boolean, Partial<TicketOrder>]>([
  [true, {}],
  [true, { status: 2, bookDate: '2027-04-01' }],
  [false, { bookDate: '2027-03-08' }],
  [false, { bookDate: undefined }],
  [false, { status: 3 }],
  [false, { payStatus: 0 }],
])('isCollectable returns %s for an order with %j', (expected, fields) => {
  // The fields come last, so even an explicit `undefined` replaces the default date.
  const order = { payStatus: 1, status: 1, bookDate: '2027-03-09', ...fields } as TicketOrder
  expect(isCollectable(order, '2027-03-09')).toBe(expected)
})
