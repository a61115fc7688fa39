/*
 * Drives the sentiment page as a manager against the demo service, and checks both what the page
 * shows and what the service has stored. Each test opens its own client and uses its network to
 * lose, replace or cut off replies. Saving is asynchronous, so a stored result is awaited with
 * waitFor or read after a message on the page.
 */
import { expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within, type Network } from '#testing'
import type { DemoService } from '#demo/index'
import { workOrders } from '#demo/sentiment/workOrders'

const savedOrders = ({ world }: DemoService) => workOrders(world.tenant(1)).all()

/**
 * Takes the first match and climbs to its list item, so that later queries see only that entry.
 */
const entryOf = async (text: string | RegExp, { selector = 'li *' } = {}) =>
  within((await screen.findAllByText(text, { selector }))[0]!.closest('li')!)

/**
 * Value and hint follow each other without a space: 2 open orders of 5 read as "2共 5 个工单".
 */
const card = (label: string) => screen.getByText(label, { selector: 'dt' }).parentElement!.textContent

const open = (prepare?: (client: { network: Network }) => void) =>
  openClient('/admin/sentiment', { as: 'manager', prepare })

it('creates only one work order for a bad review when the response is lost', async () => {
  const { user, service, network } = await open()
  const before = savedOrders(service).length
  await user.click((await entryOf(/东大门排了五十分钟/)).getByText('转工单'))
  const dept = await screen.findByLabelText('责任部门')
  expect(screen.getByLabelText<HTMLInputElement>('主题').value).toBe('排队')
  // The first attempt has no department. It must show the message and create nothing, or the count
  // below would be off by one.
  await user.clear(dept)
  await user.click(screen.getByText('创建工单'))
  await screen.findByText('请选择或输入责任部门')
  await user.type(dept, '票务中心')
  // Only the first reply is lost, as the handler removes itself before it passes the request on. A
  // repeated request gets a normal answer.
  const restore = network.intercept('/api/v1/sentiment/workflow/create', (pass) => {
    restore()
    return loseReply(pass)
  })
  await user.click(screen.getByText('创建工单'))
  await screen.findByText('已转为工单')
  expect(savedOrders(service)).toHaveLength(before + 1)
  expect(savedOrders(service).at(-1)).toMatchObject({ status: 0, dept: '票务中心', topic: '排队' })
  await waitFor(() => expect(card('待处置工单')).toContain(`共 ${before + 1} 个工单`))
})

it('offers no second work order for a review, whatever status is selected', async () => {
  const { user, service } = await open()
  const { workNo, content } = savedOrders(service).find(({ status }) => status === 1)!
  // Not the entry in the list of orders, which has the same text.
  const reviews = within((await screen.findByText('最新评论')).closest('section')!)
  const review = within((await reviews.findByText(content)).closest('li')!)
  await review.findByText(workNo)
  await user.click(within(screen.getByLabelText('工单状态')).getByText('已回复'))
  // The status filters the orders, not the reviews. The total of 2 shows that the filtered list
  // has arrived, and only then is the review checked again.
  await waitFor(() => expect(card('待处置工单')).toContain('共 2 个工单'))
  review.getByText(workNo)
  expect(review.queryByText('转工单')).toBeNull()
})

it('assigns and answers a waiting order, and clears the reply again', async () => {
  const { user, service } = await open()
  const order = savedOrders(service).find(({ status }) => status === 0)!
  const handle = async (button: string) =>
    user.click((await entryOf(order.workNo, { selector: 'li .line:first-child *' })).getByText(button))

  await handle('指派 / 回复')
  expect(
    (await screen.findByLabelText<HTMLInputElement>('处理中', { selector: '.form-dialog input' })).checked,
  ).toBe(true)
  await user.type(screen.getByLabelText('回复内容'), '已加派保洁')
  await user.click(screen.getByText('保存'))
  await waitFor(() => expect(order).toMatchObject({ status: 1, reply: '已加派保洁' }))
  await waitFor(() => expect(document.querySelector('.form-dialog')).toBeNull())

  await handle('更新处置')
  await user.clear(await screen.findByLabelText('回复内容'))
  await user.click(screen.getByText('保存'))
  // The updateOf function leaves an empty reply out of the update, and the stored one must then be
  // gone rather than kept.
  await waitFor(() => expect(order.reply).toBeUndefined())
})

it('keeps the reply that a colleague has written since the list was loaded', async () => {
  const { user, service } = await open()
  const order = savedOrders(service).find(({ status }) => status === 0)!
  const entry = await entryOf(order.workNo, { selector: 'li .line:first-child *' })
  // Changes the stored order while the page still shows the old one, so the button is that of a
  // waiting order. Saving a new department must not overwrite the status 2 and the reply.
  Object.assign(order, { status: 2, reply: '已加派保洁' })
  await user.click(entry.getByText('指派 / 回复'))
  const dept = await screen.findByLabelText('责任部门')
  await user.clear(dept)
  await user.type(dept, '票务中心')
  await user.click(screen.getByText('保存'))
  await waitFor(() => expect(order.dept).toBe('票务中心'))
  expect(order).toMatchObject({ status: 2, reply: '已加派保洁' })
})

it('counts the orders of the selected status, and shows no outdated ones when loading fails', async () => {
  const { user, network } = await open()
  await waitFor(() => expect(card('待处置工单')).toContain('2共 5 个工单'))
  const filter = within(await screen.findByLabelText('工单状态'))
  await user.click(filter.getByText('已回复'))
  // Neither of the two selected orders has the status 0 or 1, so the number of open ones is 0.
  await waitFor(() => expect(card('待处置工单')).toContain('0共 2 个工单'))
  network.disconnect('/api/v1/sentiment/workflow/list')
  await user.click(filter.getByText('待处理'))
  await screen.findByText('重新加载')
  // A failed load says nothing about the number of orders, so neither an old figure nor the text
  // for an empty list may appear.
  expect(card('待处置工单')).toContain('—')
  expect(screen.queryByText('暂无工单')).toBeNull()
})

it('prints the weekly report as plain text, and reports a blocked print window', async () => {
  const reportText = '差评 <img src=x onerror=alert(1)> & 其他'
  const { user } = await open(({ network }) =>
    network.intercept('/api/v1/sentiment/weeklyReport', async () =>
      Response.json({ code: 0, data: { reportText } }),
    ),
  )
  await user.click(await screen.findByText('生成周报'))
  const print = await screen.findByText('打印 / 存 PDF')
  screen.getByText(reportText)

  const openWindow = vi.spyOn(window, 'open').mockReturnValue(null)
  await user.click(print)
  await screen.findByText('浏览器拦截了打印窗口')

  const write = vi.fn()
  // A minimal window whose write function records the page. The page is then parsed as a browser
  // would do it, so a tag taken from the report would show up as an img element.
  const sheet = { document: { open: vi.fn(), write, close: vi.fn() }, addEventListener: vi.fn() }
  openWindow.mockReturnValue(sheet as unknown as Window)
  await user.click(print)
  const page = new DOMParser().parseFromString(write.mock.lastCall![0], 'text/html')
  expect(page.querySelector('img')).toBeNull()
  expect(page.querySelector('pre')!.textContent).toBe(reportText)
})
