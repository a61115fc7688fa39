/** What a day brought. Money and tickets count on the day on which they moved. */
export interface DayFigures {
  qty?: number
  /** Yuan, with two decimals. */
  avgPriceYuan?: string
  amountCent?: number
  refundCent?: number
  /** How many refunds, not how many tickets. */
  refundQty?: number
  netCent?: number
  checkQty?: number
  /** Percent. */
  checkRate?: number
}

export interface DailyTrendPoint {
  date: string
  qty: number
  amountCent: number
}

export interface DashboardSummary {
  today?: DayFigures
  /** The change against the day before, in percent; what is compared stands in `dodDesc`. */
  dodPercent?: number
  dodDesc?: string
  trend7d?: DailyTrendPoint[]
}

export interface HourFlowPoint {
  hourLabel: string
  count: number
}

/** One line of a report; which fields it has is up to its columns. Money is in cents. */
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

export interface ReportCsvExport {
  /** The whole file. */
  csv?: string
  fileName?: string
  rowCount?: number
}
