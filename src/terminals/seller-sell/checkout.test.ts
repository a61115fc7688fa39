/*
 * Checks the checkout's form rules and the content of an order line without mounting a component.
 * Each case overrides a few fields of a valid default line and form, so an outcome can be traced
 * to those fields. The later cases pass the result of nextCheckoutForm on to dueCentOf, because
 * the amount due depends on the payment method and kept cash which that form carries.
 */
import { expect, it } from 'vitest'
import type { PayMethod } from '@/core/records/orders'
import type { WindowCartLine } from '../shared/cart'
import {
  dueCentOf,
  holderField,
  earlierPaymentsText,
  nextCheckoutForm,
  validateCheckout,
  type CheckoutForm,
} from './checkout'
import { orderContentOf } from '../shared/sellLine'

const ID = '110105199003070025'
const named = (idNo = ID) => ({ name: '李安', idNo, certType: 'idcard' })

/**
 * The overrides are spread last, so they win over the defaults. As it stands, the line has one
 * named holder for a quantity of one and costs 3500 cents.
 */
const line = (fields: Partial<WindowCartLine> = {}): WindowCartLine => ({
  key: 'L1_1',
  customer: 1,
  ticketTypeId: 1,
  name: '成人票',
  priceCent: 3500,
  qty: 1,
  needRealname: 1,
  bookDate: '2027-03-09',
  slot: '',
  certs: [named()],
  channel: 'window',
  ...fields,
})
/**
 * With this method the cash check is skipped, so a row that tests cash has to set both the method
 * and the amount.
 */
const form: CheckoutForm = { method: 'wx', remark: '', consent: true }

it.each<[string, Partial<WindowCartLine>, Partial<CheckoutForm>, string | undefined]>([
  ['a complete form', {}, {}, undefined],
  ['an old ID number with 15 digits', { certs: [named('110105900307002')] }, {}, undefined],
  ['an ID number with spaces around it', { certs: [named(` ${ID} `)] }, {}, undefined],
  [
    'an ID number in full-width characters with spaces',
    { certs: [named('１１０１０５ 19900307 002x')] },
    {},
    undefined,
  ],
  [
    'an ID number with 17 characters',
    { certs: [named(ID.slice(1))] },
    {},
    '「成人票」第 1 位证件号长度不正确',
  ],
  [
    'a second holder without an ID number',
    { qty: 2, certs: [named(), named('')] },
    {},
    '「成人票」第 2 位游客的姓名与证件号未填完整',
  ],
  ['a missing holder', { qty: 2 }, {}, '「成人票」第 2 位游客的姓名与证件号未填完整'],
  ['a line that needs no names', { needRealname: 0, certs: [named('')] }, {}, undefined],
  ['no consent', {}, { consent: false }, '请先确认已取得游客的信息采集同意'],
  ['exactly enough cash', {}, { method: 'cash', receivedYuan: 35 }, undefined],
  ['one cent too little', {}, { method: 'cash', receivedYuan: 34.99 }, '实收现金不足'],
  ['no cash typed', {}, { method: 'cash', receivedYuan: null }, '实收现金不足'],
])('validateCheckout checks %s', (_name, fields, typed, sentence) => {
  // The amount due stays at 3500 cents in each row, also where the quantity is 2. So 34.99 yuan,
  // or 3499 cents, is one cent short.
  expect(validateCheckout([line(fields)], 3500, { ...form, ...typed })?.sentence).toBe(sentence)
})

it('validateCheckout returns the field that has to be filled in', () => {
  // Holders count from 0 in field ids but from 1 in sentences: the nameless second holder has
  // index 1.
  const certs = [named(), { ...named(), name: '' }]
  expect(validateCheckout([line({ qty: 2, certs })], 0, form)?.field).toBe(
    holderField({ key: 'L1_1', holder: 1 }, 'name'),
  )
})

it('orderContentOf cleans ID numbers, and leaves out an empty slot and names that are not needed', () => {
  expect(orderContentOf(line({ certs: [named(' １１０105 199003070025 ')] }))).toMatchObject({
    certs: [{ idNo: ID }],
    slot: undefined,
  })
  // The default holder is still on this line, so the empty list shows that the flag decides, not
  // missing data.
  expect(orderContentOf(line({ needRealname: false })).certs).toEqual([])
})

const refused = { priceCent: 6000 }
/**
 * The earlier method marks these 16850 cents as possibly paid, so they aren't due again.
 */
const paidBy = (method: PayMethod) => ({ priceCent: 16_850, unknown: true, paidBy: method })

it.each<[string, Array<Partial<WindowCartLine>>, Partial<CheckoutForm>, due: number, paid: string]>([
  ['rounds cash up to a whole yuan', [{ priceCent: 3550 }], { method: 'cash', receivedYuan: 36 }, 3550, ''],
  [
    'asks for no cash again after a cash payment with an unknown result',
    [paidBy('cash')],
    { method: 'cash', receivedYuan: 0 },
    0,
    '现金 ¥168.50',
  ],
  [
    'keeps the payment method of a phone payment with an unknown result',
    [paidBy('wx')],
    { method: 'wx', receivedYuan: 0 },
    0,
    '微信 ¥168.50',
  ],
  [
    'asks only for the rest, with the payment method chosen last',
    [paidBy('wx'), refused],
    { method: 'cash', receivedYuan: 60 },
    6000,
    '微信 ¥168.50',
  ],
])('nextCheckoutForm %s', (_name, fields, expected, due, paid) => {
  const lines = fields.map(line)
  // Starts from cash, 200 yuan and no consent, so that a value merely carried over would show up
  // in the rows that expect another.
  const nextForm = nextCheckoutForm(lines, { ...form, method: 'cash', receivedYuan: 200, consent: false })
  expect(nextForm).toMatchObject({ ...expected, consent: true })
  expect([dueCentOf(lines, nextForm), earlierPaymentsText(lines, nextForm)]).toEqual([due, paid])
})

it('dueCentOf subtracts change that was not given back, but only for a cash payment', () => {
  const lines = [line(paidBy('cash')), line(refused)]
  const nextForm = nextCheckoutForm(lines, { ...form, method: 'cash' }, 20_000)
  // Of the 20000 cents kept, 16850 cover the first line. The remaining 3150 reduce the 6000 still
  // unpaid to 2850, which rounds up to 29 yuan.
  expect(nextForm).toMatchObject({ method: 'cash', receivedYuan: 29 })
  expect(dueCentOf(lines, nextForm)).toBe(2850)
  expect(dueCentOf(lines, { ...nextForm, method: 'wx' })).toBe(6000)
})
