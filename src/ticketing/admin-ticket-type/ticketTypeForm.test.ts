/*
 * Checks that a ticket type survives the way from record to form and back, and that saved channel
 * limits are readable in each of their formats. The round trips matter because saving sends all
 * fields, so a value lost in the form would overwrite the stored one.
 */
import { describe, expect, it } from 'vitest'
import type { TicketType } from '@/core/records/tickets'
import { formOf, newForm, readChannelLimit, writeOf } from './ticketTypeForm'

/**
 * Built with writeOf itself, so it has exactly the fields of a request body plus the id.
 */
const stored: TicketType = { ...writeOf({ ...newForm(7), name: '成人票' }), ticketTypeId: 3 }

describe('the ticket type form', () => {
  it.each([
    ['odd cents', { priceCent: 1999 }],
    ['a price that binary fractions miss', { priceCent: 8010 }],
    ['chosen lists', { spotIds: '[1,2]', gateIds: '[5]', channelLimitJson: '["window","ota_ctrip"]' }],
    ['valid days', { validityType: 'DAYS', validityDays: 30 }],
    ['a family card', { category: 'card', cardKind: 'FAMILY', maxMembers: 5 }],
  ] satisfies Array<[string, Partial<TicketType>]>)('keeps %s unchanged', (_name, fields) => {
    // The id is taken out of the expected value, because writeOf does not return it.
    const { ticketTypeId: _id, ...expected } = { ...stored, ...fields }
    expect(writeOf(formOf({ ...stored, ...fields }))).toEqual(expected)
  })

  // The form keeps such values while the user switches, and only writeOf drops them.
  it('drops values of another validity or category', () => {
    const form = { ...formOf(stored), validityDays: 30, cardKind: 'FAMILY' as const, maxMembers: 5 }
    expect(writeOf(form)).toMatchObject({ validityDays: null, cardKind: null, maxMembers: 1 })
  })

  it('uses the visit date for old types without a validity base', () => {
    expect(formOf({ ...stored, validityBase: null }).validityBase).toBe('BOOK')
  })
})

it.each([
  ['["window","ota_ctrip"]', ['window', 'ota_ctrip']],
  ['window、ota_ctrip', ['window', 'ota_ctrip']],
  ['[window, ota_ctrip]', ['window', 'ota_ctrip']],
  ['ota_meituan，window', ['ota_meituan', 'window']],
  ['{}', []],
  ['', []],
  [null, []],
])('reads the saved channel limit %s', (text, codes) => {
  expect(readChannelLimit(text)).toEqual(codes)
})
