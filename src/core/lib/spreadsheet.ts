import type { WorkSheet } from '@e965/xlsx'
import { ApiError } from '@/core/http/errors'
import { downloadFile } from './download'

type Library = typeof import('@e965/xlsx')

declare global {
  interface Window {
    XLSX?: Library
  }
}

const SCRIPT = '/vendor/xlsx.full.min.js'
const XLSX_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
const LINK_KEPT_MS = 1000

/** An error of the kind whose sentence every screen shows as it stands. */
const failure = (msg: string) => new ApiError({ code: 400, msg })

let loading: Promise<Library> | undefined

/** Fetches the large library on first use; what came of it holds until the page is loaded again. */
export async function loadSpreadsheetLibrary(): Promise<Library> {
  if (typeof document === 'undefined') throw failure('非浏览器环境')
  return window.XLSX ?? (loading ??= loadScript())
}

const loadScript = () =>
  new Promise<Library>((resolve, reject) => {
    const script = document.createElement('script')
    script.src = SCRIPT
    script.async = true
    script.onload = () => (window.XLSX ? resolve(window.XLSX) : reject(failure('XLSX加载失败')))
    script.onerror = () => reject(failure(`XLSX加载失败，请检查 ${SCRIPT} 是否存在`))
    document.head.append(script)
  })

export interface SheetContent {
  /** One record a row, each cell's text as the sheet shows it, under its column's header or field. */
  rows: Record<string, string>[]
  /** The header texts as written. */
  headers: string[]
}

/**
 * Reads the first sheet of a workbook or a CSV file. `mapping` names fields by their headers, taken in
 * pairs: `['姓名', 'staffName', '工号', 'staffNo']`. Columns without a header are left out.
 */
export async function readExcel(file: Blob, mapping?: readonly string[]): Promise<SheetContent> {
  const library = await loadSpreadsheetLibrary()
  const [headers = [], ...lines] = cellTexts(library, new Uint8Array(await file.arrayBuffer()))
  if (!lines.length) return { rows: [], headers: [] }

  const fields = new Map<string, string>()
  for (let i = 1; i < (mapping?.length ?? 0); i += 2) fields.set(mapping![i - 1]!, mapping![i]!)

  const rows = lines.map((cells) => {
    const row = new Map<string, string>()
    headers.forEach((header, column) => {
      if (!header) return
      const field = fields.get(header) ?? fields.get(header.trim()) ?? header
      const text = mapping ? cells[column]!.trim() : cells[column]!
      // Two columns can name one field; an empty one must not wipe out what the other holds.
      if (text || !row.has(field)) row.set(field, text)
    })
    return Object.fromEntries(row)
  })
  return { rows, headers: headers.filter(Boolean) }
}

function cellTexts(library: Library, bytes: Uint8Array): string[][] {
  try {
    const book = isWorkbook(bytes)
      ? library.read(bytes, { type: 'array', cellDates: true, cellNF: true, dateNF: 'yyyy/mm/dd' })
      : library.read(decodeText(bytes), { type: 'string', raw: true })
    const sheet = book.Sheets[book.SheetNames[0] ?? '']
    if (sheet) writeOut(sheet)
    return sheet
      ? library.utils.sheet_to_json<string[]>(sheet, { header: 1, raw: false, defval: '', blankrows: false })
      : []
  } catch {
    throw failure('无法读取该文件，请确认它是未加密的 Excel 表格')
  }
}

/** What the library would show in another way than people see it in their sheet. */
function writeOut(sheet: WorkSheet): void {
  for (const cell of Object.values(sheet)) {
    // The format of a typed date with its time, whose order the country decides.
    if (cell.z === 'm/d/yy h:mm') Object.assign(cell, { z: 'yyyy/mm/dd hh:mm', w: undefined })
    // A long serial number is shortened to 8.60123E+14. Beyond 15 digits the sheet itself has lost some.
    if (Number.isInteger(cell.v) && Math.abs(cell.v) < 1e15 && cell.w?.includes('E+')) cell.w = String(cell.v)
  }
}

/** Both Excel formats are containers with a signature of their own; everything else has to be text. */
const isWorkbook = ([first, second]: Uint8Array) =>
  (first === 0x50 && second === 0x4b) || (first === 0xd0 && second === 0xcf)

/** Spreadsheet programs on Chinese systems still write CSV files in the national encoding. */
function decodeText(bytes: Uint8Array): string {
  const text = decodedAs('utf-8', bytes) ?? decodedAs('gb18030', bytes)
  if (text === undefined || text.includes('\0')) throw new Error('not a text')
  return text
}

function decodedAs(encoding: string, bytes: Uint8Array): string | undefined {
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes)
  } catch {
    return undefined
  }
}

export interface Sheet {
  name: string
  rows: readonly object[]
}

/** Downloads the sheets as one workbook; the columns are the records' keys in their order. */
export async function exportSheets(sheets: readonly Sheet[], fileName: string): Promise<void> {
  const { utils, write } = await loadSpreadsheetLibrary()
  const book = utils.book_new()
  for (const { name, rows } of sheets) utils.book_append_sheet(book, utils.json_to_sheet([...rows]), name)
  const bytes: ArrayBuffer = write(book, { type: 'array', bookType: 'xlsx' })
  downloadFile(new Blob([bytes], { type: XLSX_TYPE }), `${fileName}.xlsx`, LINK_KEPT_MS)
}

export const exportExcel = (rows: readonly object[], fileName: string, sheetName = 'Sheet1'): Promise<void> =>
  exportSheets([{ name: sheetName, rows }], fileName)
