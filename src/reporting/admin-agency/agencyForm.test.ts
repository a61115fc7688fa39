/*
 * Checks how an agency record becomes form values and how form values become a request body, plus
 * the reset of a ticket line after a scope change.
 */
import { expect, it } from 'vitest'
import type { TravelAgency } from '@/core/records/agencies'
import { changeScope, formOf, newLine, writeOf } from './agencyForm'

const validForm = () => Object.assign(formOf(), { name: '听潮假期', shortCode: 'tingchao' })

it('clears the ticket type when a line changes from all types to a single one', () => {
  const line = newLine()
  // The array holds the line object itself, so the changes made to it below reach writeOf.
  const form = { ...validForm(), tickets: [line] }
  line.scope = 'ALL'
  changeScope(line)
  line.settlePriceYuan = 0
  // toEqual ignores keys that are undefined, so the id that a new line lacks needs no mention.
  expect(writeOf(form).tickets).toEqual([
    { scope: 'ALL', ticketTypeId: 0, ticketTypeName: '全类型', settlePriceCent: 0 },
  ])
  line.scope = 'SPEC'
  changeScope(line)
  expect(line.ticketTypeId).toBeUndefined()
})

it('sends whole cents, and leaves out empty fields', () => {
  expect(writeOf({ ...validForm(), creditLimitYuan: 1234.56, phone: '' })).toEqual({
    name: '听潮假期',
    shortCode: 'tingchao',
    settleType: 'MONTHLY',
    creditLimitCent: 123456,
    tickets: [],
  })
})

it('leaves the price empty if a line has none', () => {
  const line = { scope: 'ALL', ticketTypeId: 0 }
  expect(formOf({ tickets: [line] } as unknown as TravelAgency).tickets[0]!.settlePriceYuan).toBeUndefined()
})
