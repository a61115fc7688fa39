/*
 * Checks the rules for imported points on real spreadsheet bytes: rows are written to a workbook,
 * read back through `poiColumns` and passed to `errorsOf` and `warningsOf`. Cases therefore cover
 * the reading of headers and cells as well as the rules.
 */
import * as XLSX from '@e965/xlsx'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { readRows } from '@/core/lib/sheetRows'
import type { PoiImportRow } from '@/core/records/ec/guide'
import { errorsOf, poiColumns, sampleRows, warningsOf } from './poiImport'

beforeEach(() => {
  window.XLSX = XLSX
})
afterEach(() => {
  delete window.XLSX
})

async function rowsOf(sheet: object[]): Promise<PoiImportRow[]> {
  const book = XLSX.utils.book_new(XLSX.utils.json_to_sheet(sheet))
  const bytes = XLSX.write(book, { type: 'array', bookType: 'xlsx' }) as ArrayBuffer
  return (await readRows(new Blob([bytes]), poiColumns)).rows
}

/**
 * A row without findings. Each case overrides or adds cells, so a message can come only from
 * those.
 */
const GOOD = { 名称: '潮音洞', 类型: '景点', 经度: '121.9484', 纬度: '30.1333' }

it.each<[object, string[], string[]?]>([
  [{}, []],
  [{ 名称: ' ' }, ['点位名称为空']],
  [{ 名称: '岩'.repeat(60) }, []],
  [{ 名称: '岩'.repeat(61) }, ['点位名称超过 60 字']],
  [{ 类型: '' }, ['点位类型为空']],
  [{ 类型: ' Scenic ' }, []],
  [{ 类型: 'abc' }, ['点位类型「ABC」无法识别']],
  [{ 类型: 'constructor' }, ['点位类型「CONSTRUCTOR」无法识别']],
  [{ 经度: '110,5' }, ['经度缺失或不是数字']],
  [{ 纬度: 'Infinity' }, ['纬度缺失或不是数字']],
  [{ 经度: 180, 纬度: -90 }, [], ['经纬度不在中国境内，请确认坐标系（应为 GCJ-02 / WGS-84）']],
  [
    { 经度: '180.000001' },
    ['经度超出范围（-180~180）'],
    ['经纬度不在中国境内，请确认坐标系（应为 GCJ-02 / WGS-84）'],
  ],
  [{ 经度: 73, 纬度: 54 }, []],
  [{ 半径: 5000 }, []],
  [{ 半径: 5001 }, ['语音触发半径需在 0~5000 米']],
  [{ 半径: '30米' }, []],
  [{ 状态: '否' }, []],
  [{ 状态: 'Y' }, [], ['状态「Y」无法识别，将按「启用」处理']],
  [{ 配图: 'https://img.example.org/a.png' }, [], ['配图只采用已上传到本平台的图片地址，其他地址不会导入']],
])('errorsOf a row with %j is %j', async (cells, errors, warnings = []) => {
  // A longitude of 180.000001 gives both an error and a warning, as the two lists are computed
  // independently. A radius of "30米" gives neither: it is read as null, and the radius is
  // optional.
  const [row] = await rowsOf([{ ...GOOD, ...cells }])
  expect(errorsOf(row!)).toEqual(errors)
  expect(warningsOf(row!)).toEqual(warnings)
})

it('the import accepts the unchanged template', async () => {
  // Guards the template against drifting from the columns and rules. Reading turns the type name
  // into its code and the coordinate texts into numbers.
  const rows = await rowsOf(sampleRows())
  expect(rows.flatMap((row) => [...errorsOf(row), ...warningsOf(row)])).toEqual([])
  expect(rows[0]).toEqual({
    poiName: '景点示例1',
    poiType: 'SCENIC',
    longitude: 121.9406,
    latitude: 30.1292,
    address: '浙江省澄湾市望潮区滨海大道示例路 1 号',
    openTime: '08:00-18:00',
    intro: '景点介绍文字，可留空',
    audioUrl: '',
    coverImage: '',
    triggerRadius: 30,
    sortOrder: 10,
    status: '启用',
  })
})
