import type { Cents } from '@/core/lib/money'
import type { Id } from './common'

/** How an agency pays what it owes. */
export const AGENCY_SETTLE_TYPES = { MONTHLY: '月结', CYCLE: '周期结算', REALTIME: '实时结算' } as const

/** One ticket type, or a price that holds for every type. */
export const AGENCY_TICKET_SCOPES = { SPEC: '指定票型', ALL: '全类型' } as const

export type AgencySettleType = keyof typeof AGENCY_SETTLE_TYPES
export type AgencyTicketScope = keyof typeof AGENCY_TICKET_SCOPES

/** What an agency pays for each person with a ticket of this type. */
export interface AgencyTicketGrant {
  /** New lines have none. */
  id?: Id
  scope: AgencyTicketScope
  /** 0 where the scope is every type. */
  ticketTypeId: Id
  ticketTypeName?: string
  settlePriceCent: Cents
}

export interface AgencyWrite {
  name: string
  /** Also the user name of the agency's account. */
  shortCode: string
  address?: string
  legalPerson?: string
  contact?: string
  /** Left out, the one on record stays. */
  phone?: string
  settleType: AgencySettleType
  creditLimitCent: Cents
  remark?: string
  tickets: AgencyTicketGrant[]
}

export interface TravelAgency extends Omit<AgencyWrite, 'settleType' | 'tickets'> {
  id: Id
  settleType?: AgencySettleType
  usedCreditCent: Cents
  /** Below zero when the limit was lowered afterwards. */
  remainingCent: Cents
  /** 1 in use, 0 disabled. */
  status: number
  licenseUrl?: string
  /** Only in the detail. */
  tickets?: AgencyTicketGrant[]
}

/** For the lists of partners, which aren't paged. */
export interface PartnerQuery {
  keyword?: string
  status?: number
}
