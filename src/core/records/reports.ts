import type { Cents } from '@/core/lib/money'

/** Figures of a day. Sales, refunds and checks count on the day on which they happened. */
export interface DayFigures {
  qty?: number
  /** Like "85.00". */
  avgPriceYuan?: string
  amountCent?: Cents
  refundCent?: Cents
  /** Number of refunds, not of tickets. */
  refundQty?: number
  netCent?: Cents
  checkQty?: number
  /** In percent. */
  checkRate?: number
}

export interface DailyTrendPoint {
  date: string
  qty?: number
  amountCent?: Cents
}

export interface DashboardSummary {
  today?: DayFigures
  /** Change from the day before, in percent; can be negative. `dodDesc` tells what is compared. */
  dodPercent?: number
  dodDesc?: string
  trend7d?: DailyTrendPoint[]
}

export interface HourFlowPoint {
  /** Like "09:00". */
  hourLabel: string
  count?: number
}

/** A row of a report. Its fields are the keys of the report's columns. Money is in cents. */
export type ReportRow = Record<string, string | number | null | undefined>

export interface TicketTypeShare extends ReportRow {
  ticketTypeName: string
  qty: number
  amountYuan?: string
  percent?: number
}

export interface ReportPeriod {
  from: string
  to: string
}

/** Each kind of report fills only the lists that it needs. */
export interface SalesReport {
  rows?: ReportRow[]
  ticketTypeStructure?: TicketTypeShare[]
  channelStructure?: ReportRow[]
}

export interface ReportRows {
  rows?: ReportRow[]
}

export interface ReportPage extends ReportRows {
  total?: number | string
}

export interface DetailQuery extends ReportPeriod {
  page: number
  size: number
  /** A ticket or order number. */
  keyword?: string
}

/** Totals of a product module in a period. */
export interface ModuleSummary {
  qty?: number
  checkQty?: number
  /** Like "1234.50". */
  amountYuan?: string
  refundYuan?: string
  netYuan?: string
  netCent?: Cents
}

export interface ModuleDay {
  date: string
  qty?: number
  amountCent?: Cents
  netCent?: Cents
  checkQty?: number
}

export interface CockpitModule {
  /** A code of `PRODUCT_MODULE_CODES`, or another one. */
  module: string
  name: string
  enabled: boolean
  /** Missing if the service has no figures for the module. */
  summary?: ModuleSummary
  /** One entry per day of the period, oldest first. */
  trend?: ModuleDay[]
}

export interface CockpitSummary {
  modules?: CockpitModule[]
  rangeFrom?: string
  rangeTo?: string
}

export interface ReportCsvExport {
  /** Content of the file. */
  csv?: string
  fileName?: string
  rowCount?: number
}

/** How the analysis can group its figures. */
export const REPORT_DIMENSIONS = [
  { dim: 'time', name: '时间' },
  { dim: 'ticketType', name: '票型' },
  { dim: 'saleCheck', name: '售检票' },
  { dim: 'area', name: '客源地' },
  { dim: 'gender', name: '性别' },
  { dim: 'age', name: '年龄' },
  { dim: 'channel', name: '渠道' },
] as const

export interface ReportDimension {
  dim: string
  name: string
}

export const TREND_GRANULARITIES = { day: '按日', week: '按周', month: '按月' } as const

export const TREND_METRICS = {
  saleQty: { name: '售票量', unit: '张' },
  saleAmount: { name: '销售额', unit: '元' },
  checkQty: { name: '核销量', unit: '张' },
} as const

export type TrendGranularity = keyof typeof TREND_GRANULARITIES
export type TrendMetric = keyof typeof TREND_METRICS

export interface AnalysisQuery extends ReportPeriod {
  dim: string
  granularity: TrendGranularity
}

export interface AnalysisResult {
  dimensionDesc?: string
  /** One row per group, all with the same fields. */
  rows?: ReportRow[]
  summary?: { saleQty?: number; checkQty?: number; checkRate?: number } | null
  byRegion?: Array<{ region: string; saleQty: number; checkQty: number }> | null
  rangeFrom?: string
  rangeTo?: string
  /** True if only a part of the range was counted. */
  truncated?: boolean
}

export interface AnalysisTrend {
  /** `values` has one value for each of `dates`. */
  series?: Array<{ name: string; values: number[] }>
  dates?: string[]
  unit?: string
  metricDesc?: string
  rangeFrom?: string
  rangeTo?: string
  bucketCount?: number
  /** True if only the first 20,000 tickets were counted. */
  truncated?: boolean
}
