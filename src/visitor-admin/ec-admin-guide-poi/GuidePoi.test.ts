/*
 * Tests the page for guide points from the manager's clicks to the stored points and the list that
 * visitors get. The first group creates, edits and deletes single points; the second imports them
 * from spreadsheet files. Tests open their own client, so changes to the point book of tenant 1
 * don't carry over. Several intercept requests to lose or shorten a reply, and then check that the
 * page still ends with the right points.
 */
import * as XLSX from '@e965/xlsx'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { guidePoints } from '#demo/ec/guide/pointBook'
import { ecGuideApi } from '@/core/api/ec/guide'

type Opened = Awaited<ReturnType<typeof openClient>>

const open = () => openClient('/ec/admin/guide/poi', { as: 'manager' })

/**
 * The `td` selector skips the same name in dialogs and messages outside the table.
 */
async function rowOf(name: string) {
  return within((await screen.findByText(name, { selector: 'td *' })).closest('tr')!)
}

const button = (name: string) => screen.getByRole('button', { name })
/**
 * Reads the demo service's table directly, so it also shows disabled points, which `visiblePoints`
 * leaves out.
 */
const pointsOf = ({ service }: Pick<Opened, 'service'>) => guidePoints(service.world.tenant(1))
/** Points with this name that visitors see. */
const visiblePoints = async (name: string) =>
  (await ecGuideApi.pois()).filter(({ poiName }) => poiName === name)

/**
 * Needs an open, empty dialog, since typing appends to what a field already holds. The latitude is
 * fixed; callers vary the longitude to test its range.
 */
async function fill({ user }: Opened, name: string, longitude: string) {
  await user.type(screen.getByLabelText('点位名称'), name)
  await user.click(screen.getByLabelText('点位类型', { selector: '.el-dialog *' }))
  await user.click(await screen.findByText('景点', { selector: '.el-select-dropdown__item *' }))
  await user.type(screen.getByLabelText('经度'), longitude)
  await user.type(screen.getByLabelText('纬度'), '26.91')
}

/** With 500 more points, which are listed first and contain "批": more than one request returns. */
const openWithManyPoints = () =>
  openClient('/ec/admin/guide/poi', {
    as: 'manager',
    // Fills the table before the page loads its list.
    prepare: ({ service }) => {
      const table = pointsOf({ service })
      // The copies take all other fields from an existing point. Clearing the id keeps them from
      // sharing that point's one.
      const one = table.all()[0]!
      for (let index = 0; index < 500; index++)
        table.add({ ...one, id: undefined, name: `第 ${index} 批`, sortOrder: 0 })
    },
  })

describe('points of the guide', () => {
  it('are shown to visitors as they were saved, and only while enabled', async () => {
    const opened = await open()
    const { user } = opened
    // Saving the untouched form must show the messages for the required fields and create nothing.
    await user.click(await screen.findByText('新增点位'))
    await user.click(await screen.findByText('保存'))
    await screen.findByText('请选择点位类型')
    await screen.findByText('请输入经度')

    // 200 lies beyond the limit of 180, so the dialog stays open with the other fields filled, and
    // only the longitude is typed again below.
    await fill(opened, '海豹湾', '200')
    await user.click(screen.getByText('保存'))
    await screen.findByText('经度须为 -180 到 180 之间的数字')
    await user.clear(screen.getByLabelText('经度'))
    await user.type(screen.getByLabelText('经度'), '120.2201234')
    await user.click(screen.getByText('保存'))
    await screen.findByText('点位已创建')
    // The seventh decimal is dropped: 120.2201234 is stored as 120.220123.
    expect(await visiblePoints('海豹湾')).toMatchObject([
      { poiType: '景点', longitude: 120.220123, latitude: 26.91, openTime: '' },
    ])

    await waitFor(() => expect(screen.queryByLabelText('经度')).toBeNull()) // Waits until the dialog has closed.
    await user.click((await rowOf('海豹湾')).getByText('编辑'))
    // A new point is enabled without touching the switch; the click then disables it.
    const inUse = await screen.findByRole('switch')
    expect(inUse.getAttribute('aria-checked')).toBe('true')
    await user.click(inUse)
    await user.click(screen.getByText('保存'))
    await screen.findByText('点位已更新')
    expect(await visiblePoints('海豹湾')).toEqual([])
  })

  it('are created once when the response is lost, even among hundreds of similar names', async () => {
    const opened = await openWithManyPoints()
    const { user, network } = opened
    await user.click(await screen.findByText('新增点位'))
    await screen.findByText('保存')
    // This name is part of the 500 others, so a search for it returns them too.
    await fill(opened, '批', '120.22')
    await user.clear(screen.getByLabelText('排序'))
    // The high sort order puts the new point behind the 500 others, beyond the first page of a
    // search.
    await user.type(screen.getByLabelText('排序'), '9000')
    // The service carries out the request, but the page never sees the reply and has to find out
    // whether the point exists.
    network.intercept('/api/v1/ec/guide/poi', loseReply)
    // Addresses that continue after the slash pass unchanged, so the lost reply is limited to the
    // shorter one.
    network.intercept('/api/v1/ec/guide/poi/', (pass) => pass())
    await user.click(screen.getByText('保存'))
    await screen.findByText('点位已创建')
    // Exactly one point means that the page neither gave up nor sent the creation twice with
    // effect.
    expect(pointsOf(opened).where(({ name }) => name === '批')).toHaveLength(1)
  })

  it('keep the fields that an edit doesn’t touch exactly as they were', async () => {
    const opened = await open()
    const { network } = opened
    // Copied, so that the later save can't alter the values to compare with. The point is disabled
    // to show that an edit doesn't enable it again.
    const before = { ...pointsOf(opened).change(7, { status: 0 }) }
    // Without a space in the sample address, the comparison at the end couldn't reveal that an
    // edit had changed the spaces.
    expect(before.address).toContain(' ')
    // Some services return only a few fields here.
    network.intercept('/api/v1/ec/guide/poi/7', async (pass) =>
      network.calls.at(-1)!.startsWith('GET') ? Response.json({ code: 0, data: { poiId: 7 } }) : pass(),
    )
    await opened.user.click((await rowOf('东大门')).getByText('编辑'))
    // Typing appends to the loaded text, so the saved value starts with the old hours 08:00-17:30.
    await opened.user.type(await screen.findByPlaceholderText('如：08:00-18:00（可留空）'), '（节假日延长）')
    await opened.user.click(screen.getByText('保存'))
    await screen.findByText('点位已更新')
    expect(pointsOf(opened).get(7)).toEqual({ ...before, openTime: '08:00-17:30（节假日延长）' })
  })

  it('are deleted after confirmation, and the list leaves a page that becomes empty', async () => {
    const opened = await open()
    // Leaves 21 points: 20 on the first page and a single one on the second, which is deleted
    // below.
    for (const { id } of pointsOf(opened).all().slice(21)) pointsOf(opened).remove(id)
    const { user } = opened
    await user.click(await screen.findByText('2', { selector: '.el-pager li' }))
    await user.click((await rowOf('东停车场')).getByText('删除'))
    await screen.findByText('确定删除点位「东停车场」吗？')
    // The selector picks the button of the message box, as the rows have buttons with the same
    // text.
    await user.click(screen.getByText('删除', { selector: '.el-message-box *' }))
    // This point stands on the first page, so finding its row proves that the list went back.
    await rowOf('千层岩崖')
    screen.getByText('共 20 个点位')
  })
})

describe('the import of points', () => {
  beforeEach(() => {
    // The parser needs the spreadsheet library on `window`. It is removed after each test so that
    // nothing leaks into the next.
    window.XLSX = XLSX
  })
  afterEach(() => {
    delete window.XLSX
  })

  // Goes through the import dialog up to the table of parsed rows. Nothing has been sent for
  // import at this point.
  async function preview({ user }: Opened, file: File) {
    await user.click(screen.getByText('表格导入'))
    await user.click(await screen.findByText('我已填好，下一步'))
    await user.upload(document.querySelector<HTMLInputElement>('input[type=file]')!, file)
    await user.click(button('解析并自检'))
    await screen.findByText(/共解析/)
  }

  it('sends only valid rows, names the lines of the others, and creates no duplicates', async () => {
    // Indexes 4, 14, … 494 get an unknown type, which makes 50 bad rows of 500. The last row,
    // index 499, passes the check in the page but is refused by the service.
    const rows = Array.from({ length: 500 }, (_, index) => ({
      名称: `${index + 1} 号观景点`,
      类型: index % 10 === 4 ? '景区' : '景点',
      经度: 120.2 + index / 10_000,
      纬度: 26.9,
      // Only the service checks this value.
      排序: index === 499 ? -1 : index,
      配图: 'https://img.example.org/a.png',
    }))
    const book = XLSX.utils.book_new(XLSX.utils.json_to_sheet(rows))
    const bytes = XLSX.write(book, { type: 'array', bookType: 'xlsx' }) as ArrayBuffer
    const opened = await open()
    const { user } = opened
    const before = pointsOf(opened).all().length
    await preview(opened, new File([bytes], '点位.xlsx'))
    screen.getByText('发现 50 处问题')
    screen.getByText('第 6 行 · 点位类型「景区」无法识别')
    // The summary names 8 problems and counts the rest: 50 - 8 = 42.
    screen.getByText('…… 其余 42 处见下方表格')
    ;(await rowOf('495 号观景点')).getByText('496')
    ;(await rowOf('1 号观景点')).getByText(/^配图只采用/)

    // 500 rows less the 50 bad ones. The foreign image addresses are just warnings and don't hold
    // a row back.
    await user.click(button('确认导入 450 行'))
    await screen.findByText('共 450 行，成功 449 行，失败 1 行')
    ;(await rowOf('500 号观景点')).getByText('501')
    expect(pointsOf(opened).all()).toHaveLength(before + 449)
    // The rows were imported, but without their foreign image address.
    expect(pointsOf(opened).where(({ coverImage }) => !!coverImage?.includes('example'))).toEqual([])

    await user.click(button('重新选择文件'))
    await user.click(button('解析并自检'))
    await user.click(await screen.findByText('确认导入 450 行'))
    // In the second run 449 rows already exist and the last one is still invalid, so all 450 fail
    // and the table doesn't grow.
    await screen.findByText('共 450 行，成功 0 行，失败 450 行')
    expect(pointsOf(opened).all()).toHaveLength(before + 449)
  })

  it('finds its new points after a lost response, even among hundreds of others', async () => {
    // With sort order 9999 the imported point comes after the 500 others, so a look at the first
    // page wouldn't find it.
    const opened = await openWithManyPoints()
    await preview(opened, new File(['名称,类型,经度,纬度,排序\n赶海滩,景点,120.21,26.9,9999'], 'a.csv'))
    opened.network.intercept('/api/v1/ec/guide/poi/import', loseReply)
    await opened.user.click(button('确认导入 1 行'))
    // This message replaces the counts, which were in the lost reply.
    await screen.findByText('导入已完成')
  })

  it('reads a CSV file in GB 18030', async () => {
    const opened = await open()
    await preview(opened, new File([encodeGb18030('名称,类型,经度,纬度\n赶海滩,景点,120.21,26.9')], 'a.csv'))
    await opened.user.click(button('确认导入 1 行'))
    await opened.user.click(await screen.findByText('完成'))
    await screen.findByText('成功导入 1 个点位')
    // Proves that the name was decoded correctly, since visitors find the point under it.
    await waitFor(async () => expect(await visiblePoints('赶海滩')).toHaveLength(1))
  })
})

/** TextEncoder only writes UTF-8, so each character is looked up among all two-byte codes. */
function encodeGb18030(text: string): Uint8Array<ArrayBuffer> {
  const decoder = new TextDecoder('gb18030')
  const bytesOf = new Map<string, number[]>()
  // These lead and trail bytes cover the Chinese characters of GB 2312, which GB 18030 contains
  // with the same codes.
  for (let high = 0xb0; high < 0xf8; high++)
    for (let low = 0xa1; low < 0xff; low++)
      bytesOf.set(decoder.decode(new Uint8Array([high, low])), [high, low])
  // Letters missing from the map are written as a single byte, which is right for ASCII such as
  // digits, commas and line breaks. Other characters outside the range above must not occur in the
  // text.
  return new Uint8Array([...text].flatMap((letter) => bytesOf.get(letter) ?? letter.charCodeAt(0)))
}
