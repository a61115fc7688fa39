import type { Cents } from '@/core/lib/money'
import type { Id } from './common'

/** When an agency pays. */
export const AGENCY_SETTLE_TYPES = { MONTHLY: '月结', CYCLE: '周期结算', REALTIME: '实时结算' } as const

/** Whether a price is for one ticket type or for all of them. */
export const AGENCY_TICKET_SCOPES = { SPEC: '指定票型', ALL: '全类型' } as const

export type AgencySettleType = keyof typeof AGENCY_SETTLE_TYPES
export type AgencyTicketScope = keyof typeof AGENCY_TICKET_SCOPES

/** A ticket type that an agency may book, with its price. */
export interface AgencyTicketGrant {
  /** Missing for a new line. */
  id?: Id
  scope: AgencyTicketScope
  /** 0 if `scope` is "ALL". */
  ticketTypeId: Id
  ticketTypeName?: string
  /** For each person. */
  settlePriceCent: Cents
}

export interface AgencyWrite {
  name: string
  /** Unique in the park. Also the user name of the agency's account. */
  shortCode: string
  address?: string
  legalPerson?: string
  contact?: string
  /** If left out, the stored number stays. */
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
  /** Negative if the limit was lowered below the used credit. */
  remainingCent: Cents
  /** 1 enabled, 0 disabled. */
  status: number
  licenseUrl?: string
  /** Only in the detail, not in the list. */
  tickets?: AgencyTicketGrant[]
}

/** Filters for the lists of agencies and OTA channels. These lists have no pages. */
export interface PartnerQuery {
  keyword?: string
  status?: number
}
