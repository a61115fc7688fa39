/*
 * Each case renders a paid order into ticket markup, parses that back into a DOM and reads what a
 * visitor would see on paper. One sample order serves them all, and a case overrides just the
 * fields it is about. The last case covers a blocked print window, which shows up both as a return
 * value and as a warning on the page.
 */
import { expect, it, vi } from 'vitest'
import { screen } from '#testing'
import { printTicketPage, qrDataUrl, ticketPage, type WindowSaleResult } from './ticketPage'

/**
 * Has no saleMode, sellTime or validUntil, so an unchanged print lacks the real-name mark and
 * shows "-" for both times.
 */
const adult: WindowSaleResult = {
  orderNo: 'W27030900001',
  ticketTypeName: '成人票',
  isCard: false,
  qty: 2,
  amountCent: 24000,
  bookDate: '2027-03-09',
  slot: 'A-08:00-12:00',
  qrcodeImageBase64: 'iVBORw0',
  items: [
    { itemId: 1, ticketNo: 'TK1' },
    { itemId: 2, ticketNo: 'TK1-2' },
  ],
}

const printed = (fields: Partial<WindowSaleResult> = {}) =>
  new DOMParser()
    .parseFromString(String(ticketPage([{ ...adult, ...fields }])), 'text/html')
    .querySelector('section')!

/**
 * Keeps document order, so comparing the whole array also checks the sequence of the lines.
 */
const linesOf = (ticket: Element) => [...ticket.querySelectorAll('h1, p')].map((line) => line.textContent)

it('ticketPage prints QR code, order, date, validity and ticket numbers', () => {
  const ticket = printed({
    saleMode: 'REALNAME',
    sellTime: '2027-03-09T09:30:15',
    validUntil: '2027-12-31 23:59:59',
  })
  expect(linesOf(ticket)).toEqual([
    '成人票',
    'W27030900001',
    '2027-03-09 A-08:00-12:00',
    '实名制预约',
    '售票 2027-03-09 09:30',
    '有效期至 2027-12-31',
    'TK1 / TK1-2',
  ])
  expect(ticket.querySelector('img')!.getAttribute('src')).toBe('data:image/png;base64,iVBORw0')
  expect(linesOf(printed())).toContain('售票 -')
})

it('ticketPage escapes HTML in names and image sources', () => {
  const name = `<b>"亲子" & 'VIP'</b>`
  const ticket = printed({ ticketTypeName: name, qrcodeImageBase64: 'data:x" onerror="alert(1)' })
  // The parser decodes entities again, so the raw name comes back only if it was escaped exactly
  // once.
  expect(linesOf(ticket)[0]).toBe(name)
  expect(ticket.querySelector('b')).toBeNull()
  // The quote inside the image text must not end the src attribute, or the rest would become an
  // event handler.
  expect(ticket.querySelector('img')!.hasAttribute('onerror')).toBe(false)
})

it('qrDataUrl keeps an existing prefix, and returns an empty text without an image', () => {
  expect([qrDataUrl('data:image/png;base64,A'), qrDataUrl(undefined)]).toEqual([
    'data:image/png;base64,A',
    '',
  ])
})

it('printTicketPage warns when the browser blocks the window', async () => {
  vi.spyOn(window, 'open').mockReturnValue(null)
  expect(printTicketPage([adult])).toBe(false)
  await screen.findByText('浏览器拦截了打印窗口，请允许弹窗后重试')
})
