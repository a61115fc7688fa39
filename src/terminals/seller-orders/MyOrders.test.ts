/*
 * Tests the order search of the seller's window with scanned and typed input, and the markup of
 * the reprinted ticket. A scan is imitated by typing a code followed by Enter. `openLookup` waits
 * until the scanner is reported ready, and takes a real order and ticket number from the API, so
 * that the tests have a code that can be found.
 */
import { describe, expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { orderApi } from '@/core/api/orders'
import type { TicketOrder } from '@/core/records/orders'
import { reprintPage } from './reprint'

async function openLookup() {
  const client = await openClient('/seller/orders', { as: 'seller01', now: '2027-03-09 10:00' })
  await screen.findByText('扫码枪已就绪')
  const [order] = (await orderApi.query({ limit: 50, name: '王' }))!
  const { items } = await orderApi.detail(order!.orderNo)
  return { ...client, orderNo: order!.orderNo, ticketNo: items![0]!.ticketNo }
}

const searchField = () => screen.getByPlaceholderText<HTMLInputElement>(/扫码枪直接扫票面/)

describe('the order search', () => {
  it('opens the order of a scanned ticket, and replaces the text in the search field', async () => {
    const { user, orderNo, ticketNo } = await openLookup()
    await user.click(searchField())
    await user.paste('138')
    // Without focus in the field, the keys reach the page as those of a scanner would. The scanned
    // number must replace the 138 and not be appended to it.
    searchField().blur()
    await user.keyboard(`${ticketNo}{Enter}`)

    const drawer = within(await screen.findByLabelText('订单详情'))
    await drawer.findByText(orderNo)
    drawer.getByText(ticketNo)
    await drawer.findByAltText('票面二维码')
    screen.getByText('扫码命中')
    screen.getByText('命中 1 笔')
    expect(searchField().value).toBe(ticketNo)

    // While an order is open, scans are ignored: they would change the list behind it.
    ;(document.activeElement as HTMLElement).blur()
    await user.keyboard('TP1.W27030900001.abc{Enter}')
    expect(searchField().value).toBe(ticketNo)
  })

  it('shows why another park’s ticket is refused, and keeps the earlier results', async () => {
    const { user, orderNo } = await openLookup()
    await user.click(searchField())
    await user.paste(orderNo)
    await user.click(screen.getByRole('button', { name: '检索' }))
    await screen.findByText('检索结果（1 笔）')
    // A typed search lists its single result without opening it, unlike the scan above.
    expect(screen.queryByLabelText('订单详情')).toBeNull()

    await user.clear(searchField())
    await user.keyboard('TP1.W27030900001.abcdefghijkl{Enter}')
    await screen.findByText('不是本景区的票面二维码')
    screen.getByText('扫码未命中')
    // The count still belongs to the search by order number, so the refused code hasn't emptied
    // the list.
    screen.getByText('检索结果（1 笔）')
  })

  it('ignores scans while the page frame shows a dialog', async () => {
    const { user, network, ticketNo } = await openLookup()
    await user.click(screen.getByRole('button', { name: '外设' }))
    const dialog = await screen.findByRole('dialog')
    // Typing before the focus has moved into the dialog would test the page without it.
    await waitFor(() => expect(dialog.contains(document.activeElement)).toBe(true))
    // Comparing the calls made from here on shows that the scan sent no request at all, not just
    // that it found nothing.
    const before = network.calls.length
    await user.keyboard(`${ticketNo}{Enter}`)
    expect(network.calls.slice(before)).toEqual([])
    expect(searchField().value).toBe('')
  })

  // The typed text can override the chosen field: an order number typed under the name is sent as
  // `orderNo`. A phone number loses its spaces and full-width digits, and a name keeps its middle
  // dot.
  it.each([
    ['姓名', '无此人', { name: '无此人' }],
    ['姓名', '阿卜杜热合曼·买买提', { name: '阿卜杜热合曼·买买提' }],
    ['姓名', 'W27030900001', { orderNo: 'W27030900001' }],
    ['手机号', '１38 0013 8999', { phone: '13800138999' }],
  ])('searches by %s for the typed text %s with the query %j', async (field, typed, query) => {
    const { user, network } = await openLookup()
    await user.click(screen.getByText(field))
    await user.click(searchField())
    await user.paste(typed)
    await user.keyboard('{Enter}')
    await screen.findByText(`没有检索到订单，请确认${field}是否正确`)
    // `URLSearchParams` encodes the expected value as in an address, so Chinese names can be
    // compared with the recorded call.
    expect(network.calls.at(-1)).toContain(`&${new URLSearchParams(query)}`)
    await waitFor(() => screen.getByText('扫码枪已就绪'))
  })
})

it('reprintPage escapes HTML in the order’s data', () => {
  const order = { ticketTypeName: '<img src=x onerror=alert(1)>', orderNo: '"W1"', bookDate: '2027-03-09' }
  const page = new DOMParser().parseFromString(
    String(reprintPage(order as TicketOrder, 'blob:x')),
    'text/html',
  )
  // The one picture is the QR code. The tag in the ticket's name has stayed text, and the heading
  // below shows it unchanged, so it was escaped exactly once.
  expect(page.querySelectorAll('img')).toHaveLength(1)
  expect(page.querySelector('h1')!.textContent).toBe(order.ticketTypeName)
  expect(page.querySelector('.date')!.textContent).toContain(order.bookDate)
})
