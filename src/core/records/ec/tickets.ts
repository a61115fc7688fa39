import type { Yuan } from '@/core/lib/money'
import type { Figure } from '../../lib/money'
import type { Id } from '../common'

/** In which order the service lists what is on sale. */
export const TICKET_SORTS = {
  comprehensive: '综合排序',
  priceAsc: '价格 ↑',
  priceDesc: '价格 ↓',
  sales: '销量',
} as const
export type TicketSort = keyof typeof TICKET_SORTS

export interface TicketSaleDay {
  date: string
  sellable: boolean
  left: number
}

export interface TicketSaleItem {
  productId: Id
  name: string
  scenicName?: string
  coverImage?: string
  validityTypeDesc?: string
  tags?: string[]
  /** Null when the ticket isn't on sale that day. */
  stockLeft: number | null
  unavailableReason?: string
  salesCount?: number
  priceYuan: Yuan
  sellable: boolean
}

export interface TicketCardOffer {
  ticketTypeId: Id
  name: string
  validityTypeDesc?: string
  maxMembers?: number
  priceYuan: Yuan
}

export interface TicketSaleList {
  date: string
  calendar: TicketSaleDay[]
  tickets: TicketSaleItem[]
  cards: TicketCardOffer[]
}

export interface TicketBookContext {
  productId: Id
  ticketTypeId: Id
  productName?: string
  scenicName?: string
  coverImage?: string
  validityTypeDesc?: string
  priceYuan: Yuan
  stockLeft?: number
  sellable?: boolean
  needRealname?: number
  merchantId?: Id | null
}

export interface TicketDayQuota {
  date: string
  total: number
  sold: number
  reserved: number
  left: number
}

/** A device of the ticketing side, as commerce sees it. */
export interface BridgeDevice {
  id: Id
  name: string
  code?: string
  /** Stands for `code` where that is missing. */
  deviceNo?: string
  online?: boolean
}

export interface BridgeArea {
  id: Id
  name?: string
  /** Stands for `name` where that is missing. */
  scenicName?: string
}

export interface BridgeSpot {
  id: Id
  name?: string
  /** Stands for `name` where that is missing. */
  spotName?: string
}

/** What commerce may do on the ticketing side. */
export interface BridgePermission {
  id: Id
  name?: string
  code?: string
  /** Stands for `code` where that is missing. */
  permission?: string
  /** Only false means that it isn't granted. */
  granted?: boolean
}

/** Yuan taken with tickets and in the shop. */
export interface RevenueRow {
  dim: string
  ticket?: Figure
  ec?: Figure
}

interface RevenueSums {
  ticketAmountYuan?: Figure
  /** Tickets. */
  ticketQty?: number
  ecAmountYuan?: Figure
  /** Orders. */
  ecQty?: number
}

export interface RevenueDay extends RevenueSums {
  date: string
}

export interface RevenueSummary extends RevenueSums {
  totalAmountYuan?: Figure
  /** Percent of the ticket buyers who bought in the shop, too. */
  crossSellRate?: number | null
}

/** One reply for two screens: the dashboard's days, and the sums of a period beside the one before. */
export interface RevenueCompare {
  summary?: RevenueSummary
  days?: RevenueDay[]
  ticketAmount?: Figure
  ecAmount?: Figure
  ticketAmountPrev?: Figure
  ecAmountPrev?: Figure
  list?: RevenueRow[]
}

export interface FunnelStage {
  name?: string
  /** Stand for `name`, in this order, where it is missing. */
  stage?: string
  label?: string
  value?: number
  /** Stands for `value` where that is missing. */
  count?: number
}

/** Here, too, each screen has its own name for the list. */
export type FunnelReply =
  FunnelStage[] | { stages?: FunnelStage[] | null; list?: FunnelStage[] | null } | null | undefined
