/*
 * Tests reading and writing with the real library, on files built in memory. The library is set as
 * `window.XLSX` before each test, so no script is requested; only the last test removes it to
 * reach the loading code. That test needs a module that has not tried to load the script before,
 * because the outcome is kept.
 */
import { waitFor } from '@testing-library/dom'
import * as XLSX from '@e965/xlsx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { exportSheets, readExcel } from './spreadsheet'

beforeEach(() => {
  window.XLSX = XLSX
})
afterEach(() => {
  delete window.XLSX
  vi.restoreAllMocks()
})

const file = (...parts: BlobPart[]) => new File(parts, 'upload')

/**
 * The two types used here, xlsx and biff8 (xls), begin with different signatures, so together they
 * cover both branches of `isWorkbook`.
 */
function workbook(cells: unknown[][], bookType: XLSX.BookType = 'xlsx') {
  const book = XLSX.utils.book_new()
  XLSX.utils.book_append_sheet(book, XLSX.utils.aoa_to_sheet(cells))
  return file(XLSX.write(book, { type: 'array', bookType }) as ArrayBuffer)
}

/**
 * Two titles lead to `staffNo`, to test columns that share a field. The last title has no partner
 * and must be ignored: pairs are read at 1, 3 and 5, and 7 is past the end.
 */
const MAPPING = ['姓名', 'name', '工号', 'staffNo', '编号', 'staffNo', '多余']

test.each(['xlsx', 'biff8'] as const)(
  'readExcel returns the cells of a workbook as texts (%s)',
  async (type) => {
    const cells = [
      ['姓名 ', '电话', '入职'],
      [' 张三 ', 13800138000, new Date(2026, 0, 31)],
      [],
      ['李四', '007', null],
    ]
    // Without a mapping, titles and cells keep their spaces. The empty row is dropped, while the
    // null cell becomes an empty text.
    expect(await readExcel(workbook(cells, type))).toEqual({
      headers: ['姓名 ', '电话', '入职'],
      rows: [
        { '姓名 ': ' 张三 ', 电话: '13800138000', 入职: '2026/01/31' },
        { '姓名 ': '李四', 电话: '007', 入职: '' },
      ],
    })
    // With a mapping, "姓名 " is matched after trimming and its cells are trimmed too, but `headers`
    // still has the title as written. 电话 isn't mapped, so it stays the field name.
    const mapped = await readExcel(workbook(cells, type), MAPPING)
    expect(mapped.headers[0]).toBe('姓名 ')
    expect(mapped.rows[0]).toMatchObject({ name: '张三', 电话: '13800138000' })
  },
)

test.each(['xlsx', 'biff8'] as const)(
  'readExcel reads dates with time and long serial numbers as typed (%s)',
  async (type) => {
    // Day 46296 is 2026/10/01, and 8/24 of a day is 08:00.
    const time = { t: 'n', v: 46296 + 8 / 24, z: 'm/d/yy h:mm' }
    const { rows } = await readExcel(
      workbook(
        [
          ['时间', '序列号'],
          [time, 860123456789012],
          [null, 370202199001010000],
        ],
        type,
      ),
    )
    // The 15-digit number is below 1e15 and is written out in full. The 18-digit one has already
    // lost digits as a number, so its short form is kept.
    expect(rows).toEqual([
      { 时间: '2026/10/01 08:00', 序列号: '860123456789012' },
      { 时间: '', 序列号: '3.70202E+17' },
    ])
  },
)

// `JSON.parse` creates `__proto__` as an ordinary field; in an object literal it would set the
// prototype instead.
test.each([
  ['uses the later of two columns for one field', '工号,编号\nA1,B2', [{ staffNo: 'B2' }]],
  ['uses the earlier column if the later one is empty', '工号,编号\nA1,', [{ staffNo: 'A1' }]],
  [
    'accepts column titles that are built-in names of JavaScript',
    'constructor,__proto__\n1,2',
    [JSON.parse('{"constructor":"1","__proto__":"2"}')],
  ],
  ['keeps codes and formulas as texts', '工号,备注\n0012,=1+1', [{ staffNo: '0012', 备注: '=1+1' }]],
  ['returns no rows for a file with column titles only', '姓名,工号\n', []],
])('readExcel %s', async (_, text, rows) => expect((await readExcel(file(text), MAPPING)).rows).toEqual(rows))

// The GB 18030 bytes are invalid as UTF-8, which triggers the second decoding. They share their
// first byte, 0xd0, with xls files, so the second byte has to tell them apart.
test.each([
  ['UTF-8 without a byte-order mark', [0xe5, 0xa7, 0x93, 0xe5, 0x90, 0x8d]],
  ['UTF-8 with a byte-order mark', [0xef, 0xbb, 0xbf, 0xe5, 0xa7, 0x93, 0xe5, 0x90, 0x8d]],
  ['GB 18030', [0xd0, 0xd5, 0xc3, 0xfb]],
])('readExcel reads Chinese column titles in %s', async (_, header) => {
  // The row below the title is needed, because a file without rows returns no headers either.
  const { headers } = await readExcel(file(new Uint8Array(header), '\nLi'))
  expect(headers).toEqual(['姓名'])
})

// The picture has no workbook signature and is refused as text, for its zero bytes at the latest.
// The archive has the signature, so the library itself fails on it.
test.each([
  ['a picture', new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0, 0, 0, 13])],
  ['a broken archive', 'PK\u0003\u0004broken'],
])('readExcel refuses %s with a message for the user', async (_, content) => {
  await expect(readExcel(file(content))).rejects.toThrow('无法读取该文件，请确认它是未加密的 Excel 表格')
})

test('exportSheets saves several sheets as one workbook', async () => {
  let saved: Blob | undefined
  vi.spyOn(URL, 'createObjectURL').mockImplementation((blob) => ((saved = blob as Blob), 'blob:1'))
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  // 备注 first appears in the second record and must still become a column. Its "=1+1" has to come
  // back as text, not as a formula.
  const sheets = [
    { name: '名单', rows: [{ 姓名: '张三' }, { 姓名: '李四', 备注: '=1+1' }] },
    { name: '字典', rows: [{ 岗位: '售票' }] },
  ]
  await exportSheets(sheets, '模板')
  expect(click.mock.contexts[0]).toMatchObject({ download: '模板.xlsx' })
  const book = XLSX.read(await saved!.arrayBuffer())
  expect(book.SheetNames).toEqual(['名单', '字典'])
  expect(XLSX.utils.sheet_to_json(book.Sheets['名单']!, { header: 1 })).toEqual([
    ['姓名', '备注'],
    ['张三'],
    ['李四', '=1+1'],
  ])
})

test('the library is requested only once, even after a failure', async () => {
  delete window.XLSX
  // Keeps the script out of the page, so that the test itself decides when loading fails.
  const append = vi.spyOn(document.head, 'append').mockImplementation(() => {})
  const first = readExcel(file('a'))
  const second = exportSheets([], '空')
  await waitFor(() => expect(append).toHaveBeenCalled())
  ;(append.mock.calls[0]![0] as HTMLScriptElement).dispatchEvent(new Event('error'))
  const sentence = 'XLSX加载失败，请检查 /vendor/xlsx.full.min.js 是否存在'
  await expect(first).rejects.toThrow(sentence)
  await expect(second).rejects.toThrow(sentence)
  // The rejected promise is kept, so this call fails with the same message and adds no second
  // script.
  await expect(readExcel(file('a'))).rejects.toThrow(sentence)
  expect(append).toHaveBeenCalledOnce()
})
