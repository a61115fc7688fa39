/*
 * Checks the kiosk's rules by calling them directly, without a mounted page: stock texts of a day,
 * the strip of days, limited parallel work, typed numbers, orders that can be collected, and the
 * printed ticket. Table rows hold input and expected result, and partial objects are cast to the
 * full record types, so a rule that starts to read another field finds it undefined here.
 */
import { describe, expect, it, vi } from 'vitest'
import type { TicketOrder } from '@/core/records/orders'
import type { TicketTypeOnSale } from '@/core/records/tickets'
import type { WindowCartLine } from '../shared/cart'
import { dayStrip, runLimited, stockOf } from './dayStrip'
import { identityFault, isCollectable, type Identity } from './pickup'
import { ticketPaper } from './ticketPaper'
import { cleanIdNo, cleanPhone, holderFault } from './typed'

// Stock of types that aren't sellable doesn't count: 0 sellable and 80 unsellable is sold out. An
// undefined stock adds nothing to the number, and 20 + 30 = 50 is still scarce, while 51 is
// plenty.
it.each<[string, Array<[left: number | undefined, sellable: boolean]>]>([
  ['售罄', []],
  [
    '售罄',
    [
      [0, true],
      [80, false],
    ],
  ],
  [
    '紧张 1',
    [
      [1, true],
      [undefined, true],
    ],
  ],
  [
    '紧张 50',
    [
      [20, true],
      [30, true],
    ],
  ],
  ['充足', [[51, true]]],
])('a day is %s with %j', (text, types) => {
  const onSale = types.map(([stockLeft, sellable]) => ({ stockLeft, sellable }) as TicketTypeOnSale)
  expect(stockOf(onSale).stockText).toBe(text)
})

it('the strip leads over the end of a month', () => {
  // Only `Date` is faked, and the time has no zone, so it is 23:30 local time. The clock is
  // restored before the assertions, so a failing one can't leave it faked.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-30T23:30') })
  const days = dayStrip()
  vi.useRealTimers()
  expect(days).toHaveLength(30)
  expect(days.slice(0, 4).map(({ label, week }) => `${label} ${week}`)).toEqual([
    '今天 1月30日',
    '明天 1月31日',
    '后天 2月1日',
    '周二 2月2日',
  ])
})

it('no more than a few tasks run at once, and their results keep the order', async () => {
  let running = 0
  let most = 0
  // The second task ends before the first, so results in order of completion would fail. `most`
  // must be exactly 2: running one after another fails too.
  const results = await runLimited([5, 1, 4, 2, 3], 2, async (ms) => {
    most = Math.max(most, ++running)
    await new Promise((resolve) => setTimeout(resolve, ms))
    running -= 1
    return ms * 10
  })
  expect(results).toEqual([50, 10, 40, 20, 30])
  expect(most).toBe(2)
})

it('typed numbers keep only what can belong to them', () => {
  // Full-width digits become plain ones and the hyphen goes. The x is the 18th character, so the
  // final 9 is cut off.
  expect(cleanIdNo('１１0105-19900307002x9')).toBe('11010519900307002X')
  expect(cleanPhone('138 0000-0001 23')).toBe('13800000001')
})

describe('the numbers of visitors', () => {
  const ID = '110105199003070025'
  const lineOf = (...holders: Array<[idNo: string, phone: string]>) =>
    ({ certs: holders.map(([idNo, phone]) => ({ name: '', idNo, phone })) }) as WindowCartLine
  const FINE: [string, string] = [ID, '13800000001']

  // Visitors are counted across cart lines: two in the first line make the next one number 3. In
  // the last row both numbers are wrong, and the ID number is reported because it is checked
  // first.
  it.each([
    [undefined, [lineOf(FINE, [`${ID.slice(0, 17)}X`, '19900000000'])]],
    ['第 3 位游客的手机号码不正确', [lineOf(FINE, FINE), lineOf([ID, '12800000001'])]],
    ['第 2 位游客的身份证号码不正确', [lineOf(FINE), lineOf(['110105900307002', ''])]],
  ])('%s', (sentence, lines) => {
    expect(holderFault(lines)?.sentence).toBe(sentence)
  })

  it.each<[string, Identity]>([
    ['请输入订票手机号', { way: 'phone', text: ' ' }],
    ['请输入身份证号码', { way: 'idNo', text: '' }],
    ['手机号码格式不正确', { way: 'phone', text: '12800000001' }],
    ['身份证号码格式不正确', { way: 'idNo', text: '110105900307002' }],
    ['', { way: 'idNo', text: ID }],
  ])('"%s" at the pick-up', (sentence, identity) => {
    expect(identityFault(identity)).toBe(sentence)
  })
})

it.each<[boolean, Partial<TicketOrder>]>([
  [true, {}],
  [true, { status: 2, bookDate: '2027-04-01' }],
  [false, { bookDate: '2027-03-08' }],
  [false, { bookDate: undefined }],
  [false, { status: 3 }],
  [false, { payStatus: 0 }],
])('whether an order is collected: %s for %j', (expected, fields) => {
  // `fields` is spread last, so an explicit undefined also replaces the default date.
  const order = { payStatus: 1, status: 1, bookDate: '2027-03-09', ...fields } as TicketOrder
  expect(isCollectable(order, '2027-03-09')).toBe(expected)
})

it('a name on paper stays text', () => {
  const ticket = { qty: 2, picture: '', orderNo: 'Z1', date: '2027-03-09', hint: '' }
  expect(String(ticketPaper([{ ...ticket, name: '<img src=x>' }]))).toContain('&lt;img src=x&gt; × 2')
})
