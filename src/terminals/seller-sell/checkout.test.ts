import { expect, it } from 'vitest'
import type { PayMethod } from '@/core/records/orders'
import type { WindowCartLine } from '../shared/cart'
import {
  dueCentOf,
  holderField,
  paidBefore,
  startCheckout,
  validateCheckout,
  type CheckoutForm,
} from './checkout'
import { orderedBy } from '../shared/sellLine'

const ID = '110105199003070025'
const named = (idNo = ID) => ({ name: '李安', idNo, certType: 'idcard' })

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
const form: CheckoutForm = { method: 'wx', remark: '', consent: true }

it.each<[string, Partial<WindowCartLine>, Partial<CheckoutForm>, string | undefined]>([
  ['complete', {}, {}, undefined],
  ['an old number of 15', { certs: [named('110105900307002')] }, {}, undefined],
  ['blanks around the number', { certs: [named(` ${ID} `)] }, {}, undefined],
  ['typed in full width, with blanks', { certs: [named('１１０１０５ 19900307 002x')] }, {}, undefined],
  ['17 characters', { certs: [named(ID.slice(1))] }, {}, '「成人票」第 1 位证件号长度不正确'],
  [
    'a second holder without a number',
    { qty: 2, certs: [named(), named('')] },
    {},
    '「成人票」第 2 位游客的姓名与证件号未填完整',
  ],
  ['a missing holder', { qty: 2 }, {}, '「成人票」第 2 位游客的姓名与证件号未填完整'],
  ['no names needed', { needRealname: 0, certs: [named('')] }, {}, undefined],
  ['no consent', {}, { consent: false }, '请先确认已取得游客的信息采集同意'],
  ['exactly enough cash', {}, { method: 'cash', receivedYuan: 35 }, undefined],
  ['a cent too little', {}, { method: 'cash', receivedYuan: 34.99 }, '实收现金不足'],
  ['no cash typed', {}, { method: 'cash', receivedYuan: null }, '实收现金不足'],
])('checks a checkout: %s', (_name, fields, typed, sentence) => {
  expect(validateCheckout([line(fields)], 3500, { ...form, ...typed })?.sentence).toBe(sentence)
})

it('leads to the field that is missing', () => {
  const certs = [named(), { ...named(), name: '' }]
  expect(validateCheckout([line({ qty: 2, certs })], 0, form)?.field).toBe(
    holderField({ key: 'L1_1', holder: 1 }, 'name'),
  )
})

it('orders without blanks, without a slot to choose, and without names that nobody needs', () => {
  expect(orderedBy(line({ certs: [named(' １１０105 199003070025 ')] }))).toMatchObject({
    certs: [{ idNo: ID }],
    slot: undefined,
  })
  expect(orderedBy(line({ needRealname: false })).certs).toEqual([])
})

const refused = { priceCent: 6000 }
const paidBy = (method: PayMethod) => ({ priceCent: 16_850, unknown: true, paidBy: method })

it.each<[string, Array<Partial<WindowCartLine>>, Partial<CheckoutForm>, due: number, paid: string]>([
  ['a new customer hands over notes', [{ priceCent: 3550 }], { method: 'cash', receivedYuan: 36 }, 3550, ''],
  ['the exact cash was kept', [paidBy('cash')], { method: 'cash', receivedYuan: 0 }, 0, '现金 ¥168.50'],
  ['a phone payment stays one', [paidBy('wx')], { method: 'wx', receivedYuan: 0 }, 0, '微信 ¥168.50'],
  [
    'only the rest is due, as chosen last',
    [paidBy('wx'), refused],
    { method: 'cash', receivedYuan: 60 },
    6000,
    '微信 ¥168.50',
  ],
])('starts a checkout: %s', (_name, fields, started, due, paid) => {
  const lines = fields.map(line)
  const begun = startCheckout(lines, { ...form, method: 'cash', receivedYuan: 200, consent: false })
  expect(begun).toMatchObject({ ...started, consent: true })
  expect([dueCentOf(lines, begun), paidBefore(lines, begun)]).toEqual([due, paid])
})

it('lets change that was not handed back pay for the rest, unless that is paid by phone', () => {
  const lines = [line(paidBy('cash')), line(refused)]
  const begun = startCheckout(lines, { ...form, method: 'cash' }, 20_000)
  expect(begun).toMatchObject({ method: 'cash', receivedYuan: 29 })
  expect(dueCentOf(lines, begun)).toBe(2850)
  expect(dueCentOf(lines, { ...begun, method: 'wx' })).toBe(6000)
})
