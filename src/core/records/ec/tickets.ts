import type { NumberLike, Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Sort orders of the ticket list. */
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
  /** Null if the ticket isn't on sale that day. */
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

/** A device of the ticketing side, as the commerce services list it. */
export interface BridgeDevice {
  id: Id
  name: string
  code?: string
  /** Replaces a missing `code`. */
  deviceNo?: string
  online?: boolean
}

export interface BridgeArea {
  id: Id
  name?: string
  /** Replaces a missing `name`. */
  scenicName?: string
}

export interface BridgeSpot {
  id: Id
  name?: string
  /** Replaces a missing `name`. */
  spotName?: string
}

/** A permission of the commerce services on the ticketing side. */
export interface BridgePermission {
  id: Id
  name?: string
  code?: string
  /** Replaces a missing `code`. */
  permission?: string
  /** If missing, the permission is granted. */
  granted?: boolean
}

/** Revenue from tickets and from the shop, in yuan. */
export interface RevenueRow {
  dim: string
  ticket?: NumberLike
  ec?: NumberLike
}

interface RevenueSums {
  ticketAmountYuan?: NumberLike
  /** Number of tickets. */
  ticketQty?: number
  ecAmountYuan?: NumberLike
  /** Number of orders. */
  ecQty?: number
}

export interface RevenueDay extends RevenueSums {
  date: string
}

export interface RevenueSummary extends RevenueSums {
  totalAmountYuan?: NumberLike
  /** Percentage of ticket buyers who also bought in the shop. */
  crossSellRate?: number | null
}

/**
 * One screen reads `summary` and `days`, another one the amounts of a period and of the period before
 * (`…Prev`).
 */
export interface RevenueCompare {
  summary?: RevenueSummary
  days?: RevenueDay[]
  ticketAmount?: NumberLike
  ecAmount?: NumberLike
  ticketAmountPrev?: NumberLike
  ecAmountPrev?: NumberLike
  list?: RevenueRow[]
}

export interface FunnelStage {
  name?: string
  /** If `name` is missing, `stage` replaces it, or else `label`. */
  stage?: string
  label?: string
  value?: number
  /** Replaces a missing `value`. */
  count?: number
}

/** Services send the stages as a list, or in `stages` or `list`. */
export type FunnelReply =
  FunnelStage[] | { stages?: FunnelStage[] | null; list?: FunnelStage[] | null } | null | undefined
