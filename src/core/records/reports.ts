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

export interface TicketTypeShare {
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
  ticketTypeStructure?: TicketTypeShare[]
}

export interface ReportCsvExport {
  /** The whole file. */
  csv?: string
  fileName?: string
  rowCount?: number
}
