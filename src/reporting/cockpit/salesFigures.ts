import { moveDay } from '@/core/lib/calendar'
import type { ReportRow } from '@/core/records/reports'

export interface SalesDay {
  date: string
  qty: number
  amountCent: number
  refundCent: number
  netCent: number
  checkQty: number
}

/** One for each day of the range, oldest first; the report leaves out the days on which nothing moved. */
export function salesDays(rows: ReportRow[], from: string, to: string): SalesDay[] {
  const reported = new Map(rows.map((row) => [row.date, row]))
  const days: SalesDay[] = []
  for (let date = from; date <= to; date = moveDay(date, 1)) {
    const row = reported.get(date)
    const figure = (key: string) => Number(row?.[key] ?? 0)
    days.push({
      date,
      qty: figure('qty'),
      amountCent: figure('amountCent'),
      refundCent: figure('refundCent'),
      netCent: figure('netCent'),
      checkQty: figure('checkQty'),
    })
  }
  return days
}

export function salesTotals(days: SalesDay[]) {
  const sum = (key: Exclude<keyof SalesDay, 'date'>) => days.reduce((total, day) => total + day[key], 0)
  const [qty, checkQty] = [sum('qty'), sum('checkQty')]
  return {
    qty,
    checkQty,
    amountCent: sum('amountCent'),
    refundCent: sum('refundCent'),
    netCent: sum('netCent'),
    checkRate: checkRate(qty, checkQty),
    peak: Math.max(0, ...days.map((day) => day.qty)),
  }
}

/** In whole per cent. Tickets sold before the range and checked in it can't lift it above 100. */
export const checkRate = (qty: number, checkQty: number): number =>
  qty ? Math.min(100, Math.round((checkQty * 100) / qty)) : 0

/** "01-31" */
export const monthDay = (date: string): string => date.slice(5)
