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

/** An `ApiError`, because screens show its message to the user. */
const failure = (msg: string) => new ApiError({ code: 400, msg })

let loading: Promise<Library> | undefined

/**
 * Loads the large library on first use. After a failure it is not loaded again until the page is reloaded.
 */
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
  /** One record per row: the texts that the sheet shows, by column title or mapped field. */
  rows: Record<string, string>[]
  /** The column titles as written. */
  headers: string[]
}

/**
 * Reads the first sheet of an Excel or CSV file. `mapping` lists pairs of column title and field:
 * `['姓名', 'staffName', '工号', 'staffNo']`. Columns without a title are left out.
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
      // Two columns can have the same field: an empty cell must not replace the text of the other column.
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
    if (!sheet) return []
    correctCellTexts(sheet)
    const options = { header: 1 as const, raw: false, defval: '', blankrows: false }
    return library.utils.sheet_to_json<string[]>(sheet, options)
  } catch {
    throw failure('无法读取该文件，请确认它是未加密的 Excel 表格')
  }
}

/** Corrects cells that the library would show differently from a spreadsheet program. */
function correctCellTexts(sheet: WorkSheet): void {
  for (const cell of Object.values(sheet)) {
    // The built-in format for a date with time; its order of day and month depends on the country.
    if (cell.z === 'm/d/yy h:mm') Object.assign(cell, { z: 'yyyy/mm/dd hh:mm', w: undefined })
    // Long serial numbers would show as 8.60123E+14. Beyond 15 digits the sheet itself has lost some.
    if (Number.isInteger(cell.v) && Math.abs(cell.v) < 1e15 && cell.w?.includes('E+')) cell.w = String(cell.v)
  }
}

/** Both Excel formats, xlsx and xls, begin with a fixed signature. Any other file has to be text. */
const isWorkbook = ([first, second]: Uint8Array) =>
  (first === 0x50 && second === 0x4b) || (first === 0xd0 && second === 0xcf)

/** Spreadsheet programs on Chinese systems still write CSV files in GB 18030. */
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

/** Downloads the sheets as one Excel file. The columns are the records' keys, in their order. */
export async function exportSheets(sheets: readonly Sheet[], fileName: string): Promise<void> {
  const { utils, write } = await loadSpreadsheetLibrary()
  const book = utils.book_new()
  for (const { name, rows } of sheets) utils.book_append_sheet(book, utils.json_to_sheet([...rows]), name)
  const bytes: ArrayBuffer = write(book, { type: 'array', bookType: 'xlsx' })
  downloadFile(new Blob([bytes], { type: XLSX_TYPE }), `${fileName}.xlsx`, LINK_KEPT_MS)
}

export const exportExcel = (rows: readonly object[], fileName: string, sheetName = 'Sheet1'): Promise<void> =>
  exportSheets([{ name: sheetName, rows }], fileName)
