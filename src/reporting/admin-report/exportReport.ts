import { reportApi } from '@/core/api/reports'
import { downloadCsv } from '@/core/lib/download'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportPeriod } from '@/core/records/reports'
import { message } from '@/core/ui/message'
import { attempt } from '@/core/use/actions'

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
