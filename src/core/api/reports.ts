/*
 * Read-only calls for the dashboard, sales and check-in reports, free analysis and CSV exports.
 * They are all GET requests, and their typed replies may be null, so a caller must treat null as a
 * possible answer and not as a failed request. Queries share the `ReportPeriod` and
 * `AnalysisQuery` types, which lets one filter feed several reports.
 */
import { apiPath, http, type RequestOptions } from '@/core/http'
import type {
  AnalysisQuery,
  AnalysisResult,
  AnalysisTrend,
  CockpitSummary,
  DashboardSummary,
  DetailQuery,
  HourFlowPoint,
  ReportCsvExport,
  ReportDimension,
  ReportPage,
  ReportPeriod,
  ReportRows,
  SalesReport,
  TrendMetric,
} from '@/core/records/reports'

export const reportApi = {
  dashboard: (date: string) => http.get<DashboardSummary | null>('/api/v1/report/dashboard', { date }),
  // `kind` becomes the last part of the path and is a plain string, so the compiler accepts any
  // value. `agency`, for example, reaches the same endpoint as `agencySales`, but with the reply
  // typed as `SalesReport`.
  report: (kind: string, query?: ReportPeriod) =>
    http.get<SalesReport | null>(apiPath`/api/v1/report/${kind}`, query),
  trend: (query?: object) => http.get<unknown>('/api/v1/report/trend', query),
  hour: (query?: { date: string }) => http.get<HourFlowPoint[] | null>('/api/v1/report/hour', query),
  cockpit: (query: ReportPeriod) => http.get<CockpitSummary | null>('/api/v1/cockpit/summary', query),
  // `type` is required once a query is given, and `columns` is a single string, so a list must be
  // joined by the caller. The options are handed on to `http.get` unchanged.
  exportCsv: (query?: ReportPeriod & { type: string; columns?: string }, options?: RequestOptions) =>
    http.get<ReportCsvExport | null>('/api/v1/report/export', query, options),
  analysis: (query: AnalysisQuery) => http.get<AnalysisResult | null>('/api/v1/report/analysis', query),
  // Empty at two levels: the reply may be null, or the list inside it missing.
  dimensions: () => http.get<{ dimensions?: ReportDimension[] } | null>('/api/v1/report/dimensions'),
  // Extends the query of `analysis` with a metric and `topN`, so the filter of a table can be
  // reused for its chart.
  analysisTrend: (query: AnalysisQuery & { metric: TrendMetric; topN: number }) =>
    http.get<AnalysisTrend | null>('/api/v1/report/analysis/trend', query),
  shiftDetail: (query: ReportPeriod) => http.get<ReportRows | null>('/api/v1/report/shift-detail', query),
  exportShiftDetail: (query?: object) => http.get<unknown>('/api/v1/report/shift-detail/export', query),
  agencySales: (query: ReportPeriod) => http.get<ReportRows | null>('/api/v1/report/agency', query),
  otaSales: (query: ReportPeriod) => http.get<ReportRows | null>('/api/v1/report/ota', query),
  // Returns a `ReportPage` for a `DetailQuery`, unlike the summaries by agency or type, which
  // return `ReportRows` for a period.
  saleDetail: (query: DetailQuery) => http.get<ReportPage | null>('/api/v1/report/sale-detail', query),
  checkDetail: (query: DetailQuery) => http.get<ReportPage | null>('/api/v1/report/check-detail', query),
  saleByType: (query: ReportPeriod) => http.get<ReportRows | null>('/api/v1/report/sale-by-type', query),
  checkByType: (query: ReportPeriod) => http.get<ReportRows | null>('/api/v1/report/check-by-type', query),
}
