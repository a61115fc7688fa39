/*
 * Defines how a spreadsheet of guide points is read and judged before it is sent. `poiColumns`
 * tells the sheet reader which headers belong to which field and how to convert the cells;
 * `errorsOf` and `warningsOf` then turn a row into messages, and `findingsIn` adds the line
 * numbers. The template for download comes from `sampleRows`, whose headers must stay among those
 * of `poiColumns`.
 */
import type { SheetColumn } from '@/core/lib/sheetRows'
import { exportExcel } from '@/core/lib/spreadsheet'
import { fromTable } from '@/core/records/common'
import { POI_TYPES, type PoiImportRow } from '@/core/records/ec/guide'
import { poiTypeCode } from './poiTypes'

/**
 * Texts accepted without a warning. The column has no `read`, so the row keeps the text as typed.
 */
const STATUS_WORDS = ['', '启用', '停用', '1', '0', '是', '否']

/**
 * Sample points are spread out from here: the second one, index 1, lies at 121.943700, 30.131400.
 * `toFixed` hides rounding noise from the sums.
 */
const SAMPLE_POINT = { longitude: 121.9406, latitude: 30.1292 }

export const sampleRows = () =>
  Object.values(POI_TYPES)
    .slice(0, 5)
    .map((type, index) => ({
      点位名称: `${type}示例${index + 1}`,
      点位类型: type,
      经度: (SAMPLE_POINT.longitude + index * 0.0031).toFixed(6),
      纬度: (SAMPLE_POINT.latitude + index * 0.0022).toFixed(6),
      地址: '浙江省澄湾市望潮区滨海大道示例路 1 号',
      开放时间: '08:00-18:00',
      点位介绍: `${type}介绍文字，可留空`,
      语音地址: '',
      配图: '',
      语音触发半径: 30,
      排序号: (index + 1) * 10,
      状态: '启用',
    }))

export const downloadTemplate = () => exportExcel(sampleRows(), '导览点位导入模板', '点位导入')

/** Returns null unless the whole text is a number: "30米" gives null. */
function numberOf(text: string): number | null {
  // `Number('')` is 0, which would place a point with an empty cell at longitude 0. `NaN` makes it
  // null instead, and `isFinite` also rejects "Infinity".
  const number = Number(text || NaN)
  return Number.isFinite(number) ? number : null
}

/**
 * A column without `read` keeps its text. Types are turned into codes here, so the rules below
 * compare codes, not names.
 */
export const poiColumns: Array<SheetColumn<PoiImportRow>> = [
  { field: 'poiName', headers: ['点位名称', '名称', 'POI名称', 'name'] },
  { field: 'poiType', headers: ['点位类型', '类型', 'POI类型', 'type'], read: poiTypeCode },
  { field: 'longitude', headers: ['经度', 'lng', 'lon'], read: numberOf },
  { field: 'latitude', headers: ['纬度', 'lat'], read: numberOf },
  { field: 'address', headers: ['地址', '详细地址', '所在地区'] },
  { field: 'openTime', headers: ['开放时间', '营业时间'] },
  { field: 'intro', headers: ['点位介绍', '简介', '介绍'] },
  { field: 'audioUrl', headers: ['语音地址', '语音讲解', '语音URL', 'audio'] },
  { field: 'coverImage', headers: ['配图', '封面图', '图片'] },
  { field: 'triggerRadius', headers: ['语音触发半径', '触发半径', '半径'], read: numberOf },
  { field: 'sortOrder', headers: ['排序号', '排序'], read: numberOf },
  { field: 'status', headers: ['状态'] },
]

/** The messages of all broken rules. */
const messagesOf = (rules: Array<[isBroken: boolean, message: string]>): string[] =>
  rules.filter(([isBroken]) => isBroken).map(([, message]) => message)

/**
 * Both limits are allowed: a radius of 5000 passes and 5001 doesn't. Null is not outside, so a
 * missing coordinate gets the message about missing values alone, and a missing radius gets none.
 */
const isOutside = (value: number | null, min: number, max: number): boolean =>
  value !== null && (value < min || value > max)

/** Rows with errors are not imported. */
export const errorsOf = ({ poiName, poiType, longitude, latitude, triggerRadius }: PoiImportRow): string[] =>
  messagesOf([
    [!poiName, '点位名称为空'],
    [poiName.length > 60, '点位名称超过 60 字'],
    [!poiType, '点位类型为空'],
    [!!poiType && !fromTable(POI_TYPES, poiType), `点位类型「${poiType}」无法识别`],
    [longitude === null, '经度缺失或不是数字'],
    [isOutside(longitude, -180, 180), '经度超出范围（-180~180）'],
    [latitude === null, '纬度缺失或不是数字'],
    [isOutside(latitude, -90, 90), '纬度超出范围（-90~90）'],
    [isOutside(triggerRadius, 0, 5000), '语音触发半径需在 0~5000 米'],
  ])

/**
 * Uses the same rules as the messages, so a row is held back exactly when an error is shown for
 * it.
 */
export const isImportable = (row: PoiImportRow): boolean => !errorsOf(row).length

/** Rows with warnings are imported all the same. */
export const warningsOf = ({ longitude, latitude, status, coverImage }: PoiImportRow): string[] =>
  messagesOf([
    [
      longitude !== null &&
        latitude !== null &&
        (isOutside(longitude, 73, 136) || isOutside(latitude, 3, 54)),
      '经纬度不在中国境内，请确认坐标系（应为 GCJ-02 / WGS-84）',
    ],
    [!STATUS_WORDS.includes(status), `状态「${status}」无法识别，将按「启用」处理`],
    [!!coverImage, '配图只采用已上传到本平台的图片地址，其他地址不会导入'],
  ])

/** The errors or warnings of all rows with their line numbers; line 1 of the sheet holds the headers. */
export const findingsIn = (rows: PoiImportRow[], find: (row: PoiImportRow) => string[]) =>
  rows.flatMap((row, index) => find(row).map((message) => `第 ${index + 2} 行 · ${message}`))
