import { BYTE_ORDER_MARK, csvText } from '../../src/core/lib/download'
import { yuanOf } from '../../src/core/lib/money'
import {
  REPORT_COLUMN_SETS,
  shareFieldOf,
  type ReportColumn,
  type ReportColumnType,
  type ReportSet,
} from '../../src/core/records/reportColumns'
import type { ReportCsvExport, ReportRow } from '../../src/core/records/reports'
import { percentOf } from './salesSums'

/** The units are in the header, so that spreadsheets can add up the cells. */
const UNITS: Partial<Record<ReportColumnType, string>> = {
  money: '（元）',
  net: '（元）',
  rate: '（%）',
  percent: '（%）',
}

/** The report as CSV, with the given columns or with all. Empty when there are no rows or no known columns. */
export function reportFile(
  set: ReportSet,
  rows: ReportRow[],
  keys?: string[],
): Omit<ReportCsvExport, 'fileName'> {
  const allColumns: ReportColumn[] = REPORT_COLUMN_SETS[set]
  const columns = keys
    ? keys.flatMap((key) => allColumns.find((column) => column.key === key) ?? [])
    : allColumns
  if (!rows.length || !columns.length) return { csv: '', rowCount: 0 }

  const shareField = shareFieldOf(set)
  const total = rows.reduce((sum, row) => sum + Number(row[shareField] ?? 0), 0)
  const cellOf = (row: ReportRow, { key, type }: ReportColumn) => {
    if (type === 'percent') return percentOf(Number(row[shareField]), total)
    return type === 'money' || type === 'net' ? yuanOf(Number(row[key])) : row[key]
  }
  const header = columns.map(({ label, type }) => label + (UNITS[type] ?? ''))
  const lines = rows.map((row) => columns.map((column) => cellOf(row, column)))
  return { csv: BYTE_ORDER_MARK + csvText([header, ...lines]), rowCount: rows.length }
}
