import { reportApi } from '@/core/api/reports'
import { dateOffset } from '@/core/lib/dates'
import type { ReportColumn, ReportSet } from '@/core/records/reportColumns'
import { REPORT_COLUMN_SETS } from '@/core/records/reportColumns'
import type {
  DetailQuery,
  ReportPage,
  ReportPeriod,
  ReportRow,
  TicketTypeShare,
} from '@/core/records/reports'

/** What a report kind has loaded. */
export interface ReportData {
  /** What the rows cover. */
  period: ReportPeriod
  rows: ReportRow[]
  total: number
  /** How the day's sales spread over the ticket types. */
  structure: TicketTypeShare[]
}

interface ReportKind {
  label: string
  printTitle: string
  /** None where a part of the page loads for itself. */
  load?: (period: ReportPeriod, query: DetailQuery) => Promise<Partial<ReportData>>
  /** The service sends a page of the rows at a time. */
  paged?: boolean
  /** How many days it covers, today included, when no range is chosen; usually a week. */
  days?: number
  /** The sentence for a failure that brings none. */
  failed?: string
}

const WEEK = 7
const MONTH = 30

const rowsOf = async (reply: Promise<{ rows?: ReportRow[] } | null>) => ({ rows: (await reply)?.rows })

async function pageOf(reply: Promise<ReportPage | null>) {
  const page = await reply
  return { rows: page?.rows, total: Number(page?.total) || 0 }
}

export const REPORT_KINDS = {
  day: {
    label: '按日',
    printTitle: '经营日报表',
    async load(period) {
      const report = await reportApi.report('day', period)
      return { rows: report?.rows, structure: report?.ticketTypeStructure }
    },
  },
  ticketType: {
    label: '按票型',
    printTitle: '票型销售报表',
    load: async (period) => ({ rows: (await reportApi.report('ticketType', period))?.ticketTypeStructure }),
  },
  channel: {
    label: '按渠道',
    printTitle: '渠道销售报表',
    load: async (period) => ({ rows: (await reportApi.report('channel', period))?.channelStructure }),
  },
  shift: {
    label: '按班次',
    printTitle: '班次销售报表',
    load: (period) => rowsOf(reportApi.shiftDetail(period)),
  },
  agency: {
    label: '旅行社',
    printTitle: '旅行社销售报表',
    load: (period) => rowsOf(reportApi.agencySales(period)),
    days: MONTH,
    failed: '加载旅行社报表失败',
  },
  ota: {
    label: 'OTA',
    printTitle: 'OTA 渠道销售报表',
    load: (period) => rowsOf(reportApi.otaSales(period)),
    days: MONTH,
    failed: '加载 OTA 报表失败',
  },
  analysis: { label: '报表分析', printTitle: '维度分析报表' },
  saleDetail: {
    label: '售票明细',
    printTitle: '售票明细报表',
    load: (_, query) => pageOf(reportApi.saleDetail(query)),
    paged: true,
  },
  saleType: {
    label: '售票汇总',
    printTitle: '自定义售票报表（按票型）',
    load: (period) => rowsOf(reportApi.saleByType(period)),
  },
  checkDetail: {
    label: '核销明细',
    printTitle: '核销明细报表',
    load: (_, query) => pageOf(reportApi.checkDetail(query)),
    paged: true,
  },
  checkType: {
    label: '检票汇总',
    printTitle: '自定义检票报表（按票型）',
    load: (period) => rowsOf(reportApi.checkByType(period)),
  },
} satisfies Record<ReportSet | 'analysis', ReportKind>

export type Kind = keyof typeof REPORT_KINDS

export const kindOf = (kind: Kind): ReportKind => REPORT_KINDS[kind]

/** Columns of one's own, to be hidden, renamed and moved. */
export const defaultColumns = (kind: Kind): ReportColumn[] =>
  REPORT_COLUMN_SETS[kind === 'analysis' ? 'day' : kind].map((column) => ({ ...column }))

/** What a report covers, also when no range is chosen. */
export function periodOf(range: [string, string] | null, usualDays = WEEK): ReportPeriod {
  const [from, to] = range ?? [dateOffset(1 - usualDays), dateOffset(0)]
  return { from, to }
}
