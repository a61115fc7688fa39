/*
 * Tests the calendar that sets how tickets are sold on each day. The clock is fixed in each test,
 * because the month shown and the mark for today depend on it. Cells are found by their whole
 * text, so waiting for a cell such as 20 with a mode also checks that the calendar shows the new
 * setting. Other tests change the stored modes directly or break the network after the calendar
 * has loaded.
 */
import { describe, expect, it } from 'vitest'
import { keyOf, saleModes } from '#demo/saleModes/saleModeCalendar'
import { loseReply, openClient, screen, removePermission, waitFor, within } from '#testing'

const PATH = '/admin/ticket/mode'
const CALENDAR = '/api/v1/sale-mode/calendar'

/** Finds the cell of a day by its text: day number, today mark and mode. */
const dayCell = (text: RegExp) =>
  screen.findByText((_, cell) => cell?.role === 'gridcell' && text.test(cell.textContent ?? ''))

describe('the sale-mode calendar', () => {
  it('marks the local date early in the morning on the first day of a month', async () => {
    // Where local time is eight hours ahead of UTC, 07:00 on 1 October is still 30 September in
    // UTC, so a date taken from UTC would mark the wrong day.
    await openClient(PATH, { as: 'manager', now: '2027-10-01 07:00' })
    const today = await dayCell(/^1今普通售票一证 3 张/)
    expect(today.title).toBe('未配置，走默认模式')
    const holiday = await dayCell(/^2实名制预约一证 1 张/)
    expect(holiday.title).toBe('国庆假期预约制')
  })

  it('sets the mode of a day, and resets it after a confirmation when the response is lost', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: '2027-10-01 09:00' })
    await user.click(await dayCell(/^20普通售票/))
    const dialog = within(await screen.findByRole('dialog', { name: '设置 2027-10-20' }))
    await user.click(dialog.getByText('实名制预约（一证 1 张）'))
    await user.type(dialog.getByLabelText('备注'), '潮汐节')
    await user.click(dialog.getByText('保存'))
    await screen.findByText('已设置 1 天')
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

    const changed = await dayCell(/^20实名制预约/)
    // The remark becomes the tooltip of the cell.
    expect(changed.title).toBe('潮汐节')
    await user.click(changed)
    await user.click(await screen.findByText('删除配置（回落默认）'))
    await screen.findByText(/该日将回落到默认的「普通售票」/)
    // The setting is removed and only the reply is lost, so the cell must still return to the
    // default.
    network.intercept('/api/v1/sale-mode/remove', loseReply)
    await user.click(screen.getByText('确定'))
    await dayCell(/^20普通售票/)
  })

  it('keeps the setting of a colleague, and asks before a range replaces a holiday', async () => {
    const { user, service, network } = await openClient(PATH, { as: 'manager', now: '2027-10-01 09:00' })
    const cell = await dayCell(/^20普通售票/)
    const modes = saleModes(service.world.tenant(1))
    const date = '2027-10-20'
    // Stored after the calendar has loaded, so the cell still shows the default mode while the
    // service already has another.
    modes.put({ key: keyOf(1, date), scenicId: 1, date, mode: 'REALNAME', remark: '大潮' })
    await user.click(cell)
    // The dialog must show the stored remark and not the outdated state of the cell.
    await screen.findByDisplayValue('大潮')
    // Appends to the loaded remark, which gives 大潮日. The mode is not touched and must stay
    // REALNAME.
    await user.type(screen.getByLabelText('备注'), '日')
    await user.click(screen.getByText('保存'))
    await dayCell(/^20实名制预约/)
    expect(modes.get(keyOf(1, date))).toMatchObject({ mode: 'REALNAME', remark: '大潮日' })
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

    await user.click(screen.getByText('批量设置'))
    await user.type(await screen.findByPlaceholderText('开始'), '2027-10-18')
    // The range crosses into November and contains 20 October, the one day with a different mode
    // that the question must name.
    await user.type(screen.getByPlaceholderText('结束'), '2027-11-02{Enter}')
    await user.click(screen.getByText('普通售票（一证 3 张）'))
    await user.click(screen.getByText('保存'))
    await screen.findByText(/^其中 1 天已设为「实名制预约」（2027-10-20 起）/)
    // Clicks the button of the confirmation, not one with the same text in the dialog behind it.
    await user.click(screen.getByText('取消', { selector: '.el-message-box__btns span' }))
    // Waits for open requests, so that a range saved by mistake would be noticed by the next
    // check.
    await network.answered()
    expect(modes.get(keyOf(1, date)).mode).toBe('REALNAME')
  })

  it('sets a range including both ends', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: '2027-11-01 09:00' })
    await dayCell(/^1今/)
    await user.click(screen.getByText('批量设置'))
    await user.click(await screen.findByText('保存'))
    await screen.findByText('请选择日期区间')
    // Without a range, nothing may be sent to the service.
    expect(network.calls.filter((call) => call.startsWith('POST /api/v1/sale-mode'))).toEqual([])

    await user.type(screen.getByPlaceholderText('开始'), '2027-11-08')
    await user.type(screen.getByPlaceholderText('结束'), '2027-11-10{Enter}')
    await user.click(screen.getByText('保存'))
    // 8, 9 and 10 November make 3 days. The 10th must change and the 11th must not, which checks
    // the end of the range.
    await screen.findByText('已设置 3 天')
    // No mode was chosen in the dialog, so this is the one it preselects.
    await dayCell(/^10实名制预约/)
    await dayCell(/^11普通售票/)
  })

  it('reports a failed save, and keeps the typed text', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: '2027-11-01 09:00' })
    await user.click(await dayCell(/^20普通售票/))
    await user.type(await screen.findByLabelText('备注'), '潮汐节')
    network.disconnect('/api/v1/sale-mode/set')
    await user.click(screen.getByText('保存'))
    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(screen.getByLabelText<HTMLInputElement>('备注').value).toBe('潮汐节')
  })

  it('does not show a month that failed to load as one without settings', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: '2027-09-30 09:00' })
    await dayCell(/^30今普通售票/)
    // Disconnected only after September is shown, so that just the next month fails to load.
    const reconnect = network.disconnect(CALENDAR)
    await user.click(screen.getAllByLabelText('下个月')[0]!)
    const retry = await screen.findByText('重新加载')
    // Cells with the default mode would wrongly suggest that October has no settings.
    expect(screen.queryByText('普通售票')).toBeNull()
    reconnect()
    await user.click(retry)
    await dayCell(/^1实名制预约/)
  })

  it('is read-only without the permission to edit', async () => {
    const { user } = await openClient(PATH, {
      as: 'manager',
      now: '2027-11-01 09:00',
      // The permission is taken away in `prepare`, before the page is used.
      prepare: ({ service }) => removePermission(service, 'ticket:mode:edit'),
    })
    // Clicking a day must not open the dialog, and the button for ranges must be missing.
    await user.click(await dayCell(/^20普通售票/))
    expect(screen.queryByText('批量设置')).toBeNull()
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  })
})
