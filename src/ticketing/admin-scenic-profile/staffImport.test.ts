/*
 * Tests the column definitions of the staff import on real xlsx bytes: each sheet is written to a
 * file and read back with `readRows`. This covers the accepted headers, the conversion of duties
 * and the template.
 */
import * as XLSX from '@e965/xlsx'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { readRows } from '@/core/lib/sheetRows'
import { staffColumns, TEMPLATE_ROWS } from './staffImport'

const DUTIES = { BOTH: '售检票', SELL: '售票', CHECK: '检票' }

beforeEach(() => {
  window.XLSX = XLSX
})
afterEach(() => {
  delete window.XLSX
})

async function importRows(sheet: XLSX.WorkSheet) {
  const book = XLSX.utils.book_new(sheet)
  const file = new Blob([XLSX.write(book, { type: 'array', bookType: 'xlsx' }) as ArrayBuffer])
  return (await readRows(file, staffColumns(DUTIES))).rows
}

it.each([
  [['姓名', '部门', '工号', '电话', '岗位']],
  [['名字', '所属部门', '员工编号', '手机号', '职务']],
  [[' 姓名 ', '部门', '工号', '联系电话', '岗位 ']],
  [['name', 'dept', 'staffNo', 'phone', 'duty']],
])('reads a sheet with the headers %j', async (headers) => {
  // The phone is a number cell and must return as text, `0012` must keep its zeros, and the
  // unknown column 备注 must be dropped.
  const sheet = XLSX.utils.aoa_to_sheet([
    [...headers, '备注'],
    ['周小满', '票务部', '0012', 13900010003, '售票', '早班'],
  ])
  expect(await importRows(sheet)).toEqual([
    { name: '周小满', dept: '票务部', staffNo: '0012', phone: '13900010003', duty: 'SELL' },
  ])
})

// An empty duty gets the default. `constructor` exists on every plain object, so it shows that
// inherited properties are not taken for codes.
it.each([
  ['检票', 'CHECK'],
  ['', 'BOTH'],
  ['SELL', 'SELL'],
  ['巡园', '巡园'],
  ['constructor', 'constructor'],
])('converts the duty %j to %s', async (duty, code) => {
  const [row] = await importRows(XLSX.utils.json_to_sheet([{ 姓名: '周小满', 岗位: duty }]))
  expect(row!.duty).toBe(code)
})

it('reads the downloaded template', async () => {
  const rows = await importRows(XLSX.utils.json_to_sheet(TEMPLATE_ROWS))
  expect(rows.map(({ staffNo, duty }) => [staffNo, duty])).toEqual([
    ['PW-001', 'BOTH'],
    ['PW-002', 'SELL'],
    ['JC-001', 'CHECK'],
  ])
})
