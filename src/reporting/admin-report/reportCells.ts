import { formatDateTime } from '@/core/lib/dates'
import { type Cents, formatThousands, NO_VALUE, yuanOf } from '@/core/lib/money'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportRow } from '@/core/records/reports'
import type { Tone } from '@/core/ui/tone'

const numberOf = (value: ReportRow[string]): number => Number(value ?? 0) || 0

export const sumOf = (rows: readonly ReportRow[], key: string): number =>
  rows.reduce((sum, row) => sum + numberOf(row[key]), 0)

const moneyText = (cents: Cents): string => `¥${yuanOf(cents)}`

const netCentOf = (row: ReportRow): number =>
  numberOf(row.netCent ?? numberOf(row.amountCent) - numberOf(row.refundCent))

/** Fields that identify the row. They stay empty if they are missing. */
const NAMING_KEYS = ['date', 'ticketTypeName', 'channelName']

export function cellText(row: ReportRow, key: string): string {
  const value = row[key]
  if (NAMING_KEYS.includes(key)) return String(value ?? '')
  if (key === 'lastSettleTime') return formatDateTime(value)
  // Some reports have `shift` or `name` instead.
  const shift = key === 'shiftNo' ? row.shift : undefined
  return String(value ?? shift ?? row.name ?? NO_VALUE)
}

/** Percentage of sold tickets that were checked. Calculated here if the service doesn't send it. */
export function checkRateText(row: ReportRow): string {
  if (row.checkRate !== null && row.checkRate !== undefined) return numberOf(row.checkRate).toFixed(1)
  const qty = numberOf(row.qty)
  return qty > 0 ? String(Math.round((numberOf(row.checkQty) / qty) * 1000) / 10) : '0.0'
}

const RATE_TONES: Array<[from: number, tone: Tone]> = [
  [90, 'good'],
  [70, 'info'],
  [50, 'warn'],
]

export const rateTone = (row: ReportRow): Tone =>
  RATE_TONES.find(([from]) => Number(checkRateText(row)) >= from)?.[1] ?? 'bad'

export const sharePercent = (part: ReportRow[string], total: number): number =>
  total ? Math.round((numberOf(part) / total) * 1000) / 10 : 0

/** The field and the total from which the shares of the rows are calculated. */
export interface ShareBase {
  field: string
  total: number
}

/** Text of a cell, for the screen and for printing. */
export function reportCell(row: ReportRow, { key, type }: ReportColumn, base: ShareBase): string {
  switch (type) {
    case 'dimension':
      return cellText(row, key)
    case 'number':
      return formatThousands(numberOf(row[key]))
    case 'money':
      return moneyText(numberOf(row[key]))
    case 'net':
      return moneyText(netCentOf(row))
    case 'rate':
      return `${checkRateText(row)}%`
    case 'percent':
      return `${sharePercent(row[base.field], base.total)}%`
  }
}

/** Total of a column as text. Empty for columns that can't be added up. */
function columnSum({ key, type, unsummed }: ReportColumn, rows: readonly ReportRow[]): string {
  if (unsummed) return ''
  if (type === 'number') return formatThousands(sumOf(rows, key))
  if (type === 'money') return moneyText(sumOf(rows, key))
  if (type === 'net') return moneyText(rows.reduce((sum, row) => sum + netCentOf(row), 0))
  if (type !== 'rate') return ''
  // Calculated from the totals, so that busy days count more than quiet ones.
  const qty = sumOf(rows, 'qty')
  return `${(qty ? (sumOf(rows, 'checkQty') / qty) * 100 : 0).toFixed(1)}%`
}

export const TOTAL = '合计'

/** The last row of the table on screen. */
export const tableSummaryRow = (columns: readonly ReportColumn[], rows: readonly ReportRow[]): string[] =>
  columns.map((column, index) => (index ? columnSum(column, rows) : TOTAL))

/** The last row of a printed report. For a single page of a longer list, only counts are added up. */
export function printFooterCell(
  column: ReportColumn,
  index: number,
  rows: readonly ReportRow[],
  paged = false,
): string {
  if (!index || column.type === 'dimension') return TOTAL
  if (paged && column.type !== 'number') return ''
  return column.type === 'percent' ? '100%' : columnSum(column, rows)
}
