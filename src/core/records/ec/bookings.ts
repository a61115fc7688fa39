import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** What a review is about. `bizId` is the id of a product, a show session or a transit line. */
export type CommentedKind = 'PRODUCT' | 'SHOW' | 'TRANSIT'

export interface VisitorComment {
  commentId: Id
  userName: string
  /** Number of stars, up to 5. */
  score?: number
  content: string
}

export interface CommentWrite extends Pick<VisitorComment, 'userName' | 'score' | 'content'> {
  bizType: CommentedKind
  bizId: string
}

/** One performance of a show. */
export interface ShowSession {
  sessionId: Id
  showName: string
  intro?: string
  coverImage?: string
  /** "2027-01-31" */
  sessionDate?: string
  /** "19:30", like `endTime`. */
  startTime: string
  endTime?: string
  venue: string
  address?: string
  /** In the map service's own coordinates, like `latitude`. */
  longitude?: number
  latitude?: number
  priceYuan?: Yuan
  leftSeat: number
  needRealname?: boolean
}

export interface TransitStop {
  /** Position on the line, from 1. */
  seq?: number
  name: string
}

export interface TransitDeparture {
  time: string
  note?: string
}

/** A cableway, a sightseeing bus or another short line in the park. */
export interface TransitLine {
  lineId: Id
  lineName: string
  lineTypeDesc: string
  durationText?: string
  coverImage?: string
  boardStation: string
  endStation: string
  intro?: string
  /** A list, or a list as JSON text; like `schedulesJson`. */
  stopsJson?: TransitStop[] | string | null
  schedulesJson?: TransitDeparture[] | string | null
  priceYuan?: Yuan
  /** Position of the boarding point, in the map service's own coordinates. */
  longitude?: number
  latitude?: number
}

export interface ServiceBookingRequest {
  bizType: 'SHOW' | 'TRANSIT'
  /** Id of a show session or a transit line. A line is booked for today. */
  bizId: string
  qty: number
  phone: string
  contactName: string
  remark?: string
}

export const BOOKING_STATUS = { 0: '待使用', 1: '已核销', 2: '已取消' } as const
export type BookingStatus = keyof typeof BOOKING_STATUS

/** How many days ahead a costume or a guide can be booked. This catches a mistyped year. */
export const BOOKED_AHEAD_DAYS = 365

/** A visitor's booking of a show or a transit line. */
export interface ServiceBooking extends Pick<ServiceBookingRequest, 'bizType' | 'qty' | 'phone'> {
  bookingNo: string
  /** Code that the visitor shows at the theatre or the boarding point. */
  verifyCode: string
  bizName: string
  /** A code of `BOOKING_STATUS`, or another one, for example for a missed show. */
  status: number
  statusText: string
  sessionDate?: string
  /** Like "15:00-15:50"; empty for a transit line. */
  sessionTime?: string
  venue?: string
  amountYuan: Yuan
}
