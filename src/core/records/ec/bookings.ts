import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** What visitors review, and what an id of it stands for: a product, a show's session, a transit line. */
export type CommentedKind = 'PRODUCT' | 'SHOW' | 'TRANSIT'

export interface Comment {
  commentId: Id
  userName: string
  /** Up to five stars. */
  score?: number
  content: string
}

export interface CommentWrite extends Pick<Comment, 'userName' | 'score' | 'content'> {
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
  /** "19:30" */
  startTime: string
  endTime?: string
  venue: string
  address?: string
  /** In the map service's own coordinates. */
  longitude?: number
  latitude?: number
  priceYuan?: Yuan
  leftSeat: number
  needRealname?: boolean
}

export interface TransitStop {
  /** Its place on the line, from 1. */
  seq?: number
  name: string
}

export interface TransitDeparture {
  time: string
  note?: string
}

/** A cableway, a sightseeing car or another short line within the park. */
export interface TransitLine {
  lineId: Id
  lineName: string
  lineTypeDesc: string
  durationText?: string
  coverImage?: string
  boardStation: string
  endStation: string
  intro?: string
  /** Both come as a list or as the JSON text of one. */
  stopsJson?: TransitStop[] | string | null
  schedulesJson?: TransitDeparture[] | string | null
  priceYuan?: Yuan
  /** Where one gets on, in the map service's own coordinates. */
  longitude?: number
  latitude?: number
}

export interface ServiceBookingRequest {
  bizType: 'SHOW' | 'TRANSIT'
  /** A session or a line; a line is booked for today. */
  bizId: string
  qty: number
  phone: string
  contactName: string
  remark?: string
}

export const BOOKING_STATUS = { 0: '待使用', 1: '已核销', 2: '已取消' } as const
export type BookingStatus = keyof typeof BOOKING_STATUS

/** How many days ahead a costume or a guide can be booked: a slip in the year is no wish. */
export const BOOKED_AHEAD_DAYS = 365

/** Places on a show or a line, held for a visitor. */
export interface ServiceBooking extends Pick<ServiceBookingRequest, 'bizType' | 'qty' | 'phone'> {
  bookingNo: string
  /** Shown at the theatre or where one gets on. */
  verifyCode: string
  bizName: string
  /** One of `BOOKING_STATUS`, or another one: of a show that nobody came to. */
  status: number
  statusText: string
  sessionDate?: string
  sessionTime?: string
  venue?: string
  amountYuan: Yuan
}
