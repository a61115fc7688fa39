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

export interface ReportData {
  /** Period of the rows. */
  period: ReportPeriod
  rows: ReportRow[]
  total: number
  /** Share of each ticket type in the sales. */
  structure: TicketTypeShare[]
}

interface ReportDefinition {
  label: string
  printTitle: string
  /** Missing if a component of the report loads its own data. */
  load?: (period: ReportPeriod, query: DetailQuery) => Promise<Partial<ReportData>>
  /** The service sends the rows in pages. */
  paged?: boolean
  /** Number of days up to today if no range is selected. The default is a week. */
  days?: number
  /** Message for a failure that has none. */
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
} satisfies Record<ReportSet | 'analysis', ReportDefinition>

export type ReportKind = keyof typeof REPORT_KINDS

export const definitionOf = (kind: ReportKind): ReportDefinition => REPORT_KINDS[kind]

/** Returns a copy, because the user can hide, rename and move the columns. */
export const defaultColumns = (kind: ReportKind): ReportColumn[] =>
  REPORT_COLUMN_SETS[kind === 'analysis' ? 'day' : kind].map((column) => ({ ...column }))

/** Period of a report. Without a selected range, the last days up to today. */
export function periodOf(range: [string, string] | null, defaultDays = WEEK): ReportPeriod {
  const [from, to] = range ?? [dateOffset(1 - defaultDays), dateOffset(0)]
  return { from, to }
}
