import { reportApi } from '@/core/api/reports'
import { csvText, downloadCsv } from '@/core/lib/download'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportPeriod, ReportRow } from '@/core/records/reports'
import { message } from '@/core/ui/message'
import { attempt } from '@/core/use/actions'
import { analysisColumns } from './analysisColumns'

/** Saves the whole report, not only the page on screen; the service writes the file. */
export async function exportReportCsv(
  kind: string,
  period: ReportPeriod,
  columns: ReportColumn[],
): Promise<void> {
  const keys = columns.map(({ key }) => key).join(',')
  const done = await attempt(() => reportApi.exportCsv({ type: kind, ...period, columns: keys }), '导出失败')
  if (!done) return
  const { csv, fileName, rowCount } = done.reply ?? {}
  // The mark at the start of a file counts as a blank.
  if (!csv?.trim() || rowCount === 0) return void message.warning('当前无可导出数据')
  downloadCsv(csv, fileName || `报表-${kind}-${period.from}_${period.to}.csv`)
  message.success(`已导出 ${rowCount ?? 0} 行`)
}

/** Saves what the analysis shows, which is small and complete on screen. */
export function exportAnalysisCsv(
  title: string,
  { from, to }: ReportPeriod,
  rows: readonly ReportRow[],
): void {
  if (!rows.length) return void message.warning('当前无可导出数据')
  const columns = analysisColumns(rows)
  const lines = rows.map((row) => columns.map(({ key }) => row[key]))
  downloadCsv(csvText([columns.map(({ label }) => label), ...lines]), `${title}-${from}_${to}.csv`)
  message.success(`已导出 ${rows.length} 行`)
}
