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
  priceYuan: number
  sellable: boolean
}

export interface TicketCardOffer {
  ticketTypeId: Id
  name: string
  validityTypeDesc?: string
  maxMembers?: number
  priceYuan: number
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
  priceYuan: number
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
