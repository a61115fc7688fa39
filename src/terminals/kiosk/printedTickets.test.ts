/*
 * Renders one ticket whose name contains a tag, and expects the page to show it as text.
 */
import { expect, it } from 'vitest'
import { printedTicketsPage } from './printedTickets'

it('printedTicketsPage escapes HTML in names', () => {
  const ticket = { qty: 2, picture: '', orderNo: 'Z1', date: '2027-03-09', hint: '' }
  expect(String(printedTicketsPage([{ ...ticket, name: '<img src=x>' }]))).toContain('&lt;img src=x&gt; × 2')
})
