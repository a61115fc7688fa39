/*
 * Plays through opening a shift and handing it over on the shift page, with a demo service that
 * each test gets anew. A shift has to be opened before cash can be counted, so every test starts
 * with that step. The cases cover differences in cash, sales and shifts from another window, and
 * requests that fail before or after the service has handled them.
 */
import { expect, it } from 'vitest'
import { openShiftOf } from '#demo/shifts/shiftBook'
import { loseReply, openClient, screen, within } from '#testing'

const PATH = '/admin/ticket/shift'

it('opens a shift with a cash float, and hands it over with the counted cash', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('立即开班'))
  const float = await screen.findByLabelText('备用金（元）')
  await user.clear(float)
  await user.type(float, '80.1')
  await user.click(screen.getByText('确认开班'))

  await user.click(await screen.findByText('交班扎账'))
  await screen.findByText('系统应收现金 ¥80.10，请录入实际清点金额')
  // The count starts at the expected amount, so there is no difference until it is edited.
  screen.getByText('账实相符')
  const counted = screen.getByLabelText('点钞金额（元）')
  await user.clear(counted)
  // Leaving the field with Tab commits the typed number. 80.00 counted against 80.10 expected is
  // 0.10 short.
  await user.type(counted, '80{Tab}')
  await screen.findByText('短款 ¥0.10')
  await user.click(screen.getByText('确认交班'))

  await screen.findByText('立即开班')
  const row = within((await screen.findByText('短款 0.10')).closest('tr')!)
  row.getByText('沈知远')
  row.getByText('已交班')
})

it('compares the counted cash with the current sales, also from other windows', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('立即开班'))
  await user.click(await screen.findByText('确认开班'))
  const handOver = await screen.findByText('交班扎账')
  // Raises the cash of the open shift in the service after the page has loaded. The shift began
  // with 0, so the dialog must show 12050 cents, 120.50 yuan, which takes a new request on the
  // click.
  openShiftOf(service.world.tenant(1), 2)!.floatCent += 12_050
  await user.click(handOver)
  await screen.findByText('系统应收现金 ¥120.50，请录入实际清点金额')
})

it('shows the existing shift if one is already open', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('立即开班'))
  const headers = { Authorization: `Bearer ${localStorage.getItem('tp_access_token')}` }
  // Opens the shift past the page, as another window would. The dialog is already open and doesn't
  // know of it.
  await fetch('/api/v1/shift/open', { method: 'POST', headers, body: '{}' })
  await user.click(await screen.findByText('确认开班'))

  await screen.findByText('当前已有进行中的班次')
  const row = within((await screen.findAllByText('当班中', { selector: 'td *' }))[0]!.closest('tr')!)
  row.getByText('—')
})

it('requires a count, and hands over only once when the response is lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('立即开班'))
  await user.click(await screen.findByText('确认开班'))
  const reconnect = network.disconnect('/api/v1/shift/current')
  await user.click(await screen.findByText('交班扎账'))
  await screen.findByText('无法连接到服务，请确认后端已启动')
  // Without the expected amount there is nothing to compare with, so the dialog must stay closed.
  expect(screen.queryByText('确认交班')).toBeNull()
  reconnect()

  await user.click(await screen.findByText('交班扎账'))
  await user.type(await screen.findByLabelText('备注'), '零钱已封存')
  // An empty field must not count as 0, which would be a valid amount.
  await user.clear(screen.getByLabelText('点钞金额（元）'))
  await user.click(screen.getByText('确认交班'))
  await screen.findByText('请录入实际清点的金额')

  await user.type(screen.getByLabelText('点钞金额（元）'), '5{Tab}')
  // Here the request doesn't reach the service, so looking for the handover finds nothing. The
  // form must stay as it was for another attempt.
  const reconnectHandover = network.disconnect('/api/v1/shift/close')
  await user.click(screen.getByText('确认交班'))
  await screen.findByText(/目前没有查到/)
  await user.click(screen.getByText('知道了'))
  expect(screen.getByLabelText<HTMLTextAreaElement>('备注').value).toBe('零钱已封存')

  reconnectHandover()
  // Now the service does hand over and the reply is lost. The page has to find the finished
  // handover and report success.
  network.intercept('/api/v1/shift/close', loseReply)
  await user.click(screen.getByText('确认交班'))
  await screen.findByText('交班完成')
  // The float was 0, so 5 counted is 5.00 too much.
  await screen.findByText('长款 5.00')
})
