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

const box = () => screen.getByPlaceholderText<HTMLInputElement>(/扫码枪直接扫票面/)

describe('the order lookup', () => {
  it('finds and opens the order of a scanned ticket, whatever the box said before', async () => {
    const { user, orderNo, ticketNo } = await openLookup()
    await user.click(box())
    await user.paste('138')
    box().blur()
    await user.keyboard(`${ticketNo}{Enter}`)

    const drawer = within(await screen.findByLabelText('订单详情'))
    await drawer.findByText(orderNo)
    drawer.getByText(ticketNo)
    await drawer.findByAltText('票面二维码')
    screen.getByText('扫码命中')
    screen.getByText('命中 1 笔')
    expect(box().value).toBe(ticketNo)

    // A scan meanwhile would change the list behind the open order.
    ;(document.activeElement as HTMLElement).blur()
    await user.keyboard('TP1.W27030900001.abc{Enter}')
    expect(box().value).toBe(ticketNo)
  })

  it('says why the ticket of another park is refused, and keeps what was found', async () => {
    const { user, orderNo } = await openLookup()
    await user.click(box())
    await user.paste(orderNo)
    await user.click(screen.getByRole('button', { name: '检索' }))
    await screen.findByText('检索结果（1 笔）')
    expect(screen.queryByLabelText('订单详情')).toBeNull()

    await user.clear(box())
    await user.keyboard('TP1.W27030900001.abcdefghijkl{Enter}')
    await screen.findByText('不是本景区的票面二维码')
    screen.getByText('扫码未命中')
    screen.getByText('检索结果（1 笔）')
  })

  it('searches for nothing while the frame shows a dialog', async () => {
    const { user, network, ticketNo } = await openLookup()
    await user.click(screen.getByRole('button', { name: '外设' }))
    const dialog = await screen.findByRole('dialog')
    await waitFor(() => expect(dialog.contains(document.activeElement)).toBe(true))
    const before = network.calls.length
    await user.keyboard(`${ticketNo}{Enter}`)
    expect(network.calls.slice(before)).toEqual([])
    expect(box().value).toBe('')
  })

  it.each([
    ['姓名', '无此人', { name: '无此人' }],
    ['姓名', '阿卜杜热合曼·买买提', { name: '阿卜杜热合曼·买买提' }],
    ['姓名', 'W27030900001', { orderNo: 'W27030900001' }],
    ['手机号', '１38 0013 8999', { phone: '13800138999' }],
  ])('searches what is typed for %s, %s, as %j', async (field, typed, query) => {
    const { user, network } = await openLookup()
    await user.click(screen.getByText(field))
    await user.click(box())
    await user.paste(typed)
    await user.keyboard('{Enter}')
    await screen.findByText(`没有检索到订单，请确认${field}是否正确`)
    expect(network.calls.at(-1)).toContain(`&${new URLSearchParams(query)}`)
    await waitFor(() => screen.getByText('扫码枪已就绪'))
  })
})

it('prints what the service sends as text, never as markup', () => {
  const order = { ticketTypeName: '<img src=x onerror=alert(1)>', orderNo: '"W1"', bookDate: '2027-03-09' }
  const page = new DOMParser().parseFromString(
    String(reprintPage(order as TicketOrder, 'blob:x')),
    'text/html',
  )
  expect(page.querySelectorAll('img')).toHaveLength(1)
  expect(page.querySelector('h1')!.textContent).toBe(order.ticketTypeName)
})
