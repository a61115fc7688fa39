export interface QuotaQuery {
  scenicId: number
  /** If left out, all ticket types together. */
  ticketTypeId?: number
  date: string
  /** If left out, all slots together. */
  slot?: string
}

/** Ticket quota for an area, type, date and slot. Missing numbers are 0. */
export interface QuotaRow {
  total?: number
  sold?: number
  /** Held by orders that aren't paid yet. */
  reserved?: number
  /** Negative if there is no quota. */
  left?: number
  /** "exact" for one slot; otherwise the sum of all slots. */
  slotMode?: string
  tip?: string
  /** The slots that have a quota on that day. */
  rows?: Array<{ slot: string }>
}

export interface QuotaConfig {
  scenicId: number
  ticketTypeId: number
  date: string
  slot: string
  total: number
}

export interface QuotaCalendarQuery {
  scenicId: number
  ticketTypeId?: number
  from: string
  to: string
}

/** A day of the quota calendar. Services send each value under one of two names. */
export interface QuotaCalendarDay {
  date?: string
  day?: string
  total?: number
  totalCount?: number
  left?: number
  leftCount?: number
  sold?: number
  reserved?: number
}

export const SETTLE_MODES = { PREPAY: '预付', CREDIT: '信用', OFFLINE: '线下结算' } as const

/** A channel to which tickets can be released. */
export interface ReleaseChannel {
  channelCode: string
  channelName: string
  /** True if the channel's platform is connected. */
  docked: boolean
  /** True for the system's own channels, false for external platforms. */
  builtIn: boolean
  settleMode?: string | null
}

export interface ReleasePlanRequest {
  scenicId: number
  ticketTypeId: number
  dateFrom: string
  dateTo: string
  slots: string[]
  /** When a day's tickets go on sale, like "08:00". */
  releaseTime: string
  qtyPerDay: number
  /** 1: if `channels` is empty, the connected channels share the tickets. */
  autoFill: number
  remark: string
  /** True releases the tickets at once; false saves a draft. */
  effective: boolean
  channels: Array<{ channelCode: string; channelName: string; qty: number }>
}

export interface ReleaseCreated {
  releaseNo: string
  /** True if the daily quantity was changed to the sum of the channels. */
  adjusted: boolean
  qtyPerDay: number
}

export type ReleaseStatus = 'DRAFT' | 'EFFECTIVE' | 'PAUSED' | 'VOID'

export interface ReleasePlan {
  id: number
  releaseNo: string
  ticketTypeId?: number
  dateFrom: string
  dateTo: string
  slots: string[]
  qtyPerDay: number
  channelCount: number
  status: ReleaseStatus
  statusDesc: string
}

export interface ReleaseChannelLine {
  channelName: string
  channelCode: string
  qty: number
  /** True if the service added the line. */
  autoFilled: boolean
  autoFilledDesc: string
}

export interface ChannelSalesQuery {
  scenicId: number
  ticketTypeId?: number
  date: string
}

/** Tickets that each channel got for a date, and how many it has sold. */
export interface ChannelSales {
  channels: Array<{ channelName: string; total: number; sold: number; left: number }>
  channelTotal: number
  channelSold: number
  stockTotal: number
  /** Tickets of the day that no channel has got. */
  unallocated: number
}

export interface SalesSide {
  orderCount?: number
  qty?: number
  amountYuan?: string | number
}

/** Ticket sales of a date, as counted by the ticketing and by the commerce services. */
export interface ChannelReconcile {
  matched: boolean
  tip?: string
  ticketSide?: SalesSide
  ecSide?: SalesSide
  diffs?: string[]
}

/** When low stock is reported, and to whom. */
export interface StockAlertRule {
  /** An alert is raised below this number of tickets; 500 by default. */
  threshold?: number
  /** 0 off; any other value, or none, on. The same for `smsEnabled`. */
  enabled?: number
  smsEnabled?: number
  /** Mobile numbers, separated by commas. */
  extraPhones?: string
}

export interface StockAlertQuery {
  scenicId?: number
  /** 1: only alerts that are not acknowledged yet. */
  onlyPending: number
}

/** Low stock of a ticket type on one day. */
export interface StockAlert {
  id: number
  ticketTypeName: string
  date: string
  /** 0 or less means sold out. */
  leftQty: number
  threshold: number
  levelDesc: string
  /** True if the SMS was sent. */
  notified: boolean
  /** Masked phone numbers of the SMS. */
  receivers: string
  ack: boolean
}
