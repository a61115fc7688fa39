import { reportColumn, type ReportColumn } from '@/core/records/reportColumns'
import type { ReportRow } from '@/core/records/reports'

export const ANALYSIS_FIELD_LABELS: ReadonlyMap<string, string> = new Map(
  Object.entries({
    bucket: '时间桶',
    label: '时间',
    ticketTypeId: '票型ID',
    ticketTypeName: '票型',
    gender: '性别码',
    genderName: '性别',
    ageBand: '年龄段码',
    ageBandName: '年龄段',
    areaCode: '地区码',
    areaName: '客源地',
    region: '所属大区',
    channel: '渠道编码',
    channelName: '渠道',
    saleQty: '售票量',
    saleAmountCent: '销售额(分)',
    saleAmountYuan: '销售额(元)',
    refundQty: '退票量',
    refundAmountYuan: '退票额(元)',
    netAmountYuan: '净收入(元)',
    checkQty: '核销量',
    checkAmountYuan: '核销金额(元)',
    checkPersonQty: '核销人次',
    uncheckedQty: '未核销量',
    ratio: '占比(%)',
    checkRate: '核销率(%)',
  }),
)

/** Codes and rates, whose sum would be meaningless. */
const UNSUMMED = ['ticketTypeId', 'gender', 'ageBand', 'areaCode', 'ratio', 'checkRate']

/** One column for each field of the first row, in its order. A field without a label here shows its own name. */
export const analysisColumns = (rows: readonly ReportRow[]): ReportColumn[] =>
  Object.keys(rows[0] ?? {}).map((key) => {
    const isNumber = rows.some((row) => typeof row[key] === 'number')
    return reportColumn(isNumber ? 'number' : 'dimension')(key, ANALYSIS_FIELD_LABELS.get(key) ?? key, {
      width: 130,
      unsummed: UNSUMMED.includes(key),
    })
  })

/** Selects the columns for the labels and values of the chart, and returns its bars. */
export function distributionOf(rows: readonly ReportRow[]): Array<{ name: string; value: number }> {
  const columns = analysisColumns(rows)
  const category =
    columns.find(({ key }) => key === 'label') ??
    columns.find(({ key }) => key.endsWith('Name')) ??
    columns.find(({ type }) => type === 'dimension') ??
    columns[0]
  const value = columns.find(({ key }) => key === 'saleQty') ?? columns.find(({ type }) => type === 'number')
  if (!category || !value) return []
  return rows.map((row) => ({ name: String(row[category.key] ?? ''), value: Number(row[value.key]) || 0 }))
}
