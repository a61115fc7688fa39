import type { Cents } from '@/core/lib/money'
import type { Id, PageQuery } from './common'

export const TEAM_BOOKING_STATUS = {
  PENDING: '待审核',
  CONFIRMED: '已确认',
  REJECTED: '已驳回',
  CANCELLED: '已取消',
  DONE: '已入园',
} as const

export type TeamBookingStatus = keyof typeof TEAM_BOOKING_STATUS

export interface TeamMember {
  name: string
  certNo: string
  phone?: string
}

export interface TeamPassenger extends TeamMember {
  seq: number
}

/** The agency isn't named: the service knows it from the account. */
export interface TeamBookingSubmitRequest {
  bookingDate: string
  ticketTypeId: Id
  ticketTypeName?: string
  leaderName: string
  leaderPhone: string
  leaderCertNo: string
  plateNo?: string
  driverName?: string
  driverPhone?: string
  /** Without the leader. */
  passengers: TeamMember[]
}

export interface TeamBookingRecord {
  id: Id
  agencyName: string
  bookingDate: string
  ticketTypeName: string
  leaderName: string
  /** With the leader. */
  totalCount: number
  settleAmountCent: Cents
  /** One of `TEAM_BOOKING_STATUS`, or a newer one. */
  status: string
  statusDesc: string
}

export interface TeamBookingDetail extends TeamBookingRecord {
  leaderPhone: string
  leaderCertNo: string
  plateNo?: string
  driverName?: string
  driverPhone?: string
  orderNo?: string
  confirmRemark?: string
  rejectReason?: string
  /** Masked. */
  passengers?: TeamPassenger[]
  /** What admits the whole group, as text and as a PNG without prefix. */
  teamQrcode?: string
  teamQrcodeImageBase64?: string
  /** What the leader was told. */
  smsContent?: string
}

export interface TeamBookingQuery extends PageQuery {
  status?: TeamBookingStatus | null
  from?: string
  to?: string
}
