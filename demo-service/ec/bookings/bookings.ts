/*
 * Connects the routes for shows, transport lines, bookings and reviews with the books that store
 * them. A new booking is read by the rules in `booking`, made by `book`, and returned through
 * bookingView. The views remove owner ids and capacities and add derived values such as the seats
 * left. Visitors reach bookings through myBookings, for the list as well as for cancelling.
 */
import type {
  ServiceBooking,
  ServiceBookingRequest,
  ShowSession,
} from '../../../src/core/records/ec/bookings'
import { guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { idText, mobile, oneOf, optional, withMessage, text, integer, type Fields } from '../../core/input'
import { addTo, asAdded, listOf, recordFrom } from '../../core/lists'
import type { Scope } from '../../core/world'
import { maskName } from '../../core/visitors'
import { isShown, reviews } from '../reviewBook'
import { book, cancelBooking, myBookings, stateOf, takenPlaces, type Booking } from './bookingBook'
import { isComing, performances, type Session } from './showBook'
import { lines } from './transitBook'

const comment = {
  bizType: oneOf(['PRODUCT', 'SHOW', 'TRANSIT'] as const),
  bizId: idText,
  content: withMessage('评价内容为 1 到 200 字', text(200)),
  score: optional(integer(1, 5)),
}

/**
 * A missing `contactName` or `remark` becomes an empty text, so a new booking has both.
 */
const booking: Fields<ServiceBookingRequest> = {
  bizType: oneOf(['SHOW', 'TRANSIT'] as const),
  bizId: idText,
  qty: withMessage('每次可预约 1 到 10 位', integer(1, 10)),
  phone: withMessage('请填写正确的 11 位手机号', mobile),
  contactName: optional(text(20), ''),
  remark: optional(text(50), ''),
}

/**
 * takenPlaces compares strictly and bookings hold `bizId` as text, hence the conversion. With 80
 * seats and two bookings for 2, 76 are left.
 */
const sessionView = ({ seats, ...session }: Session, scope: Scope): ShowSession => ({
  ...session,
  leftSeat: seats - takenPlaces(scope, { ...session, bizType: 'SHOW', bizId: String(session.sessionId) }),
})

const bookingView = (booking: Booking, { scope }: Call): ServiceBooking => {
  // The derived state has to be spread last to replace the stored status: an unused booking of
  // yesterday leaves with 3, not 0.
  const { userId: _owner, ...shown } = booking
  return { ...shown, ...stateOf(scope, booking) }
}

/**
 * Filters by the derived status, so '0' leaves out expired bookings and '3' finds them. Without a
 * filter all pass; '0' does filter, as it is a non-empty text.
 */
const matchesStatus = (booking: Booking, { scope, query }: Call) =>
  !query.status || String(stateOf(scope, booking).status) === query.status

export const bookingArea: Area = {
  'GET /api/v1/ec/show/list': guests(
    listOf(performances, {
      // A session leaves the list at its start, while its bookings remain in the visitor's own
      // list.
      only: (session, { scope }) => isComing(session, scope),
      order: asAdded,
      view: (session, { scope }) => sessionView(session, scope),
    }),
  ),
  'GET /api/v1/ec/transit/list': guests(
    listOf(lines, { order: asAdded, view: ({ placesADay: _places, ...line }) => line }),
  ),
  ...signedIn({
    'POST /api/v1/ec/booking/create': (call) =>
      bookingView(book(call.scope, call.user, call.read(booking)), call),
    'GET /api/v1/ec/booking/mine': listOf(myBookings, { only: matchesStatus, view: bookingView }),
    'POST /api/v1/ec/booking/cancel': (call) => cancelBooking(call.scope, recordFrom(myBookings, call)),
  }),

  'GET /api/v1/ec/comment/list': guests(
    listOf(reviews, {
      filterBy: ['bizType', 'bizId'],
      only: isShown,
      view: ({ userId: _author, ...shown }) => shown,
    }),
  ),
  'POST /api/v1/ec/comment/add': signedIn(
    addTo(reviews, comment, ({ user, scope }) => ({
      status: 1,
      userName: maskName(user.realName || user.username),
      userId: user.userId,
      createTime: scope.time(),
    })),
  ),
}
