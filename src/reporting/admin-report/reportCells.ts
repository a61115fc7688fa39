import { formatDateTime } from '@/core/lib/dates'
import { type Cents, formatThousands, NO_VALUE, yuanOf } from '@/core/lib/money'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportRow } from '@/core/records/reports'
import type { Tone } from '@/core/ui/tone'

const figure = (value: ReportRow[string]): number => Number(value ?? 0) || 0

export const sumOf = (rows: readonly ReportRow[], key: string): number =>
  rows.reduce((sum, row) => sum + figure(row[key]), 0)

const moneyText = (cents: Cents): string => `¥${yuanOf(cents)}`

const netCentOf = (row: ReportRow): number =>
  figure(row.netCent ?? figure(row.amountCent) - figure(row.refundCent))

/** These name the row; another field in their place would mislead. */
const NAMING_KEYS = ['date', 'ticketTypeName', 'channelName']

export function cellText(row: ReportRow, key: string): string {
  const value = row[key]
  if (NAMING_KEYS.includes(key)) return String(value ?? '')
  if (key === 'lastSettleTime') return formatDateTime(value)
  return String(value ?? (key === 'shiftNo' ? row.shift : undefined) ?? row.name ?? NO_VALUE)
}

/** Per cent of the sold tickets that were checked, as the service gives it or counted here. */
export function checkRateText(row: ReportRow): string {
  if (row.checkRate !== null && row.checkRate !== undefined) return figure(row.checkRate).toFixed(1)
  const qty = figure(row.qty)
  return qty > 0 ? String(Math.round((figure(row.checkQty) / qty) * 1000) / 10) : '0.0'
}

const RATE_TONES: Array<[from: number, tone: Tone]> = [
  [90, 'good'],
  [70, 'info'],
  [50, 'warn'],
]

export const rateTone = (row: ReportRow): Tone =>
  RATE_TONES.find(([from]) => Number(checkRateText(row)) >= from)?.[1] ?? 'bad'

export const sharePercent = (part: ReportRow[string], total: number): number =>
  total ? Math.round((figure(part) / total) * 1000) / 10 : 0

/** What the shares of the rows are counted from. */
export interface ShareBase {
  field: string
  total: number
}

/** A cell as text, the same on screen and on paper. */
export function reportCell(row: ReportRow, { key, type }: ReportColumn, base: ShareBase): string {
  switch (type) {
    case 'dimension':
      return cellText(row, key)
    case 'number':
      return formatThousands(figure(row[key]))
    case 'money':
      return moneyText(figure(row[key]))
    case 'net':
      return moneyText(netCentOf(row))
    case 'rate':
      return `${checkRateText(row)}%`
    case 'percent':
      return `${sharePercent(row[base.field], base.total)}%`
  }
}

/** The sum of a column as text; empty for what can't be added. */
function columnSum({ key, type, unsummed }: ReportColumn, rows: readonly ReportRow[]): string {
  if (unsummed) return ''
  if (type === 'number') return formatThousands(sumOf(rows, key))
  if (type === 'money') return moneyText(sumOf(rows, key))
  if (type === 'net') return moneyText(rows.reduce((sum, row) => sum + netCentOf(row), 0))
  if (type !== 'rate') return ''
  // The ratio of the sums: a quiet day must not weigh as much as a busy one.
  const qty = sumOf(rows, 'qty')
  return `${(qty ? (sumOf(rows, 'checkQty') / qty) * 100 : 0).toFixed(1)}%`
}

export const TOTAL = '合计'

/** The last row of the table on screen. */
export const tableSummaryRow = (columns: readonly ReportColumn[], rows: readonly ReportRow[]): string[] =>
  columns.map((column, index) => (index ? columnSum(column, rows) : TOTAL))

/** The last row on paper. Of a page of a longer list only the counts are added. */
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
