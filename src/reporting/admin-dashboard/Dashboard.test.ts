/*
 * Runs the dashboard page in a test client against the demo service and compares the displayed
 * figures, messages and recorded requests. The tests start with openBoard, which signs a user in,
 * fixes the clock and waits for the first figures, so that later comparisons have loaded values to
 * start from. Replies are steered through the network object, and what was saved is read directly
 * from the service's world.
 */
import { describe, expect, it, vi } from 'vitest'
import { scenicAreas } from '#demo/scenic/scenicAreas'
import { createOrder, payOrder } from '#demo/orders/ticketSales'
import { openClient, screen, waitFor, within } from '#testing'
import * as download from '@/core/lib/download'

const PATH = '/admin/dashboard'
const NOW = '2027-03-01 14:30'
const SKYWALK_TICKET = 8

const tile = (label: string) => screen.getByText(label).parentElement!
/**
 * Strips everything but digits and dots, so "¥1,234.50" becomes 1234.5 and a minus sign would be
 * lost. A missing element gives NaN, which no comparison with a number accepts.
 */
const number = (text: string | null | undefined) => Number(text?.replace(/[^\d.]/g, ''))
const valueOf = (label: string) => number(tile(label).querySelector('.value')?.textContent)

async function openBoard(options: Parameters<typeof openClient>[1] = {}) {
  const client = await openClient(PATH, { as: 'manager', now: NOW, ...options })
  // A sales count above 0 tells loaded figures from an empty board. The demo data must therefore
  // contain sales on the chosen day.
  await waitFor(() => expect(valueOf('今日售票量')).toBeGreaterThan(0))
  return client
}

async function choose(user: Awaited<ReturnType<typeof openClient>>['user'], date: string) {
  const picker = screen.getByLabelText('看板日期')
  await user.clear(picker)
  await user.type(picker, `${date}{Enter}`)
}

describe('the dashboard', () => {
  it('includes a ticket sold meanwhile after a refresh', async () => {
    const { user, service } = await openBoard()
    const before = { qty: valueOf('今日售票量'), yuan: valueOf('今日销售额'), net: valueOf('净收入') }
    const scope = service.world.tenant(1)
    const request = { ticketTypeId: SKYWALK_TICKET, qty: 2, channel: 'self' }
    // The order is created and paid in the service, behind the page's back, so the page can learn
    // of it only by asking again.
    payOrder(scope, createOrder(scope, request, null).orderNo, 'wx')

    await user.click(screen.getByText('刷新'))
    await waitFor(() => expect(valueOf('今日售票量')).toBe(before.qty + 2))
    // Two tickets raise the amount by 100, so this relies on a price of 50 for the ticket type in
    // the demo data.
    expect(valueOf('今日销售额')).toBe(before.yuan + 100)
    expect(valueOf('净收入')).toBe(before.net + 100)
  })

  it('shows the figures of another day', async () => {
    const { user, network } = await openBoard()
    const today = valueOf('今日销售额')
    await choose(user, '2027-02-20')
    await waitFor(() => expect(valueOf('今日销售额')).not.toBe(today))
    expect(network.calls).toContain('GET /api/v1/report/hour?date=2027-02-20')
    expect(network.calls).toContain('GET /api/v1/report/day?from=2027-02-20&to=2027-02-20')
  })

  it('keeps the figures after a failure, and shows their date', async () => {
    const { user, network } = await openBoard()
    const today = valueOf('今日销售额')
    // Fails just one of the two report requests. The amount must still not change, because figures
    // of two days would otherwise be mixed.
    const restore = network.disconnect('/api/v1/report/hour')
    await choose(user, '2027-02-20')
    const notice = await screen.findByText('没有更新成功，以下仍是 2027-03-01 的数据')
    expect(valueOf('今日销售额')).toBe(today)

    restore()
    await user.click(within(notice.parentElement!).getByText('重新加载'))
    await waitFor(() => expect(notice.isConnected).toBe(false))
    expect(valueOf('今日销售额')).not.toBe(today)
  })

  it('shows the figures while the device service does not respond, and when it fails', async () => {
    // Does nothing until the device request arrives and puts its own reject function here.
    // openBoard returns while that request is still open, which proves that the figures don't wait
    // for it.
    let fail = (_: Error) => {}
    await openBoard({
      prepare: ({ network }) => {
        network.intercept('/api/v1/device/onlineStat', () => new Promise((_, reject) => (fail = reject)))
      },
    })
    fail(new TypeError('no connection'))
    await screen.findByText('暂无设备数据')
    // The failure is reported in place of the device data, and not by a pop-up message as well.
    expect(document.querySelector('.el-message')).toBeNull()
  })

  it.each(['finance01', 'leader01'])('is open to %s, who may not edit the scenic area', async (as) => {
    await openBoard({ as })
    await screen.findByText('闸机')
    expect(screen.queryByText('编辑景区资料')).toBeNull()
  })

  it.each([
    ['manager', ['售票开单', '核验终端', '订单查询', '退票管理', '库存配额', '舆情研判', '领导驾驶舱']],
    ['finance01', ['售票开单', '核验终端', '订单查询', '退票管理', '领导驾驶舱']],
    ['leader01', ['售票开单', '核验终端', '领导驾驶舱']],
  ])('offers %s only the permitted shortcuts', async (as, labels) => {
    await openBoard({ as })
    const links = within(screen.getByRole('navigation', { name: '快捷入口' })).getAllByRole('link')
    // Compares the whole list, so an extra shortcut or another order fails too.
    expect(links.map((link) => link.textContent)).toEqual(labels)
  })

  it.each([
    [{ csv: '\uFEFF日期,售票量', fileName: '日报.csv' }, '\uFEFF日期,售票量', '日报.csv'],
    [{}, '', '报表-日报-2027-02-20.csv'],
  ])('saves the report of the selected day exactly as the service sent it: %j', async (reply, text, name) => {
    const save = vi.spyOn(download, 'downloadFile').mockImplementation(() => {})
    const { user, network } = await openBoard()
    network.intercept('/api/v1/report/export', async () => Response.json({ code: 0, data: reply }))
    await choose(user, '2027-02-20')
    await user.click(screen.getByText('导出日报'))
    await screen.findByText('已导出')
    expect(network.calls.at(-1)).toContain('from=2027-02-20&to=2027-02-20')
    const [file, fileName] = save.mock.lastCall!
    const bytes = await file.arrayBuffer()
    // Without ignoreBOM the decoder would drop a leading byte order mark, and the first case could
    // not show that the mark was kept.
    expect([new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes), fileName]).toEqual([text, name])
    save.mockRestore()
  })
})

describe("the scenic area's information", () => {
  it('is saved without surrounding spaces and shown immediately, and requires a name', async () => {
    const { user, service } = await openBoard()
    const area = scenicAreas(service.world.tenant(1)).get(1)
    area.openTime = '07:30-18:00' // Changed by a colleague since the dashboard was loaded.
    await user.click(screen.getByText('编辑景区资料'))
    const name = await screen.findByLabelText('景区名称')
    await user.clear(name)
    await user.type(name, '  ')
    await user.click(screen.getByText('保存'))
    await screen.findByText('请填写景区名称')

    // The two spaces typed above are still in the field, so the name is submitted with spaces on
    // both sides.
    await user.type(name, '望潮湾 ')
    await user.clear(screen.getByLabelText('联系电话'))
    await user.type(screen.getByLabelText('联系电话'), '0574-6600009')
    await user.click(screen.getByText('保存'))
    await screen.findByText('景区资料已更新')
    expect((await screen.findByRole('heading', { level: 1 })).textContent).toContain('望潮湾')
    // The opening time was changed after the dashboard had loaded. It survives only if the form
    // takes its values from a new request, not from the dashboard's copy.
    expect(area).toMatchObject({ name: '望潮湾', openTime: '07:30-18:00', contactPhone: '0574-6600009' })
  })

  it('is not replaced by an empty form when it could not be loaded', async () => {
    let restore = () => {}
    const { user, service } = await openBoard({
      prepare: ({ network }) => {
        restore = network.disconnect('/api/v1/scenic/info')
      },
    })
    // Copied, so that a later change to the stored record can't alter the expected values as well.
    const stored = { ...scenicAreas(service.world.tenant(1)).get(1) }
    await user.click(screen.getByText('编辑景区资料'))
    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(screen.queryByRole('dialog')).toBeNull()

    restore()
    await user.click(screen.getByText('编辑景区资料'))
    // Saves without editing, so an empty value in the form would show up as a difference from the
    // stored record.
    await user.click(await screen.findByText('保存'))
    await screen.findByText('景区资料已更新')
    expect(scenicAreas(service.world.tenant(1)).get(1)).toEqual(stored)
  })
})
