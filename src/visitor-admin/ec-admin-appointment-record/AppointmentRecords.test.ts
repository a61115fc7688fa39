/*
 * Searches, verifies and cancels bookings as a manager at a fixed time. The first tests use the
 * demo bookings and narrow the list to one visitor before acting on the row. The last one replaces
 * the reply of the list, to show how rows with other field names and status words are read.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { appointments } from '#demo/ec/appointments/appointmentBook'

const PATH = '/ec/admin/appointment/record'
const LIST = '/api/v1/ec/appointment/record/admin/list'
const open = () => openClient(PATH, { as: 'manager', now: '2027-03-09 09:30' })
/**
 * Searches the page again on each call, so that after a reload the test doesn't hold on to an old
 * row.
 */
const rowWith = async (text: string) => within((await screen.findByText(text)).closest('tr')!)

it('the bookings page finds a booking by the visitor’s name, verifies it, and offers no further actions', async () => {
  const { user, network } = await open()
  await user.type(await screen.findByPlaceholderText('预约号 / 姓名 / 手机号'), '叶初晴{Enter}')
  await screen.findByText('共 1 条记录')
  // The search text is sent as `phone` even when it is a name; the encoded value is 叶初晴.
  expect(network.calls.at(-1)).toBe(`GET ${LIST}?page=1&size=20&phone=%E5%8F%B6%E5%88%9D%E6%99%B4`)
  const row = await rowWith('叶初晴')
  await user.click(row.getByText('核销'))
  await user.click(await screen.findByText('核销', { selector: '.el-message-box__btns *' }))
  await screen.findByText('核销成功')
  await waitFor(async () => (await rowWith('叶初晴')).getByText('已核销'))
  expect((await rowWith('叶初晴')).queryByText('取消')).toBeNull()
})

it('the bookings page cancels a booking only after confirmation', async () => {
  const { user, network, service } = await open()
  await user.type(await screen.findByPlaceholderText('预约号 / 姓名 / 手机号'), '叶初晴{Enter}')
  await screen.findByText('共 1 条记录')
  // The first answer leaves the box without cancelling, the second one confirms.
  for (const choice of ['返回', '取消预约']) {
    await user.click((await rowWith('叶初晴')).getByText('取消'))
    await user.click(await screen.findByText(choice, { selector: '.el-message-box__btns *' }))
    // The box must be gone before the next round, or its buttons could be found in place of those
    // of the new box.
    await waitFor(() => expect(screen.queryByText(/^确定取消预约/)).toBeNull())
  }
  await waitFor(async () => (await rowWith('叶初晴')).getByText('已取消'))
  expect(appointments(service.world.tenant(1)).where(({ status }) => status === 2)).not.toEqual([])
  // Counts the writes of both rounds, so going back must have sent nothing.
  expect(network.calls.filter((call) => call.startsWith('POST') || call.startsWith('PUT'))).toHaveLength(1)
})

it('the bookings page goes to the last page with rows when a filter leaves the current page empty', async () => {
  const { user } = await open()
  await user.click(await screen.findByText('5', { selector: '.el-pager *' }))
  // Typing alone doesn't filter; the click on 查询 does. Only one booking matches, so the fifth page
  // would be empty.
  await user.type(screen.getByPlaceholderText('预约号 / 姓名 / 手机号'), '叶初晴')
  await user.click(screen.getByText('查询'))
  await rowWith('叶初晴')
})

it('the bookings page accepts alternative field names, and a status sent as a word', async () => {
  // The rows cover a known word with alternative fields, a second word for verified, an unknown
  // word and no status at all. The unknown one is shown as sent and can't be verified; the missing
  // one counts as pending.
  const list = [
    { id: 7, name: '林晚', slot: '上午场', count: 2, status: 'pending' },
    { id: 8, name: '苏合', status: 'done' },
    { id: 9, name: '江澄', status: 'paused' },
    { id: 10, name: '陶然' },
  ]
  const { user } = await openClient(PATH, {
    as: 'manager',
    prepare({ network }) {
      // Set up in `prepare`, so that the first load already gets these rows, whatever page or
      // filter is asked for.
      network.intercept(LIST, async () => Response.json({ code: 0, data: { list, total: 4 } }))
    },
  })
  const pending = await rowWith('林晚')
  for (const text of ['7', '上午场', '2', '待核销']) pending.getByText(text)
  expect((await rowWith('苏合')).getByText('已核销')).toBeTruthy()
  expect((await rowWith('江澄')).getByText('paused')).toBeTruthy()
  expect((await rowWith('江澄')).queryByText('核销')).toBeNull()
  await user.click((await rowWith('陶然')).getByText('取消'))
  // Without a `recordId`, the question names the booking by its `id`.
  await screen.findByText('确定取消预约「10」吗？')
})
