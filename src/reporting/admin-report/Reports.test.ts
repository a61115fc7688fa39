/*
 * Runs the report page against the demo service with a fixed clock, and judges it by the visible
 * table, the recorded requests and the files or print sheets it produces. The tests hold, replace
 * or cut off replies through the network object, act as the user, and wait for a text that shows
 * the step is done. A handler must be in place before the request is sent, so those for the first
 * load go into prepare. Downloads are caught by collectDownloads, which replaces the worker, the
 * object URLs and the click on the link.
 */
import { describe, expect, it, vi } from 'vitest'
import { openClient, screen, waitFor, within, type Network } from '#testing'
import { orderBook } from '#demo/orders/orderBook'
import { splitReply } from './csvReply'

const PATH = '/admin/report'
/**
 * The clock determines the default period: seven days up to 2027-03-01 begin on 2027-02-23.
 */
const NOW = { as: 'manager', now: '2027-03-01 16:00' }

const table = () => screen.findByRole('region', { name: '报表数据' })
const headers = async () =>
  within(await table())
    .getAllByRole('columnheader')
    .map((cell) => cell.textContent!.trim())
/**
 * Counts the body rows of the table. The totals row is not among them, as seven days give exactly
 * 7.
 */
const rows = async () => (await table()).querySelectorAll('tbody tr').length
/**
 * Matches part of the address, so 'analysis?' finds the analysis itself and leaves out
 * 'analysis/trend'.
 */
const reportCalls = (calls: string[], path: string) =>
  calls.filter((call) => call.includes(`/report/${path}`))

/** Delays the next reply until the returned function is called. */
function holdReply(network: Network, report: string): () => void {
  let sendReply = () => {}
  network.intercept(`/api/v1/report/${report}`, async (pass) => {
    await new Promise<void>((resolve) => (sendReply = resolve))
    return pass()
  })
  // Returns a wrapper and not sendReply itself, because the variable gets its real function only
  // when the request arrives. Calling it earlier has no effect, and the reply would stay held.
  return () => sendReply()
}

type User = Awaited<ReturnType<typeof openClient>>['user']

async function type(user: User, placeholder: string, date: string) {
  await user.clear(screen.getByPlaceholderText(placeholder))
  await user.type(screen.getByPlaceholderText(placeholder), date)
  await user.tab()
}

/** Replaces the worker, which the test DOM doesn't have. */
class InlineWorker {
  /**
   * The page overwrites this handler. postMessage looks it up when the reply has been read, so it
   * may be assigned after the worker was created.
   */
  onmessage = (_event: object) => {}
  /**
   * Splits the reply with the same function that the test imports from the page's code, only
   * without a separate thread.
   */
  postMessage = async (reply: Blob) => this.onmessage({ data: splitReply(await reply.text()) })
  terminate() {}
}

/** Collects the files that the page downloads. */
const collectDownloads = () => {
  vi.stubGlobal('Worker', InlineWorker)
  const files: Array<{ name: string; text: Promise<string> }> = []
  const blobs: Blob[] = []
  // A link carries just an address, so the blobs are collected here to get at their content later.
  // The address can be the same for all of them, since nothing opens it.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((blob) => {
    blobs.push(blob as Blob)
    return 'blob:report'
  })
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {})
  // A regular function, because an arrow function would not receive the clicked link as this.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    // Pairs the link with the latest blob, which is right as long as the page creates the address
    // just before the click.
    files.push({ name: this.download, text: blobs.at(-1)!.text() })
  })
  return files
}

describe('the report centre', () => {
  it('shows the last seven days with totals and ticket types', async () => {
    const { network } = await openClient(PATH, NOW)
    await screen.findByText('共 7 条')
    expect(await rows()).toBe(7)
    within(await table()).getByText('合计')
    await screen.findByText('票型销售结构')
    // Comparing the complete list also proves that opening the page requests the daily report
    // once.
    expect(reportCalls(network.calls, 'day')).toEqual([
      'GET /api/v1/report/day?from=2027-02-23&to=2027-03-01',
    ])
  })

  it('does not show rows of one report under the columns of another', async () => {
    const { user, network } = await openClient(PATH, NOW)
    await screen.findByText('共 7 条')
    const sendReply = holdReply(network, 'channel')
    await user.click(screen.getByText('按渠道'))
    await waitFor(async () => expect((await headers())[0]).toBe('渠道'))
    // The new columns are already visible while their data is held back, so the seven daily rows
    // must be gone.
    expect(await rows()).toBe(0)

    // Leaves the channel report while its reply is still outstanding. That reply arrives later and
    // must not replace the rows of this one.
    await user.click(screen.getByText('检票汇总'))
    await waitFor(async () => expect(await rows()).toBeGreaterThan(1))
    const rowCount = await rows()
    sendReply()
    // A reply that is correctly ignored changes nothing on the page, so there is no text to wait
    // for. The pause gives a wrong update time to appear.
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect((await headers())[0]).toBe('票种')
    expect(reportCalls(network.calls, 'check-by-type')).toHaveLength(1)
    expect(await rows()).toBe(rowCount)
  })

  it('starts a new search on the first page', async () => {
    const { user, network } = await openClient(PATH, NOW)
    await user.click(await screen.findByText('售票明细'))
    await user.click(await screen.findByText('3', { selector: '.number' }))
    await waitFor(() => expect(reportCalls(network.calls, 'sale-detail').at(-1)).toContain('page=3'))

    // Uses a number from the third column as the keyword, so the search has at least one result.
    // The check below expects it to start with TK.
    const number = (await table()).querySelector('tbody td:nth-child(3)')!.textContent!.trim()
    await user.type(screen.getByPlaceholderText('票号 / 订单号'), `${number}{Enter}`)
    // The search was started on page 3. Keeping that page for a single result would show an empty
    // table.
    await waitFor(() =>
      expect(reportCalls(network.calls, 'sale-detail').at(-1)).toMatch(/page=1&.*keyword=TK/),
    )
    await waitFor(async () => expect(await rows()).toBeGreaterThan(0))
  })

  it('stays on the page that failed to load', async () => {
    const { user, network } = await openClient(PATH, NOW)
    await user.click(await screen.findByText('售票明细'))
    await user.click(await screen.findByText('3', { selector: '.number' }))
    await waitFor(async () => expect(await rows()).toBe(20))
    // Remembered from page 3, to check after the retry that the total is the same again.
    const total = screen.getByText(/^共 \d+ 条$/, { selector: '.count' }).textContent!
    const reconnect = network.disconnect('/api/v1/report/sale-detail')
    await user.click(screen.getByText('4', { selector: '.number' }))
    const retry = await screen.findByText('重新加载')
    // The rows of page 3 must not stay under the number of page 4.
    expect(await rows()).toBe(0)
    reconnect()
    await user.click(retry)
    await screen.findByText(total, { selector: '.count' })
    const pages = reportCalls(network.calls, 'sale-detail').map((call) => /page=(\d+)/.exec(call)![1])
    // The failed request for page 4 is followed by another one for page 4, not by a return to page
    // 1 or 3.
    expect(pages).toEqual(['1', '3', '4', '4'])
  })

  it('accepts a start after the old end, and sends one request with both dates in order', async () => {
    const { user, network } = await openClient(PATH, NOW)
    await screen.findByText('共 7 条')
    const sendReply = holdReply(network, 'day')
    // Types the dates in reverse. The page has to swap them, which gives 2027-02-20 to 2027-02-21
    // and therefore two rows.
    await type(user, '开始', '2027-02-21')
    await type(user, '结束', '2027-02-20')
    await user.click(screen.getByText('查询'))
    sendReply()
    await screen.findByText('共 2 条')
    expect(screen.getByPlaceholderText<HTMLInputElement>('结束').value).toBe('2027-02-21')
    // slice(1) leaves out the request made when the page was opened. Exactly one may follow, so
    // changing the single dates must not send any.
    expect(reportCalls(network.calls, 'day').slice(1)).toEqual([
      'GET /api/v1/report/day?from=2027-02-20&to=2027-02-21',
    ])
  })

  it('keeps changed columns until another report is selected', async () => {
    const { user } = await openClient(PATH, NOW)
    await user.click(await screen.findByText('表头设置'))
    await user.click(await screen.findByLabelText('显示退款额'))
    await user.type(screen.getByLabelText('第 2 列的名称'), '（张）')
    await user.click(screen.getAllByText('下移')[0]!)
    // Hiding the refunds moves the net income to fourth place, and moving the first column down
    // swaps the date and the quantity. The typed text was added to the existing column name.
    expect((await headers()).slice(0, 4)).toEqual(['售票量（张）', '日期', '销售额', '净收入'])

    await user.click(screen.getByText('全选（显示所有列）'))
    await screen.findByText('已全选 9 列')
    // The same control clears the selection once all nine columns are selected.
    await user.click(screen.getByText('全选（显示所有列）'))
    await screen.findByText('已取消全部列，请至少勾选 1 列后再查看报表')
    await user.click(screen.getByText('取消'))

    await user.click(screen.getByText('按班次'))
    await user.click(screen.getByText('按日'))
    // Selecting another report and coming back restores the names, the order and the hidden refund
    // column.
    expect((await headers()).slice(0, 4)).toEqual(['日期', '售票量', '销售额', '退款额'])
  })

  it('shows an error instead of "no data" when loading failed', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      ...NOW,
      // The connection is cut before the page sends its first request, so there are no earlier
      // rows that could hide the error.
      prepare: ({ network }) => {
        reconnect = network.disconnect('/api/v1/report')
      },
    })
    const retry = await screen.findByText('重新加载')
    expect(screen.queryByText('该区间暂无数据')).toBeNull()
    reconnect()
    await user.click(retry)
    await screen.findByText('共 7 条')
  })
})

describe('the report toolbar', () => {
  it('exports the visible columns and the selected period', async () => {
    const files = collectDownloads()
    const { user, network } = await openClient(PATH, NOW)
    await screen.findByText('共 7 条')
    await type(user, '开始', '2027-02-01')
    await type(user, '结束', '2027-02-03')
    await user.click(screen.getByText('查询'))
    await screen.findByText('共 3 条')
    await user.click(screen.getByText('表头设置'))
    await user.click(await screen.findByLabelText('显示退款额'))
    await user.click(screen.getByText('确定'))
    await user.click(screen.getByText('导出 CSV'))
    await screen.findByText('已导出 3 行')
    expect(reportCalls(network.calls, 'export')[0]).toContain('type=day&from=2027-02-01&to=2027-02-03')
    const text = await files[0]!.text
    // The standard Blob.text drops a leading byte order mark, but a test DOM may keep it, so the
    // pattern accepts both. The refund column is missing because it was hidden before the export.
    expect(text.split('\r\n')[0]).toMatch(/^\uFEFF?日期,售票量,销售额（元）,净收入（元）/)
  })

  // Covers a reply without text, one with nothing but a byte order mark, and one with a header but
  // no rows.
  it.each([{}, { csv: '\uFEFF' }, { csv: '日期', rowCount: 0 }])(
    'exports no empty file: %j',
    async (data) => {
      const files = collectDownloads()
      const { user, network } = await openClient(PATH, NOW)
      network.intercept('/api/v1/report/export', async () => Response.json({ code: 0, data }))
      await user.click(await screen.findByText('导出 CSV'))
      await screen.findByText('当前无可导出数据')
      expect(files).toEqual([])
    },
  )

  it('cancels an export when the page is left, without a message', async () => {
    const files = collectDownloads()
    const { user, network, router } = await openClient(PATH, NOW)
    let ended: AbortSignal | null | undefined
    await screen.findByText('共 7 条')
    // Kept before the stub replaces it, so that the other requests still reach the demo service.
    const send = fetch
    vi.stubGlobal('fetch', (path: string, init?: RequestInit) => {
      // Remembers the signal of the export request, which later tells whether the page has
      // cancelled it.
      if (path.includes('/report/export')) ended = init?.signal
      return send(path, init)
    })
    // Never answers, so the request can end only by being cancelled.
    network.intercept('/api/v1/report/export', () => new Promise(() => {}))
    await user.click(screen.getByText('导出 CSV'))
    await waitFor(() => expect(ended).toBeTruthy())
    await router.push('/admin/order/list')
    await waitFor(() => expect(ended?.aborted).toBe(true))
    // Gives a message about the cancelled request time to appear before the check that there is
    // none.
    await new Promise((settled) => setTimeout(settled, 20))
    expect(screen.queryByText(/请求超时|导出失败/)).toBeNull()
    expect(files).toEqual([])
  })

  it('escapes HTML in names on the printed sheet', async () => {
    const { user } = await openClient(PATH, {
      ...NOW,
      prepare: ({ service }) => {
        // Renames the ticket type in the orders before the page loads, so the markup reaches the
        // sheet by way of the report data.
        for (const order of orderBook(service.world.tenant(1)).orders) order.ticketTypeName = '<img src=x>票'
      },
    })
    await user.click(await screen.findByText('按票型'))
    await screen.findByText(/^共 [1-9]/)
    await user.click(screen.getByText('打印 / 预览'))
    // The sheet is an HTML string for a frame. An unescaped name would become an element there
    // instead of text.
    const sheet = (await screen.findByTitle<HTMLIFrameElement>('报表预览')).srcdoc
    expect(sheet).toContain('&lt;img src=x&gt;票')
    expect(sheet).toContain('票型销售报表')
    expect(sheet).toContain('统计区间：2027-02-23 至 2027-03-01')
    expect(sheet).toContain('制表人：沈知远')
  })

  it('does not print a period whose figures are still loading', async () => {
    const { user, network } = await openClient(PATH, NOW)
    await screen.findByText('共 7 条')
    const sendReply = holdReply(network, 'day')
    await type(user, '开始', '2027-02-01')
    await type(user, '结束', '2027-02-02')
    await user.click(screen.getByText('查询'))
    // The new dates are selected, but their reply is held. Printing now would put the old seven
    // days under the new period.
    await user.click(screen.getByText('打印 / 预览'))
    await screen.findByText('当前无数据，请先查询')
    sendReply()
    await screen.findByText('共 2 条')
    await user.click(screen.getByText('打印 / 预览'))
    const sheet = (await screen.findByTitle<HTMLIFrameElement>('报表预览')).srcdoc
    expect(sheet).toContain('统计区间：2027-02-01 至 2027-02-02')
    // Counts the dates directly followed by a tag. The first date of the period line is followed
    // by a space and is not among them.
    expect(sheet.match(/2027-02-\d\d</g)).toHaveLength(3)
  })

  it('prints only once when the button is clicked twice', async () => {
    const { user } = await openClient(PATH, NOW)
    await screen.findByText('共 7 条')
    await user.click(screen.getByText('打印 / 预览'))
    const print = await screen.findByText('打印')
    await user.click(print)
    // Clicks the same element again without waiting, as in a fast double click.
    await user.click(print)
    const printed = document.querySelectorAll('iframe[aria-hidden]')
    // Removes the frames before the check, so that they don't stay in the document for later tests
    // if it fails.
    for (const frame of printed) frame.remove()
    expect(printed).toHaveLength(1)
  })

  it('prints nothing without rows', async () => {
    const { user } = await openClient(PATH, {
      ...NOW,
      prepare: ({ network }) => {
        // Without the daily report there are no rows, and the page must say so instead of opening
        // an empty sheet.
        network.disconnect('/api/v1/report/day')
      },
    })
    await user.click(await screen.findByText('打印 / 预览'))
    await screen.findByText('当前无数据，请先查询')
  })
})

it('hides export and analysis without the permissions', async () => {
  await openClient(PATH, { ...NOW, as: 'leader01' })
  await screen.findByText('共 7 条')
  expect(screen.queryByText('导出 CSV')).toBeNull()
  expect(screen.queryByText('报表分析')).toBeNull()
})

describe('the credit alert', () => {
  // In cents, around a threshold of 1000 yuan: exactly on it, one cent above it, and missing. The
  // first is listed, the second is not, and the third counts as 0 and is listed.
  const REMAINING_CREDIT = [100_000, 100_001, undefined]
  const openAgencies = (threshold: string) =>
    openClient(PATH, {
      ...NOW,
      prepare: ({ network }) => {
        // Must be stored before the page opens. Unlike the credit in the replies, the threshold is
        // in yuan.
        localStorage.setItem('tp_agency_credit_threshold', threshold)
        const rows = REMAINING_CREDIT.map((remainingCent, index) => ({
          agencyName: `旅行社${index + 1}`,
          qty: 2,
          settleAmountCent: 1250,
          remainingCent,
        }))
        network.intercept('/api/v1/report/agency', async () => Response.json({ code: 0, data: { rows } }))
      },
    })

  it('lists agencies with credit at or below the threshold after every load', async () => {
    const { user } = await openAgencies('1000')
    await user.click(await screen.findByText('旅行社'))
    const dialog = within(await screen.findByRole('dialog', { name: '授信额度预警' }))
    dialog.getByText('以下旅行社剩余授信已低于阈值（¥1000.00）：')
    expect(dialog.getAllByText(/：剩余/).map((line) => line.textContent)).toEqual([
      '旅行社1：剩余 ¥1000.00',
      '旅行社3：剩余 ¥0.00',
    ])
    await user.click(dialog.getByText('知道了'))
    // Closing the dialog leaves a notice with the number of agencies on the page.
    await screen.findByText('2 家旅行社剩余授信低于阈值 ¥1000.00')

    // Loading the same figures again must open the dialog again, although it was already
    // dismissed.
    await user.click(screen.getByText('查询'))
    await screen.findByText('以下旅行社剩余授信已低于阈值（¥1000.00）：')
  })

  it.each(['', '0', '-5', 'many'])(
    'is off with a threshold of "%s" until a valid one is saved',
    async (stored) => {
      const { user, network } = await openAgencies(stored)
      await user.click(await screen.findByText('旅行社'))
      // Three agencies with 2 tickets and 1250 cents each make 6 tickets and 3750 cents.
      await screen.findByText('共 3 家 · 合计 6 张 / ¥37.50')
      expect(screen.queryByText(/低于阈值/)).toBeNull()

      await user.click(screen.getByText('授信预警阈值：未设置'))
      const amount = await screen.findByLabelText('阈值')
      await user.clear(amount)
      // Less than a cent apart from its display: it is shown rounded as 0.02 but stored as typed.
      // The agency without a credit figure counts as 0 and triggers the alert.
      await user.type(amount, '0.016')
      await user.click(screen.getByText('保存'))
      await screen.findByText('以下旅行社剩余授信已低于阈值（¥0.02）：')
      expect(localStorage.getItem('tp_agency_credit_threshold')).toBe('0.016')
      // One request comes from opening the report and one from saving the threshold.
      expect(reportCalls(network.calls, 'agency')).toHaveLength(2)
    },
  )
})

it('covers thirty days of partner sales without a selected range, on the screen and in the export', async () => {
  const { user, network } = await openClient(PATH, NOW)
  await user.click(await screen.findByText('OTA'))
  await screen.findByText(/^共 \d+ 行/)
  // The icon that clears the range belongs to the hovered state of the date field.
  await user.hover(screen.getByPlaceholderText('开始'))
  await user.click(document.querySelector('.el-date-editor .el-range__close-icon')!)
  // Thirty days including both ends: one in January, 28 in February and one in March.
  await waitFor(() =>
    expect(reportCalls(network.calls, 'ota').at(-1)).toContain('from=2027-01-31&to=2027-03-01'),
  )
  // The files are not needed here. The call is made for its replacements, without which the export
  // could not finish in the test DOM.
  collectDownloads()
  await user.click(screen.getAllByText('导出 CSV')[0]!)
  await screen.findByText(/^已导出/)
  expect(reportCalls(network.calls, 'export').at(-1)).toContain('type=ota&from=2027-01-31&to=2027-03-01')
})

describe('the analysis', () => {
  const openAnalysis = async () => {
    const client = await openClient(PATH, NOW)
    await client.user.click(await screen.findByText('报表分析'))
    await screen.findByText('时间 明细')
    return client
  }
  const choose = async (user: User, dimension: string) => {
    await user.click(screen.getByLabelText('分析维度', { selector: 'input' }))
    await user.click(await screen.findByText(dimension, { selector: '.el-select-dropdown__item span' }))
  }

  it('shows another dimension, and exports and prints it', async () => {
    const files = collectDownloads()
    const { user } = await openAnalysis()
    await choose(user, '客源地')
    await screen.findByText('按大区汇总')
    expect(await headers()).toContain('所属大区')
    expect(screen.queryByLabelText('分析粒度')).toBeNull()

    // The second button belongs to the analysis, and the first to the report above it.
    await user.click(screen.getAllByText('导出 CSV')[1]!)
    await screen.findByText(/^已导出/)
    expect(files[0]!.name).toBe('客源地维度分析报表-2027-02-23_2027-03-01.csv')
    expect(await files[0]!.text).toMatch(/^\uFEFF?地区码,客源地,所属大区,售票量/)
    await user.click(screen.getAllByText('打印 / 预览')[1]!)
    expect((await screen.findByTitle<HTMLIFrameElement>('报表预览')).srcdoc).toContain('客源地维度分析报表')
  })

  it('requests no trend for the comparison of sales and checks', async () => {
    const { user, network } = await openAnalysis()
    // Opening the analysis has already requested a trend for the time dimension, so the later
    // check compares with this number and not with 0.
    const callsBefore = reportCalls(network.calls, 'analysis/trend').length
    await choose(user, '售检票')
    await screen.findByText(/没有独立的趋势分组/)
    await screen.findByText('售检票 明细')
    expect(reportCalls(network.calls, 'analysis/trend')).toHaveLength(callsBefore)
  })

  it('stays visible when only its trend fails, and covers a month there without a selected range', async () => {
    const { user, network } = await openAnalysis()
    // Cuts off the trend alone. The details come from another address and must keep their seven
    // rows.
    const reconnect = network.disconnect('/api/v1/report/analysis/trend')
    await user.click(screen.getByText('刷新趋势'))
    const retry = await screen.findByText('重新加载')
    screen.getByText('时间 明细')
    expect(await rows()).toBe(7)
    reconnect()
    await user.hover(screen.getByPlaceholderText('开始'))
    await user.click(document.querySelector('.el-date-editor .el-range__close-icon')!)
    await waitFor(() => expect(retry.isConnected).toBe(false))
    // Without a range the two requests differ on purpose: the trend covers thirty days, the
    // details only the last seven.
    expect(reportCalls(network.calls, 'analysis/trend').at(-1)).toContain('from=2027-01-31&to=2027-03-01')
    expect(reportCalls(network.calls, 'analysis?').at(-1)).toContain('from=2027-02-23&to=2027-03-01')
  })
})
