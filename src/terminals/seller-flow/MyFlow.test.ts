/*
 * Tests the seller's sales page in a running client: the totals, the Excel export, and searches
 * that respond late, return null or fail. Sales and refunds are made through the API helpers, so
 * the page has to search again before it shows them. `figure` reads a total by its label, and
 * `catchDownload` must be set up before the export is clicked.
 */
import * as XLSX from '@e965/xlsx'
import { expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { sellTickets } from '#testing/sales'
import { refundApi } from '@/core/api/refunds'
import { shiftApi } from '@/core/api/shifts'

const figure = (label: string) => screen.getByText(label, { selector: 'dt' }).nextElementSibling?.textContent

/** Catches the next download. The returned function reads its name and rows. */
function catchDownload() {
  // The test's own copy of the library is put on `window` for the export to use, and removed when
  // the test ends.
  window.XLSX = XLSX
  const files: Blob[] = []
  const names: string[] = []
  // `push` returns the new length, so the first file gets the address `blob:1`.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => `blob:${files.push(file as Blob)}`)
  // A `function`, not an arrow, because `this` is the clicked link, whose `download` holds the
  // file name.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    names.push(this.download)
  })
  onTestFinished(() => {
    delete window.XLSX
    vi.restoreAllMocks()
  })
  return async () => {
    await waitFor(() => expect(files).toHaveLength(1))
    const book = XLSX.read(await files[0]!.arrayBuffer())
    const rows = XLSX.utils.sheet_to_json<Record<string, unknown>>(book.Sheets['我的流水']!)
    return { name: names[0], rows }
  }
}

it('the sales page shows the seller’s sales and refunds, and exports them to Excel', async () => {
  const { user } = await openClient('/seller/flow', { as: 'manager', now: '2027-03-09 10:00' })
  await screen.findByText('流水明细（0 笔）')
  await screen.findByText('· 2027-03-03 ~ 2027-03-09')
  await user.click(screen.getByText('导出'))
  await screen.findByText('当前没有可导出的流水')

  await shiftApi.open()
  const { orderNo: kept } = await sellTickets(1)
  const { orderNo: returned } = await sellTickets(2)
  await refundApi.apply({ orderNo: returned, type: 'FULL', reason: '' })
  await user.click(screen.getByText('查询'))
  const row = within((await screen.findByText(returned)).closest('tr')!)
  row.getByText('已退款')
  // One ticket and two tickets at ¥60 make 3 tickets and ¥180. The order of two is refunded with
  // ¥120, which leaves ¥60.
  expect(['订单笔数', '售票张数', '销售额', '退款额', '净额'].map(figure)).toEqual([
    '2',
    '3',
    '¥180.00',
    '¥120.00',
    '¥60.00',
  ])

  const download = catchDownload()
  await user.click(screen.getByText('导出'))
  const { name, rows } = await download()
  expect(name).toBe('我的销售流水_2027-03-03_2027-03-09.xlsx')
  expect(rows).toHaveLength(2)
  expect(rows.find((one) => one.订单号 === returned)).toMatchObject({ 张数: 2, '已退(元)': '120.00' })
  expect(rows.find((one) => one.订单号 === kept)).toMatchObject({ '已退(元)': '0.00', 是否换票: '否' })
})

it('the sales page ignores the totals of an older search that responds late', async () => {
  const { user, network } = await openClient('/seller/flow', { as: 'seller01' })
  await waitFor(() => expect(figure('订单笔数')).toMatch(/^[1-9]/))
  const count = figure('订单笔数')
  const path = '/api/v1/order/my-flow'
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  // Holds back the request of the next search until `release` is called. `undo` then lets later
  // requests through, while the held one stays pending.
  const undo = network.intercept(path, (pass) => released.then(pass))
  const number = screen.getByPlaceholderText('订单号')
  await user.type(number, 'W000{Enter}')
  undo()
  // Resolves when the newer request has ended, so the old response is certain to come last.
  const responded = new Promise<void>((resolve) => {
    network.intercept(path, (pass) => pass().finally(resolve))
  })
  await user.clear(number)
  await user.keyboard('{Enter}')
  await responded
  release()
  // Nothing visible marks an ignored response, so the test gives it 50 ms in which it could still
  // change the totals.
  await new Promise((settled) => setTimeout(settled, 50))
  expect(figure('订单笔数')).toBe(count)
})

it('the sales page shows ¥0.00 when the service returns null as the sum', async () => {
  const { user, network } = await openClient('/seller/flow', { as: 'seller01' })
  // Waits for a real sum first; otherwise the ¥0.00 below could be the state before loading.
  await waitFor(() => expect(figure('销售额')).toMatch(/[1-9]/))
  network.intercept('/api/v1/order/my-flow', async () =>
    Response.json({ code: 0, data: { rows: [], total: 0, summary: { saleAmountYuan: null } } }),
  )
  await user.click(screen.getByText('查询'))
  await waitFor(() => expect(figure('销售额')).toBe('¥0.00'))
})

it('the sales page keeps rows and totals when a search fails', async () => {
  const { user, network } = await openClient('/seller/flow', { as: 'seller01' })
  await waitFor(() => expect(figure('订单笔数')).toMatch(/^[1-9]/))
  const count = figure('订单笔数')
  // The connection breaks after the first results have loaded, so there are rows and totals to
  // keep.
  network.disconnect('/api/v1/order/my-flow')
  await user.type(screen.getByPlaceholderText('订单号'), 'W000{Enter}')
  await screen.findByText('无法连接到服务，请确认后端已启动')
  expect(figure('订单笔数')).toBe(count)
  expect(screen.getAllByText('已核销').length).toBeGreaterThan(0)
})
