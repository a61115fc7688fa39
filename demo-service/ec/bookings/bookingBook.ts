/*
 * Books places on shows and transport lines and derives the state of a booking. `book` gets an
 * Offer from showBook or transitBook, subtracts what takenPlaces counts, and stores a record with
 * the offer's name, venue and times copied into it. No counter of free places is kept, so a change
 * of status is enough to free them. Expiry isn't stored either: stateOf compares the end of the
 * session with the scope's clock whenever it is asked.
 */
import { randomInt } from 'node:crypto'
import {
  BOOKING_STATUS,
  type BookingStatus,
  type ServiceBooking,
  type ServiceBookingRequest,
} from '../../../src/core/records/ec/bookings'
import type { Caller } from '../../core/call'
import { ownRecords } from '../../core/ownRecords'
import { refuse } from '../../core/refusal'
import { records, type Scope } from '../../core/world'
import { sessionOffer } from './showBook'
import { lineOffer } from './transitBook'

/** A session of a show, or a transport line for today. */
export interface Offer extends Required<Pick<ServiceBooking, 'bizName' | 'sessionDate' | 'venue'>> {
  sessionTime: string
  coverImage?: string
  priceYuan: number
  /**
   * The whole capacity, before bookings are subtracted.
   */
  places: number
}

export interface Booking
  extends
    Omit<ServiceBooking, 'status' | 'statusText' | keyof Offer>,
    Omit<Offer, 'priceYuan' | 'places'>,
    ServiceBookingRequest {
  userId: number
  /** No-shows are not stored; `stateOf` derives them. */
  status: BookingStatus
  /** When its code was scanned. */
  useTime?: number
  createTime: string
}

const OPEN = 0
const USED = 1
const CANCELLED = 2
const MISSED = 3

/**
 * On 2027-03-09 the random number 42 gives YY20270309000042; the padding keeps the length
 * constant.
 */
const bookingNo = (day: string) => `YY${day.replaceAll('-', '')}${String(randomInt(1e6)).padStart(6, '0')}`

/** Earlier bookings of the demo visitor. */
function pastBookings(scope: Scope): Array<Partial<Booking>> {
  const pastBooking = (daysAgo: number): Partial<Booking> => ({
    userId: 9,
    phone: '13900010009',
    contactName: '叶初晴',
    bookingNo: bookingNo(scope.day(-daysAgo)),
    sessionDate: scope.day(-daysAgo),
    createTime: scope.time(-daysAgo * 86_400_000),
    qty: 2,
  })
  // Session ids start at 1, so the '0' of the old show matches no session on sale.
  return [
    {
      ...pastBooking(12),
      bizType: 'SHOW',
      bizId: '0',
      bizName: '渔鼓非遗小剧场',
      venue: '老码头戏台',
      sessionTime: '15:00-15:50',
      status: CANCELLED,
      verifyCode: '418305',
      amountYuan: 76,
    },
    {
      ...pastBooking(9),
      bizType: 'TRANSIT',
      bizId: '1',
      bizName: '岩汐索道',
      venue: '东门下站',
      sessionTime: '',
      status: USED,
      verifyCode: '905172',
      amountYuan: 90,
    },
  ]
}

export const bookings = records<Booking>('bookingNo', pastBookings, '预约不存在')
/**
 * For requests of visitors: somebody else's booking is treated as one that doesn't exist.
 */
export const myBookings = ownRecords(bookings)

type Occasion = Pick<Booking, 'bizType' | 'bizId' | 'sessionDate'>

/** Places that are booked or used. */
export function takenPlaces(scope: Scope, { bizType, bizId, sessionDate }: Occasion): number {
  // An expired booking still has the status OPEN here and keeps counting. For a line, the date
  // separates the places of one day from those of the next.
  return bookings(scope)
    .where(
      (one) =>
        one.status !== CANCELLED &&
        one.bizType === bizType &&
        one.bizId === bizId &&
        one.sessionDate === sessionDate,
    )
    .reduce((sum, { qty }) => sum + qty, 0)
}

export function book(scope: Scope, { userId }: Caller, request: ServiceBookingRequest): Booking {
  const offerOf = request.bizType === 'SHOW' ? sessionOffer : lineOffer
  const { priceYuan, places, ...offer } = offerOf(scope, request.bizId)
  // The date comes from the offer, as the request has none. Nothing is awaited between this count
  // and `add`, so no other request gets in between: with 3 seats and two bookings for 2, the
  // second finds 1 left.
  const left = places - takenPlaces(scope, { ...request, ...offer })
  if (left <= 0) refuse('已约满，请选择其他场次或线路')
  if (request.qty > left) refuse(`余位不足，仅剩 ${left} 位`)
  // The code has six digits without a leading zero, as the upper bound of randomInt is exclusive.
  // Rounding to cents removes remainders such as that of 0.1 * 3, which is 0.30000000000000004.
  return bookings(scope).add({
    ...request,
    ...offer,
    userId,
    bookingNo: bookingNo(scope.day()),
    verifyCode: String(randomInt(100_000, 1_000_000)),
    status: OPEN,
    amountYuan: Math.round(priceYuan * request.qty * 100) / 100,
    createTime: scope.time(),
  })
}

/** A transport booking, and a show without an end time, lasts until the end of the day. */
const isOver = (scope: Scope, { sessionDate, sessionTime }: Booking) =>
  `${sessionDate} ${sessionTime.split('-')[1] ?? '24:00'}` <= scope.time()

/**
 * Compares as text. "19:30-20:40" counts as begun at 19:30:00 because "-" sorts before ":". A
 * transport booking has no time and so never begins.
 */
const hasBegun = (scope: Scope, { sessionDate, sessionTime }: Booking) =>
  !!sessionTime && `${sessionDate} ${sessionTime}` <= scope.time()

/**
 * Lists and views need this status, not the stored one, which stays OPEN after the end.
 */
export function stateOf(scope: Scope, booking: Booking): { status: BookingStatus | 3; statusText: string } {
  if (booking.status === OPEN && isOver(scope, booking)) return { status: MISSED, statusText: '已过期' }
  return { status: booking.status, statusText: BOOKING_STATUS[booking.status] }
}

/** Frees the places. The client may call it again after a timeout: that changes nothing. */
export function cancelBooking(scope: Scope, booking: Booking): void {
  if (booking.status === USED) refuse('该预约已核销，不能取消')
  // Checked before the start, because a session that is over has also begun and would get the
  // wrong message. A cancelled booking passes all three checks.
  if (booking.status === OPEN && isOver(scope, booking)) refuse('该预约已过期，不能取消')
  if (booking.status === OPEN && hasBegun(scope, booking)) refuse('该场次已开演，不能取消')
  booking.status = CANCELLED
}
