/*
 * Checks the texts of report cells, the tones of check rates and the rows of totals. It uses the
 * real column sets, so adding or moving a column there also changes the joined strings expected
 * here. The totals share one busy and one quiet row, whose rates differ so much that an average
 * would stand out.
 */
import { describe, expect, it } from 'vitest'
import { REPORT_COLUMN_SETS, type ReportColumn, type ReportSet } from '@/core/records/reportColumns'
import type { ReportRow } from '@/core/records/reports'
import { printFooterCell, rateTone, reportCell, tableSummaryRow } from './reportCells'

/**
 * The `!` only silences the type checker: a key missing from the set fails later, inside
 * `reportCell`.
 */
const columnOf = (set: ReportSet, key: string): ReportColumn =>
  REPORT_COLUMN_SETS[set].find((column) => column.key === key)!

// A rate that was sent wins over the calculated one: 85 stays, although 1 of 3 would be 33.3.
// Likewise a `netCent` of 0 is kept and not replaced by 7500.
it.each<[ReportSet, string, ReportRow, string]>([
  ['day', 'date', { name: '小计' }, ''],
  ['day', 'qty', {}, '0'],
  ['day', 'amountCent', {}, '¥0.00'],
  ['day', 'netCent', { amountCent: 10000, refundCent: 2500 }, '¥75.00'],
  ['day', 'netCent', { amountCent: 10000, refundCent: 2500, netCent: 0 }, '¥0.00'],
  ['day', 'checkRate', { checkRate: 85, qty: 3, checkQty: 1 }, '85.0%'],
  ['day', 'checkRate', { qty: 3, checkQty: 2 }, '66.7%'],
  ['day', 'checkRate', { checkQty: 2 }, '0.0%'],
  ['day', 'pct', { amountCent: 1 }, '33.3%'],
  ['shift', 'shiftNo', { shift: '早班' }, '早班'],
  ['shift', 'remark', {}, '—'],
  ['agency', 'lastSettleTime', { lastSettleTime: '2027-03-01T08:05:09' }, '2027-03-01 08:05:09'],
  ['agency', 'lastSettleTime', { name: '海岬假日' }, '—'],
])('shows in report %s the column %s of %j as "%s"', (set, key, row, text) => {
  expect(reportCell(row, columnOf(set, key), { field: 'amountCent', total: 3 })).toBe(text)
})

// 70 and 50 (2 of 4) are the lowest rates for their tones.
it.each([
  [{ checkRate: 92 }, 'good'],
  [{ checkRate: 70 }, 'info'],
  [{ qty: 4, checkQty: 2 }, 'warn'],
  [{ qty: 0 }, 'bad'],
])('marks the check rate of %j as %s', (row, tone) => {
  expect(rateTone(row)).toBe(tone)
})

describe('totals', () => {
  const busy = {
    qty: 90,
    checkQty: 90,
    amountCent: 9000,
    refundCent: 1000,
    priceCent: 100,
    seq: 1,
    refundQty: 3,
  }
  // The `netCent` of 500 differs from amount minus refund, so the net total is 8000 + 500 cents,
  // or ¥85.00.
  const quiet = { qty: 10, checkQty: 0, amountCent: 1000, netCent: 500, priceCent: 100, seq: 2 }

  // 90 checked of 100 sold gives 90.0%, where averaging 100% and 0% would give 50%.
  it.each<[ReportSet, string]>([
    ['day', '合计|100|¥100.00|¥10.00|¥85.00|90|¥0.00|90.0%|'],
    ['saleType', '合计||100|¥100.00|90|3|¥10.00'],
  ])('of report %s add up all rows except prices, and calculate rates from the totals', (set, texts) => {
    expect(tableSummaryRow(REPORT_COLUMN_SETS[set], [busy, quiet]).join('|')).toBe(texts)
  })

  // On a single page, money, net, rate and percent cells turn empty, while counts keep their sum.
  it.each<[ReportSet, boolean, string]>([
    ['day', false, '合计|100|¥100.00|¥10.00|¥85.00|90|¥0.00|90.0%|100%'],
    ['day', true, '合计|100||||90|||'],
    ['shift', false, '合计|合计|合计|合计|合计|合计|100|合计|¥100.00|3|¥10.00|90|¥0.00|90.0%|¥85.00|合计'],
    ['saleDetail', true, '合计|合计|合计||100|合计|合计|合计|合计|合计|合计|合计|合计|合计|合计|合计'],
  ])('are printed below report %s', (set, paged, texts) => {
    const cells = REPORT_COLUMN_SETS[set].map((column, index) =>
      printFooterCell(column, index, [busy, quiet], paged),
    )
    expect(cells.join('|')).toBe(texts)
  })

  // With `seq` in second place, the label of the first cell can't hide it, so 1 + 2 would show up
  // as 3.
  it('leave out sequence numbers in any column order', () => {
    const [seq, date] = REPORT_COLUMN_SETS.shift
    expect(tableSummaryRow([date!, seq!], [busy, quiet])).toEqual(['合计', ''])
  })
})
