/*
 * Tests the scenic area page and its staff import by clicking through a rendered client against
 * the demo service. Tests change the service's data directly to play a colleague, and intercept or
 * disconnect paths to lose, delay or fail a reply. Such a change has to be in place before the
 * click that sends the request, or in `prepare` when the first load is concerned. The tab titles
 * contain the number of entries, so waiting for a tab also checks a count.
 */
import * as XLSX from '@e965/xlsx'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { roster, scenicAreas } from '#demo/scenic/scenicAreas'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const PATH = '/admin/scenic/profile'
const DETAIL = '/api/v1/scenic/profile/detail'

/**
 * Waits for the name in bold and then searches only its table row, because texts such as 编辑 can
 * occur in several rows.
 */
const rowOf = async (name: string) =>
  within((await screen.findByText(name, { selector: 'b' })).closest('tr')!)

const button = (name: string) => screen.getByRole('button', { name })
const tab = (name: RegExp) => screen.findByRole('tab', { name })

/**
 * Opens the main area for editing. A `tabName` with a number, such as 出入口台账（3）, also checks how
 * many entries there are at the start.
 */
async function openArea(tabName: RegExp) {
  const client = await openClient(PATH, { as: 'manager' })
  await client.user.click((await rowOf('澄湾岩汐主景区')).getByText('编辑'))
  await client.user.click(await tab(tabName))
  return client
}

describe('the scenic area page', () => {
  it('enables the lists of a new area after saving, and limits the number of areas', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await rowOf('澄湾岩汐主景区')
    await user.click(screen.getByText('新增景区'))
    // The click must have no effect yet: entries can be added only after the area itself is saved.
    await user.click(await tab(/出入口台账/))
    expect((await tab(/出入口台账/)).getAttribute('aria-selected')).toBe('false')
    await user.click(button('保存基础信息'))
    await screen.findByText('请填写景区名称')

    await user.type(screen.getByLabelText('景区名称'), '盐田湿地')
    await user.click(button('保存基础信息'))
    await screen.findByText('景区档案已保存')
    ;(await rowOf('盐田湿地')).getByText('启用')
    // The new area is the third of three, so the limit is reached. The `\s+` accepts whitespace
    // that the markup puts before the number.
    await screen.findByText(/最多可新建 3 家景区（当前已有\s+3 家）/)

    await user.click(await tab(/出入口台账（0）/))
    // No direction is chosen, and the gate must then count as an entrance: 1 in, 0 out.
    await user.type(screen.getByPlaceholderText(/^出入口名称/), ' 南门 {Enter}')
    await screen.findByText('数量无需手填：入口 1 个、出口 0 个，均由本台账实时统计。')
    await user.click(within(screen.getByText('南门').closest('tr')!).getByText('删除'))
    await tab(/出入口台账（0）/)
  })

  it('shows the name of a category with a numeric code', async () => {
    const { user } = await openClient(PATH, {
      as: 'manager',
      prepare({ service, network }) {
        scenicAreas(service.world.tenant(1)).get(1).category = '5'
        // Lets the real reply through and replaces only its categories. The key 5 becomes the text
        // "5" in JSON, which is also what the area stores.
        network.intercept('/api/v1/scenic/profile/dicts', async (pass) => {
          const reply = await (await pass()).json()
          reply.data.categories = { 5: '湿地公园' }
          return Response.json(reply)
        })
      },
    })
    await user.click((await rowOf('澄湾岩汐主景区')).getByText('编辑'))
    await screen.findByText('湿地公园', { selector: '.el-select__placeholder span' })
  })

  it('shows a missing limit of areas as 0', async () => {
    await openClient(PATH, {
      as: 'manager',
      prepare({ network }) {
        // Only `max` is missing here; the current number must still be shown as 2.
        const dicts = { quota: { current: 2, max: null, canCreate: null } }
        network.intercept('/api/v1/scenic/profile/dicts', async () => Response.json({ code: 0, data: dicts }))
      },
    })
    await screen.findByText(/最多可新建 0 家景区（当前已有\s+2 家）/)
  })

  it('shows a new area in the list when the response is lost', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await rowOf('澄湾岩汐主景区')
    await user.click(screen.getByText('新增景区'))
    await user.type(await screen.findByLabelText('景区名称'), '盐田湿地')
    // The service stores the area and only its reply is lost, so the page has to find the new row
    // by asking again.
    network.intercept('/api/v1/scenic/profile/save', loseReply)
    await user.click(button('保存基础信息'))
    await rowOf('盐田湿地')
    // The form must close too, because an open one would invite a second save of the same area.
    await waitFor(() => expect(screen.queryByLabelText('景区名称')).toBeNull())
  })

  it('keeps a phone number that a colleague has changed, and asks before Escape discards typed text', async () => {
    const { service, user } = await openArea(/基础信息/)
    await user.type(screen.getByLabelText('详细地址'), '望海路 1 号游客中心东侧，近二号停车场与轮渡码头')
    // Escape must ask first, and choosing to go on must keep the typed address for the save below.
    await user.keyboard('{Escape}')
    await user.click(await screen.findByText('继续填写'))
    // Changes the stored record after the form was loaded, as a colleague's save would do.
    const area = scenicAreas(service.world.tenant(1)).get(1)
    area.contactPhone = '0593-7000001'
    // The first save stops with a notice, and the form takes over the colleague's number. The
    // second save then stores that number together with the typed address.
    await user.click(button('保存基础信息'))
    await user.click(await screen.findByText('知道了'))
    expect(screen.getByLabelText<HTMLInputElement>('联系电话').value).toBe('0593-7000001')
    await user.click(button('保存基础信息'))
    await screen.findByText('景区档案已保存')
    expect(area).toMatchObject({ contactPhone: '0593-7000001', address: expect.stringMatching(/轮渡码头$/) })
  })

  // Each row holds the tab before and after adding, the start of the input's placeholder, and the
  // end of the save path.
  it.each([
    [/出入口台账（3）/, /出入口台账（4）/, /^出入口名称/, '/gate/save'],
    [/景点（4）/, /景点（5）/, /^景点名称/, '/spot/save'],
    [/售检票人员（4）/, /售检票人员（5）/, /^姓名/, '/staff/save'],
  ])(
    'adds and deletes an entry in %s only once when the responses are lost',
    async (before, after, field, path) => {
      const { network, user } = await openArea(before)
      network.intercept(`/api/v1/scenic/profile${path}`, loseReply)
      await user.type(await screen.findByPlaceholderText(field), '望海{Enter}')
      await tab(after)
      // An emptied input shows that the page treats the entry as added in spite of the lost reply.
      await waitFor(() => expect(screen.getByPlaceholderText<HTMLInputElement>(field).value).toBe(''))
      // One call means that the page looked for the entry instead of sending it again.
      expect(network.calls.filter((call) => call.endsWith(path))).toHaveLength(1)

      // Turns `/gate/save` into `/gate/`, for example, so that the delete request loses its reply
      // as well.
      network.intercept(`/api/v1/scenic/profile${path.replace('save', '')}`, loseReply)
      await user.click(within(screen.getByText('望海').closest('tr')!).getByText('删除'))
      await tab(before)
    },
  )

  it('clears the city when the province changes', async () => {
    const { user } = await openArea(/基础信息/)
    // The selector limits the search to the options of a dropdown, since the same text may stand
    // elsewhere on the page.
    const choose = async (field: string, option: string) => {
      await user.click(screen.getByLabelText(field))
      await user.click(await screen.findByText(option, { selector: '.el-select-dropdown__item span' }))
    }
    await choose('省份', '江苏')
    // The exact title has no city between province and name, so the previous city is gone.
    await screen.findByText('江苏 · 澄湾岩汐主景区')
    await choose('地市', '南京市')
    await screen.findByText('江苏 · 南京市 · 澄湾岩汐主景区')
  })

  it('ignores the late details of an area that is no longer open', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    let release = () => {}
    // The executor runs at once, so `release` is the real resolver before anything can call it.
    const released = new Promise<void>((resolve) => (release = resolve))
    let replied: Promise<Response> | undefined
    // Holds the details back until `release` is called, and keeps the reply so that the test can
    // wait for it.
    network.intercept(DETAIL, (pass) => (replied = released.then(pass)))
    await user.click((await rowOf('望潮海蚀栈道')).getByText('编辑'))
    await user.click(screen.getByText('新增景区'))
    await screen.findByText('保存后即可维护出入口 / 景点 / 售检票人员')
    release()
    await replied
    // Nothing visible should happen, so there is no text to wait for. The pause gives a wrong
    // update time to reach the form.
    await new Promise((resolve) => setTimeout(resolve, 20))
    expect(screen.getByLabelText<HTMLInputElement>('景区名称').value).toBe('')
  })

  it('shows an error instead of an empty list, and keeps the form when saving fails', async () => {
    let reconnect = () => {}
    const { network, user } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ network }) => {
        // The list must fail on its first load, so it is disconnected in `prepare`; the returned
        // function restores it.
        reconnect = network.disconnect('/api/v1/scenic/profile/list')
      },
    })
    const retry = await screen.findByText('重新加载')
    expect(screen.queryByText('没有符合条件的景区')).toBeNull()
    reconnect()
    await user.click(retry)

    await user.click((await rowOf('望潮海蚀栈道')).getByText('编辑'))
    // Typing appends to the loaded name, which gives the full name expected at the end.
    await user.type(await screen.findByLabelText('景区名称'), '（东段）')
    network.disconnect('/api/v1/scenic/profile/save')
    await user.click(button('保存基础信息'))
    await waitFor(() => expect(network.calls.join()).toContain('/profile/save'))
    // Waits for the request and then for the button to stop loading. Without both, the last check
    // could run before the failure was handled and would prove nothing.
    await waitFor(() => expect(button('保存基础信息').className).not.toContain('is-loading'))
    expect(screen.getByLabelText<HTMLInputElement>('景区名称').value).toBe('望潮海蚀栈道（东段）')
  })

  it('disables an area only if none of its tickets are on sale', async () => {
    const { network, user } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ service }) => {
        // This area has just been created without tickets, so it can be disabled, unlike the main
        // area.
        scenicAreas(service.world.tenant(1)).add({ name: '旧码头', status: 1 })
      },
    })
    const takeOffline = async (name: string) => {
      await user.click((await rowOf(name)).getByText('下线'))
      await screen.findByText(`确认下线景区「${name}」？该景区下已无在售票型才允许下线。`)
      await user.click(screen.getByText('确定'))
    }
    await takeOffline('澄湾岩汐主景区')
    await screen.findByText(/该景区下还有 \d+ 个在售票型/)
    // The path covers other requests of the page too, so the latest call decides: only a DELETE
    // loses its reply, and reloading the list still works.
    network.intercept('/api/v1/scenic/profile/', (pass) =>
      network.calls.at(-1)!.startsWith('DELETE') ? loseReply(pass) : pass(),
    )
    await takeOffline('旧码头')
    // Looks up the row again on each try, because the table may replace it when the list is
    // reloaded.
    await waitFor(async () => (await rowOf('旧码头')).getByText('停用'))
  })
})

describe('the staff import', () => {
  // The import expects the spreadsheet library on `window`, so each test gets it there and removes
  // it afterwards.
  beforeEach(() => {
    window.XLSX = XLSX
  })
  afterEach(() => {
    delete window.XLSX
  })

  async function chooseSheet(user: Awaited<ReturnType<typeof openArea>>['user'], rows: object[]) {
    await user.click(screen.getByText('Excel 导入'))
    // The explicit header writes the title row even when `rows` is empty, which the test of an
    // empty sheet needs.
    const book = XLSX.utils.book_new(XLSX.utils.json_to_sheet(rows, { header: ['姓名', '工号', '岗位'] }))
    const bytes = XLSX.write(book, { type: 'array', bookType: 'xlsx' }) as ArrayBuffer
    await screen.findByText('选择 Excel 文件')
    await user.upload(
      document.querySelector<HTMLInputElement>('input[type=file]')!,
      new File([bytes], 'a.xlsx'),
    )
    await user.click(screen.getByText('解析文件'))
  }

  it('imports all valid rows of 500, and lists the invalid ones', async () => {
    const { service, user } = await openArea(/售检票人员（4）/)
    const rows = Array.from({ length: 500 }, (_, i) => ({ 姓名: `员工${i}`, 工号: `N${i}`, 岗位: '检票' }))
    // Row 0 gets the number of an existing employee and becomes an update. Rows 97 and 498 are
    // made invalid below, which leaves 500 - 1 - 2 = 497 new ones.
    Object.assign(rows[0]!, { 姓名: '周小满', 工号: 'PW-101' })
    rows[97]!.姓名 = ''
    rows[498]!.岗位 = '巡园'
    await chooseSheet(user, rows)

    await screen.findByText('共解析 500 行，确认无误后导入。')
    await screen.findByText('仅预览前 8 行，共 500 行。')
    await user.click(button('确认导入'))
    await screen.findByText('新增 497 条 · 覆盖更新 1 条 · 失败 2 条')
    // Failures are listed by sheet row: the header is row 1, so index 97 is row 99 and index 498
    // is row 500.
    within(screen.getByText('姓名不能为空').closest('tr')!).getByText('99')
    within(screen.getByText('岗位「巡园」不存在').closest('tr')!).getByText('500')

    // 4 existing entries and 497 new ones make 501; the updated one is not counted twice.
    await tab(/售检票人员（501）/)
    // 498 imported rows have this duty, and two more were in the roster before.
    expect(roster(service.world.tenant(1)).where(({ duty }) => duty === 'CHECK')).toHaveLength(500)
    await waitFor(async () => (await rowOf('澄湾岩汐主景区')).getByText('501'))
  })

  it('shows a result without a list of failures', async () => {
    const { network, user } = await openArea(/售检票人员/)
    // Both the number of updates and the failures are missing, and each must be shown as 0.
    network.intercept('/api/v1/scenic/profile/staff/import', async () =>
      Response.json({ code: 0, data: { inserted: 1, failures: null } }),
    )
    await chooseSheet(user, [{ 姓名: '李海宁' }])
    await user.click(await screen.findByRole('button', { name: '确认导入' }))
    await screen.findByText(/^新增 1 条 · 覆盖更新 0 条 · 失败\s+0 条$/)
  })

  it('finds the imported staff when the response was lost, instead of adding them twice', async () => {
    const { network, user } = await openArea(/售检票人员（4）/)
    await chooseSheet(user, [{ 姓名: '李海宁' }])
    network.intercept('/api/v1/scenic/profile/staff/import', loseReply)
    await user.click(await screen.findByRole('button', { name: '确认导入' }))
    await screen.findByText('导入已完成')
    // 4 + 1 = 5; a repeated import would have made it 6.
    await tab(/售检票人员（5）/)
  })

  it('stays on its step when the sheet is empty or the service refuses it', async () => {
    const { user } = await openArea(/售检票人员/)
    await chooseSheet(user, [])
    await screen.findByText('未解析到数据行，请检查文件内容')
    await user.click(screen.getByText('关闭'))
    // Waits until the first dialog is gone, so that `chooseSheet` does not pick up its elements
    // again.
    await waitFor(() => expect(screen.queryByText('解析文件')).toBeNull())

    await chooseSheet(
      user,
      Array.from({ length: 501 }, () => ({ 姓名: '李' })),
    )
    await user.click(await screen.findByRole('button', { name: '确认导入' }))
    await screen.findByText('单次最多导入 500 行，本次 501 行')
    // The preview is still there, so the user has not been moved on to a result.
    screen.getByText('共解析 501 行，确认无误后导入。')
  })
})
