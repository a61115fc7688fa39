export interface QuotaQuery {
  scenicId: number
  /** Left out: all ticket types together. */
  ticketTypeId?: number
  date: string
  /** Left out: all slots together. */
  slot?: string
}

/** The tickets of an area, type, date and slot. What is missing counts as 0. */
export interface QuotaRow {
  total?: number
  sold?: number
  /** Held by orders that are not paid yet. */
  reserved?: number
  /** Below 0: nothing is configured. */
  left?: number
  /** "exact" for one slot, else the sum over the slots. */
  slotMode?: string
  tip?: string
  /** The slots that have a quota that day. */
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

/** A day of the quota calendar, under either of the names that services use. */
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

/** A channel that tickets can be released to. */
export interface ReleaseChannel {
  channelCode: string
  channelName: string
  /** The connection to the channel's platform is finished. */
  docked: boolean
  /** One of the system's own channels, not an outside platform. */
  builtIn: boolean
  settleMode?: string | null
}

export interface ReleasePlanRequest {
  scenicId: number
  ticketTypeId: number
  dateFrom: string
  dateTo: string
  slots: string[]
  /** "HH:mm" at which a day's tickets go on sale. */
  releaseTime: string
  qtyPerDay: number
  /** 1: without channels, the docked ones share the tickets. */
  autoFill: number
  remark: string
  /** Released at once, not kept as a draft. */
  effective: boolean
  channels: Array<{ channelCode: string; channelName: string; qty: number }>
}

export interface ReleaseCreated {
  releaseNo: string
  /** The channels did not add up to the daily quantity, which was corrected to their sum. */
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
  /** Filled in by the service. */
  autoFilled: boolean
  autoFilledDesc: string
}

export interface ChannelSalesQuery {
  scenicId: number
  ticketTypeId?: number
  date: string
}

/** What each channel was given for a date, and has sold. */
export interface ChannelSales {
  channels: Array<{ channelName: string; total: number; sold: number; left: number }>
  channelTotal: number
  channelSold: number
  stockTotal: number
  /** Tickets of the day that belong to no channel. */
  unallocated: number
}

export interface SalesSide {
  orderCount?: number
  qty?: number
  amountYuan?: string | number
}

/** A date's ticket sales as the ticketing side and the commerce platform count them. */
export interface ChannelReconcile {
  matched: boolean
  tip?: string
  ticketSide?: SalesSide
  ecSide?: SalesSide
  diffs?: string[]
}

/** When a day's tickets count as running low, and who hears of it. What is missing has a default. */
export interface StockAlertRule {
  threshold?: number
  enabled?: number
  smsEnabled?: number
  extraPhones?: string
}

export interface StockAlertQuery {
  scenicId?: number
  /** 1: only those that nobody has acknowledged. */
  onlyPending: number
}

/** A day on which a ticket type runs low. */
export interface StockAlert {
  id: number
  ticketTypeName: string
  date: string
  /** 0 or less means sold out. */
  leftQty: number
  threshold: number
  levelDesc: string
  /** Whether the SMS was sent. */
  notified: boolean
  /** The SMS receivers, masked. */
  receivers: string
  ack: boolean
}
