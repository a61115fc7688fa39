import { expect, it } from 'vitest'
import type { TravelAgency } from '@/core/records/agencies'
import { changeScope, formOf, isKeptAs, newLine, writeOf } from './agencyForm'

const named = () => Object.assign(formOf(), { name: '听潮假期', shortCode: 'tingchao' })

it('starts without a ticket type when a line for all types is to hold for one', () => {
  const line = newLine()
  const form = { ...named(), tickets: [line] }
  line.scope = 'ALL'
  changeScope(line)
  line.settlePriceYuan = 0
  expect(writeOf(form).tickets).toEqual([
    { scope: 'ALL', ticketTypeId: 0, ticketTypeName: '全类型', settlePriceCent: 0 },
  ])
  line.scope = 'SPEC'
  changeScope(line)
  expect(line.ticketTypeId).toBeUndefined()
})

it('sends whole cents, and no field that is empty', () => {
  expect(writeOf({ ...named(), creditLimitYuan: 1234.56, phone: '' })).toEqual({
    name: '听潮假期',
    shortCode: 'tingchao',
    settleType: 'MONTHLY',
    creditLimitCent: 123456,
    tickets: [],
  })
})

const kept: TravelAgency = {
  ...{ id: 7, name: '听潮假期', shortCode: 'tingchao', phone: '13800002222', settleType: 'MONTHLY' },
  ...{ creditLimitCent: 500000, usedCreditCent: 100, remainingCent: 499900, status: 1 },
  tickets: [{ id: 1, scope: 'SPEC', ticketTypeId: 2, ticketTypeName: '儿童票', settlePriceCent: 4500 }],
}
const [line] = formOf(kept).tickets

it.each([
  ['lines that the service numbered', { tickets: [{ ...line!, id: undefined }] }, true],
  ['the phone that was typed', { phone: '13800002222' }, true],
  ['another phone', { phone: '13800002223' }, false],
  ['another credit limit', { creditLimitYuan: 6000 }, false],
  ['another price', { tickets: [{ ...line!, settlePriceYuan: 46 }] }, false],
  ['a remark that is missing', { remark: '中小学研学团' }, false],
])('sees whether an agency was saved: %s', (_what, changes, isKept) => {
  expect(isKeptAs(writeOf({ ...formOf(kept), ...changes }), kept)).toBe(isKept)
})
