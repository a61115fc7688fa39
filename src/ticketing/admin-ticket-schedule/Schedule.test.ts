/*
 * Drives the schedule page through the texts and labels that a user sees, against a demo service
 * with a rota of its own. Each test opens a new client as manager at a fixed time, so the current
 * week doesn't depend on the real date. Where a test needs a special state or a colleague's
 * change, it edits the rota book directly, in `prepare` before the page loads or later behind its
 * back. Failures of the connection are simulated by path, so a test must place them after the
 * requests that have to succeed.
 */
import { describe, expect, it, vi } from 'vitest'
import { rota } from '#demo/rota/rotaBook'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const PATH = '/admin/ticket/schedule'
const WEDNESDAY = '2026-01-07 09:30'

/**
 * The selector accepts text inside table cells alone, so the same words in a form or a message
 * don't match. The text must occur in one cell, because `findByText` rejects when it finds
 * several.
 */
const rowOf = async (text: string) =>
  within((await screen.findByText(text, { selector: 'td *' })).closest('tr')!)

describe('the staff schedule', () => {
  it('adds a person from the staff list, and reports missing fields first', async () => {
    // The name filter is set first, so that the new entry must also show up in a filtered list at
    // the end.
    const { user, network } = await openClient(PATH, { as: 'manager', now: WEDNESDAY })
    await user.type(await screen.findByPlaceholderText('按姓名筛选'), '许海棠{Enter}')
    await screen.findByText('共 5 条')
    await user.click(screen.getByText('新增排班'))
    const save = await screen.findByText('保存')
    await user.click(save)
    await screen.findByText('请输入姓名')

    await user.click(screen.getByLabelText('快速选择'))
    await user.click(await screen.findByText('许海棠（ZD-101） · 景区花名册'))
    expect(screen.getByLabelText<HTMLInputElement>('姓名').value).toBe('许海棠')
    // Selecting her has also set her scenic area, which loads another list of staff.
    await waitFor(() => expect(network.calls.at(-1)).toBe('GET /api/v1/schedule/staff?scenicId=2'))
    // Waits until the select shows her label again after the second list has arrived. The selector
    // leaves out the option with the same text in the dropdown.
    await screen.findByText('许海棠（ZD-101） · 景区花名册', { selector: '.el-select__selected-item *' })
    await user.click(save)
    await screen.findByText('请选择排班日期')

    await user.type(screen.getByLabelText('排班日期'), '2026-01-20{Enter}')
    await user.click(screen.getByLabelText('班次'))
    await user.click(await screen.findByText('下午班', { selector: '.el-select-dropdown *' }))
    await user.click(screen.getByText('指定票型', { selector: '.el-radio *' }))
    await user.click(save)
    await screen.findByText('请勾选可售票型')
    await user.click(screen.getByLabelText('可售票型'))
    await user.click(await screen.findByText('栈道成人票（¥50.00）'))
    // The response is lost, but the entry is found, so it isn't created twice.
    const isPost = () => network.calls.at(-1)!.startsWith('POST')
    // Looking up the entry uses the same path as creating it, so losing every reply would also
    // break the lookup. The latest call in the log is the one being intercepted.
    network.intercept('/api/v1/schedule', (pass) => (isPost() ? loseReply(pass) : pass()))
    await user.click(save)

    const row = await rowOf('2026-01-20')
    for (const text of ['望潮海蚀栈道', '许海棠', '下午班', '14:00 ~ 18:00', '栈道成人票'])
      row.getByText(text)
  })

  it('does not take the entry of a colleague for a new one that failed', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'manager', now: WEDNESDAY })
    await user.click(await screen.findByText('新增排班'))
    await user.type(await screen.findByLabelText('姓名'), '林潮生')
    await user.type(screen.getByLabelText('工号'), 'JC-102')
    await user.type(screen.getByLabelText('排班日期'), '2026-01-11{Enter}')
    await user.click(screen.getByLabelText('班次'))
    await user.click(await screen.findByText('白班', { selector: '.el-select-dropdown *' }))
    const entries = rota(service.world.tenant(1))
    network.intercept('/api/v1/schedule', (pass) => {
      if (!network.calls.at(-1)!.startsWith('POST')) return pass()
      // A copy of another entry of the same person, without its id, so that the book can add it as
      // a new one.
      const { scheduleId: _id, ...entry } = entries.where(({ staffNo }) => staffNo === 'JC-102')[0]!
      // Person and day equal those in the form, and the shift differs: 晚班 here, 白班 there. A lookup
      // by staff number and date alone would take this entry for the new one.
      entries.add({ ...entry, scheduleDate: '2026-01-11', shiftName: '晚班' })
      // `fetch` rejects with a TypeError when the network fails. As `pass` isn't called, the
      // service never gets the request.
      return Promise.reject(new TypeError('no connection'))
    })
    await user.click(screen.getByText('保存'))
    await screen.findByText(/目前没有查到刚才的操作/)
  })

  it('edits an entry, and deletes it after a confirmation', async () => {
    const { user } = await openClient(PATH, { as: 'manager', now: WEDNESDAY })
    await user.type(await screen.findByPlaceholderText('按姓名筛选'), '林潮生{Enter}')
    await screen.findByText('共 5 条')
    await user.click((await rowOf('2026-01-11')).getByText('编辑'))
    await user.type(await screen.findByLabelText('备注'), '顶班')
    await user.click(screen.getByText('保存'))

    const row = await rowOf('顶班')
    row.getByText('08:00 ~ 18:00')
    await user.click(row.getByText('删除'))
    await screen.findByText('确认删除 林潮生 2026-01-11 的排班？')
    await user.click(screen.getByText('确定'))
    await screen.findByText('共 4 条')
  })

  it('saves a cleared remark after a failed attempt, and keeps hours that a colleague has changed', async () => {
    const { user, network, service } = await openClient(PATH, {
      as: 'manager',
      now: WEDNESDAY,
      prepare: ({ service }) => {
        rota(service.world.tenant(1)).all()[0]!.remark = '顶班'
      },
    })
    // This is the object that the service itself holds, so the test can change it like a colleague
    // and read the saved result from it at the end.
    const entry = rota(service.world.tenant(1)).all()[0]!
    const row = await rowOf('顶班')
    // The page has already loaded the list, so its row still has the old end time when the form is
    // opened.
    entry.workEndTime = '16:00'
    await user.click(row.getByText('编辑'))
    await user.clear(await screen.findByLabelText('备注'))
    // Cut off after the form has opened, so that saving is the step that fails. The form must keep
    // its cleared remark for the second attempt.
    const reconnect = network.disconnect(`/api/v1/schedule/${entry.scheduleId}`)
    await user.click(screen.getByText('保存'))
    await screen.findByText(/无法连接到服务/)
    reconnect()
    await user.click(screen.getByText('保存'))
    await screen.findByText('保存成功')
    // `writeOf` turns the empty remark into undefined, and this must clear the stored text instead
    // of leaving it as it was.
    expect(entry).toMatchObject({ workEndTime: '16:00', remark: undefined })
  })

  it('stays on its page after a deletion, and starts a search on the first page', async () => {
    const { user } = await openClient(PATH, {
      as: 'manager',
      now: WEDNESDAY,
      prepare({ service }) {
        const { scheduleId: _id, ...entry } = rota(service.world.tenant(1)).all()[0]!
        // Adds 120 entries, numbered 100 to 219, so that the list is long enough for a third page.
        for (let number = 100; number < 220; number++)
          rota(service.world.tenant(1)).add({
            ...entry,
            staffNo: `LS-${number}`,
            staffName: `帮工${number}`,
            scheduleDate: '2025-10-01',
          })
      },
    })
    await user.click(await screen.findByText('3', { selector: '.el-pager *' }))
    await user.click((await rowOf('帮工180')).getByText('删除'))
    await user.click(await screen.findByText('确定'))
    await waitFor(() => expect(screen.queryByText('帮工180')).toBeNull())
    // This neighbour is on the third page too. It would be gone if the deletion had sent the list
    // back to page one.
    await rowOf('帮工181')

    await user.type(screen.getByPlaceholderText('按姓名筛选'), '帮工{Enter}')
    // The first match can be seen only if the search has left the third page.
    await rowOf('帮工100')
  })

  it('prints the current week under the name of the tenant', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager', now: WEDNESDAY })
    await user.click(await screen.findByText('排班表打印'))
    const { srcdoc } = await screen.findByTitle<HTMLIFrameElement>('排班表预览')
    // The week runs from Monday to Sunday around the fixed Wednesday: 7 January gives 5 to 11
    // January.
    expect(network.calls).toContain('GET /api/v1/schedule/range?from=2026-01-05&to=2026-01-11')
    expect(srcdoc).toContain('<h1>澄湾岩汐国家地质公园 · 售票班组排班表</h1>')

    // The spy still calls the real `append`. It gives access to the element added for printing,
    // whose page must equal the one in the preview.
    const append = vi.spyOn(document.body, 'append')
    await user.click(screen.getByText('打印排班表'))
    expect(append.mock.lastCall?.[0]).toHaveProperty('srcdoc', srcdoc)
    append.mockRestore()
  })
})
