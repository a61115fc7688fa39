/*
 * Checks CSV writing and the life of the blob URL behind a download. Object URLs and link clicks
 * are replaced, so nothing is really saved: `files` holds the URLs not yet released, `saved` what
 * each click would have stored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { csvText, downloadCsv, downloadFile } from './download'

const saved: { name: string; file: Blob }[] = []
let files: Map<string, Blob>

beforeEach(() => {
  saved.length = 0
  files = new Map()
  vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => {
    const address = `blob:${files.size}`
    files.set(address, file as Blob)
    return address
  })
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation((address) => {
    files.delete(address)
  })
  // The file is looked up during the click, so it is found only if its URL hasn't been released
  // before.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push({ name: this.download, file: files.get(this.href)! })
  })
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test.each(['日期,金额', '\uFEFF日期,金额'])(
  'downloadCsv writes exactly one byte-order mark: %j',
  async (text) => {
    downloadCsv(text, '日报.csv')
    const bytes = new Uint8Array(await saved[0]!.file.arrayBuffer())
    expect(saved[0]!.name).toBe('日报.csv')
    // With `ignoreBOM` the decoder keeps the mark in the text; by default it would drop it, and
    // the check couldn't see it.
    expect(new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes)).toBe('\uFEFF日期,金额')
    expect(files.size).toBe(0)
  },
)

test('downloadFile releases the blob URL after the given time', () => {
  vi.useFakeTimers()
  downloadFile(new Blob(['x']), 'x.xlsx', 1000)
  vi.advanceTimersByTime(999)
  expect(files.size).toBe(1)
  vi.advanceTimersByTime(1)
  expect(files.size).toBe(0)
})

// The second cell, 1, shows that a comma inside the first one stays apart from the separator.
// Plain numbers and percentages keep their minus sign without a "'".
test.each([
  ['甲,乙', '"甲,乙"'],
  ['说"好"', '"说""好"""'],
  ['两\n行', '"两\n行"'],
  ['=HYPERLINK("http://x")', `"'=HYPERLINK(""http://x"")"`],
  ['@SUM(1)', "'@SUM(1)"],
  ['-1+cmd', "'-1+cmd"],
  [-12.5, '-12.5'],
  ['-3%', '-3%'],
  [null, ''],
])('csvText writes the cell %j as %j', (value, cell) => expect(csvText([[value, 1]])).toBe(`${cell},1`))
