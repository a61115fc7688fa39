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

/** The service takes the agency from the signed-in account. */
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
  /** Including the leader. */
  totalCount: number
  settleAmountCent: Cents
  /** A code of `TEAM_BOOKING_STATUS`, or a newer one. */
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
  /** Names, certificate and phone numbers are masked. */
  passengers?: TeamPassenger[]
  /** Entry code for the whole group; missing until the booking is confirmed. */
  teamQrcode?: string
  /** The code as a PNG in base64, without a "data:" prefix. */
  teamQrcodeImageBase64?: string
  /** The SMS that the leader got. */
  smsContent?: string
}

export interface TeamBookingQuery extends PageQuery {
  status?: TeamBookingStatus | null
  from?: string
  to?: string
}
