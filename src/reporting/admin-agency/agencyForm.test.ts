import { expect, it } from 'vitest'
import type { TravelAgency } from '@/core/records/agencies'
import { changeScope, formOf, newLine, writeOf } from './agencyForm'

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

it('leaves the price of a line empty that came without one', () => {
  const line = { scope: 'ALL', ticketTypeId: 0 }
  expect(formOf({ tickets: [line] } as unknown as TravelAgency).tickets[0]!.settlePriceYuan).toBeUndefined()
})
