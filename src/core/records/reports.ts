import type { Cents } from '@/core/lib/money'
/** What a day brought. Money and tickets count on the day on which they moved. */
export interface DayFigures {
  qty?: number
  /** Yuan, with two decimals. */
  avgPriceYuan?: string
  amountCent?: Cents
  refundCent?: Cents
  /** How many refunds, not how many tickets. */
  refundQty?: number
  netCent?: Cents
  checkQty?: number
  /** Percent. */
  checkRate?: number
}

export interface DailyTrendPoint {
  date: string
  qty?: number
  amountCent?: Cents
}

export interface DashboardSummary {
  today?: DayFigures
  /** The change against the day before, in percent; what is compared stands in `dodDesc`. */
  dodPercent?: Cents
  dodDesc?: string
  trend7d?: DailyTrendPoint[]
}

export interface HourFlowPoint {
  hourLabel: string
  count?: number
}

/** One line of a report; which fields it has is up to its columns. Money is in cents. */
export type ReportRow = Record<string, string | number | null | undefined>

export interface TicketTypeShare extends ReportRow {
  ticketTypeName: string
  qty: number
  amountYuan?: string
  percent?: Cents
}

export interface ReportPeriod {
  from: string
  to: string
}

/** The report of a kind fills what belongs to it. */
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
  /** Of a ticket or an order. */
  keyword?: string
}

/** What a product module brought in a period. */
export interface ModuleSummary {
  qty?: number
  checkQty?: number
  /** Sums in yuan have two decimals. */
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
  /** Its code in the catalogue of product modules. */
  module: string
  name: string
  enabled: boolean
  /** Missing where nothing is counted by module yet. */
  summary?: ModuleSummary
  /** One for each day of the period, oldest first. */
  trend?: ModuleDay[]
}

export interface CockpitSummary {
  modules?: CockpitModule[]
  rangeFrom?: string
  rangeTo?: string
}

export interface ReportCsvExport {
  /** The whole file. */
  csv?: string
  fileName?: string
  rowCount?: number
}

/** Along what the visitors are looked at. */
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
  /** One for each group, all with the same fields. */
  rows?: ReportRow[]
  summary?: { saleQty?: number; checkQty?: number; checkRate?: number } | null
  byRegion?: Array<{ region: string; saleQty: number; checkQty: number }> | null
  rangeFrom?: string
  rangeTo?: string
  /** Only a part of the range was counted. */
  truncated?: boolean
}

export interface AnalysisTrend {
  /** One value for each date. */
  series?: Array<{ name: string; values: number[] }>
  dates?: string[]
  unit?: string
  metricDesc?: string
  rangeFrom?: string
  rangeTo?: string
  bucketCount?: number
  /** Only the first 20,000 tickets were counted. */
  truncated?: boolean
}
