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

/** Spreadsheets add cells up, so the unit stands in the header. */
const UNITS: Partial<Record<ReportColumnType, string>> = {
  money: '（元）',
  net: '（元）',
  rate: '（%）',
  percent: '（%）',
}

/** The report as a file, with the columns that are named, in their order; without any there is none. */
export function reportFile(
  set: ReportSet,
  rows: ReportRow[],
  keys?: string[],
): Omit<ReportCsvExport, 'fileName'> {
  const known: ReportColumn[] = REPORT_COLUMN_SETS[set]
  const columns = keys ? keys.flatMap((key) => known.find((column) => column.key === key) ?? []) : known
  if (!rows.length || !columns.length) return { csv: '', rowCount: 0 }

  const shareField = shareFieldOf(set)
  const whole = rows.reduce((sum, row) => sum + Number(row[shareField] ?? 0), 0)
  const cellOf = (row: ReportRow, { key, type }: ReportColumn) => {
    if (type === 'percent') return percentOf(Number(row[shareField]), whole)
    return type === 'money' || type === 'net' ? yuanOf(Number(row[key])) : row[key]
  }
  const header = columns.map(({ label, type }) => label + (UNITS[type] ?? ''))
  const lines = rows.map((row) => columns.map((column) => cellOf(row, column)))
  return { csv: BYTE_ORDER_MARK + csvText([header, ...lines]), rowCount: rows.length }
}
