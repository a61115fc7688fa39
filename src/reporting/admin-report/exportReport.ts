/*
 * Saves reports as CSV files in two ways: complete reports come from the service through
 * `fetchReportFile`, while the analysis is written from rows already in memory. The first needs an
 * active Vue scope, because its disposal aborts the request. Both show a warning instead of saving
 * when there are no rows.
 */
import { onScopeDispose } from 'vue'
import { csvText, downloadCsv, downloadFile } from '@/core/lib/download'
import type { ReportColumn } from '@/core/records/reportColumns'
import type { ReportPeriod } from '@/core/records/reports'
import { attempt } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { useBusy } from '@/core/use/busy'
import { fetchReportFile } from './reportFile'
import type { SheetContent } from './reportSheet'

/** Exports complete reports, not only the visible page. The service creates the file. Leaving the page cancels it. */
export function useReportExport() {
  const { busy, busyWhile } = useBusy()
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  async function save(kind: string, period: ReportPeriod, columns: ReportColumn[]): Promise<void> {
    const query = { type: kind, ...period, columns: columns.map(({ key }) => key).join(',') }
    const { signal } = leaving
    // After an abort the rejection turns into `undefined`, so `attempt` gets no failure to handle
    // for a page the user has left.
    const ignoreAfterLeaving = (error: unknown) => (signal.aborted ? undefined : Promise.reject(error))
    const done = await attempt(() => fetchReportFile(query, signal).catch(ignoreAfterLeaving), '导出失败')
    // The abort can also come after the reply has arrived, so the signal is checked again before
    // saving.
    if (!done?.reply || signal.aborted) return
    const { file, fileName, rowCount } = done.reply
    // A missing `rowCount` doesn't stop the export, only an explicit 0 does.
    if (!file || rowCount === 0) {
      message.warning('当前无可导出数据')
      return
    }
    downloadFile(file, fileName || `报表-${kind}-${period.from}_${period.to}.csv`)
    message.success(`已导出 ${rowCount ?? 0} 行`)
  }

  return {
    exporting: busy,
    exportReport: (...report: Parameters<typeof save>) => busyWhile(() => save(...report)),
  }
}

/** Exports the loaded rows of the analysis, which are always complete. */
export function exportAnalysisCsv({ title, period: { from, to }, columns, rows }: SheetContent): void {
  if (!rows.length) {
    message.warning('当前无可导出数据')
    return
  }
  const lines = rows.map((row) => columns.map(({ key }) => row[key]))
  downloadCsv(csvText([columns.map(({ label }) => label), ...lines]), `${title}-${from}_${to}.csv`)
  message.success(`已导出 ${rows.length} 行`)
}
