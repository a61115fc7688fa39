import { expect, it } from 'vitest'
import type { WindowCartLine } from '../shared/cart'
import type { WindowSaleResult } from '../shared/ticketPage'
import {
  holderField,
  orderedBy,
  saleAnnouncement,
  validateCheckout,
  type CheckoutForm,
  type SaleOutcome,
} from './checkout'

const ID = '110105199003070025'
const named = (idNo = ID) => ({ name: '李安', idNo, certType: 'idcard' })

const line = (fields: Partial<WindowCartLine> = {}): WindowCartLine => ({
  key: 'L1_1',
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

const sold = (ticketTypeName: string, qty = 1): WindowSaleResult => ({
  orderNo: ticketTypeName,
  ticketTypeName,
  isCard: false,
  qty,
  amountCent: 3500 * qty,
  bookDate: '',
  slot: '',
  items: [],
})

it.each<[Partial<SaleOutcome>, string]>([
  [{ results: [sold('成人票', 2)] }, '出票成功，成人票共 2 张，应收 70.00 元'],
  [
    { results: [sold('成人票'), sold('儿童票'), sold('成人票')], changeCent: 3000 },
    '出票成功，成人票、儿童票共 3 张，应收 105.00 元，找零 30.00 元',
  ],
  [
    { results: [sold('成人票'), sold('儿童票'), sold('年卡')] },
    '出票成功，成人票等 3 种票共 3 张，应收 105.00 元',
  ],
  [{ results: [sold('成人票')], voiceText: ' 请收好票据 ' }, '请收好票据'],
  [
    {
      results: [sold('成人票')],
      voiceText: '出票成功',
      failures: [{ key: '', name: '儿童票', error: '', refused: true }],
    },
    '出票成功。另有 1 个票型下单失败',
  ],
])('announces a sale', (outcome, text) => {
  expect(saleAnnouncement({ results: [], failures: [], voiceText: '', changeCent: 0, ...outcome })).toBe(text)
})
