/*
 * Collects a visitor's shop orders, bookings, appointments, costume rentals and guide orders as
 * rows of one shape. Each source filters by user and builds its own rows, which are then joined
 * and sorted by creation time. Bookings and appointments have other state codes, so these are
 * translated into those of shop orders; one status filter then fits the whole list.
 */
import { PROJECT_BOOKING_STATUS } from '../../../src/core/records/ec/appointments'
import type { MyOrderRow } from '../../../src/core/records/ec/orders'
import type { Scope } from '../../core/world'
import { appointments, recordNoOf, statusOf } from '../appointments/appointmentBook'
import { bookings, stateOf } from '../bookings/bookingBook'
import { rentalRows } from '../costumes/costumeBook'
import { guideOrderRows } from '../tourGuides/guideBook'
import { EC_ORDER_STATUS_CODES, shopOrders } from './shopOrders'
import { shopRow } from './shopOrderViews'

/** The order state for each state of a booking. One that was never used counts as done. */
const ORDER_STATUS = {
  0: EC_ORDER_STATUS_CODES.toUse,
  1: EC_ORDER_STATUS_CODES.verified,
  2: EC_ORDER_STATUS_CODES.cancelled,
  3: EC_ORDER_STATUS_CODES.done,
} as const

const placeRows = (scope: Scope, userId: number): MyOrderRow[] =>
  bookings(scope)
    .where((one) => one.userId === userId)
    .map((one) => {
      // The state is worked out for the moment of reading, and code and text come from the same
      // result.
      const { status, statusText } = stateOf(scope, one)
      // The blank is trimmed before the number of people is added: without a time, two people on
      // 2027-03-09 give '2027-03-09，2 人'.
      return {
        bizType: one.bizType,
        bizTypeName: one.bizType === 'SHOW' ? '演出' : '交通',
        orderNo: one.bookingNo,
        status: ORDER_STATUS[status],
        statusText,
        title: one.bizName,
        subtitle: `${one.sessionDate} ${one.sessionTime}`.trim() + `，${one.qty} 人`,
        coverImage: one.coverImage,
        createTime: one.createTime,
        amountYuan: one.amountYuan,
        detailUrl: '/ec/h5/my-bookings',
      }
    })

const appointmentRows = (scope: Scope, userId: number): MyOrderRow[] =>
  appointments(scope)
    .where((one) => one.userId === userId)
    .map((one) => {
      // The text keeps the appointment's own wording, while the translated code serves the filter.
      const status = statusOf(scope, one)
      // The price is stored per person, so two people at 30 yuan show 60. A booking already
      // carries its total.
      return {
        bizType: 'APPOINTMENT',
        bizTypeName: '项目预约',
        orderNo: recordNoOf(one),
        status: ORDER_STATUS[status],
        statusText: PROJECT_BOOKING_STATUS[status],
        title: one.projectName,
        subtitle: `${one.slotDate} ${one.startTime}，${one.qty} 人`,
        createTime: one.createTime,
        amountYuan: one.priceYuan * one.qty,
        detailUrl: '/ec/h5/appointment?tab=mine',
      }
    })

const shopRows = (scope: Scope, userId: number): MyOrderRow[] =>
  shopOrders(scope)
    .where((order) => order.userId === userId)
    .map((order) => shopRow(scope, order))

/** Everything that a visitor has ordered or booked, the latest first. */
export const ordersOf = (scope: Scope, userId: number): MyOrderRow[] =>
  [shopRows, placeRows, appointmentRows, rentalRows, guideOrderRows]
    .flatMap((rowsOf) => rowsOf(scope, userId))
    .sort((a, b) => b.createTime.localeCompare(a.createTime))
