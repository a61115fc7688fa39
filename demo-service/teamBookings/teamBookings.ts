/*
 * Answers the requests of agencies and park staff about group bookings. Input is read and checked
 * here, while the changes to a group and its order are left to teamBook, except for a rejection,
 * which only sets fields. Single groups are looked up through accessible, so an agency can't reach
 * those of another. Lists, details and the checks before each step use the status from statusOf
 * instead of the stored one, so they follow refunds and entries.
 */
import { plainCertNo } from '../../src/core/lib/typed'
import {
  TEAM_BOOKING_STATUS,
  type TeamBookingDetail,
  type TeamBookingRecord,
  type TeamBookingStatus,
  type TeamMember,
} from '../../src/core/records/teamBookings'
import { agencyOf } from '../agencies/agencyBook'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  untrimmedText,
  day,
  objectOf,
  idIn,
  arrayOf,
  mobile,
  optional,
  withMessage,
  text,
  type Fields,
  type Reader,
} from '../core/input'
import { recordFrom, pageOf } from '../core/lists'
import { once } from '../core/once'
import { partOf } from '../core/ownRecords'
import { qrPicture } from '../core/qrPicture'
import { refuse } from '../core/refusal'
import { isIdNumber, maskId, maskName, maskPhone } from '../core/visitors'
import type { Scope } from '../core/world'
import { ticketCode } from '../orders/ticketSales'
import { ticketTypes } from '../tickets/ticketTypes'
import {
  cancelTeam,
  confirmTeam,
  sizeAndPriceOf,
  statusOf,
  submitTeam,
  teamBookings,
  type TeamBooking,
  type TeamRequest,
} from './teamBook'

const agencyBookings = partOf(teamBookings, (call) => ({ agencyId: agencyOf(call).id }))
/** Agencies have access to their own groups, staff to all of them. */
const accessible = (call: Call) =>
  call.user.roleCode === 'AGENCY' ? agencyBookings(call) : teamBookings(call)

/**
 * The row of both lists and the base of the detail view, which keeps size, price and status the
 * same in all three.
 */
function teamView(team: TeamBooking, { scope }: { scope: Scope }): TeamBookingRecord {
  const status = statusOf(scope, team)
  return {
    id: team.id,
    agencyName: team.agencyName,
    bookingDate: team.bookingDate,
    ticketTypeName: team.ticketTypeName,
    leaderName: team.leaderName,
    ...sizeAndPriceOf(scope, team),
    status,
    statusDesc: TEAM_BOOKING_STATUS[status],
  }
}

function detail(call: Call): TeamBookingDetail {
  const { scope } = call
  const team = recordFrom(accessible, call)
  const list = teamView(team, call)
  // A cancelled group keeps its order number, so the number alone can't decide whether there is a
  // code to show at the gate.
  const isExpected = list.status === 'CONFIRMED' || list.status === 'DONE'
  const teamQrcode = isExpected && team.orderNo ? ticketCode(scope, team.orderNo) : undefined
  return {
    ...list,
    leaderPhone: team.leaderPhone,
    leaderCertNo: maskId(team.leaderCertNo),
    plateNo: team.plateNo,
    driverName: team.driverName,
    driverPhone: team.driverPhone,
    orderNo: team.orderNo,
    confirmRemark: team.confirmRemark,
    rejectReason: team.rejectReason,
    smsContent: team.smsContent,
    passengers: team.passengers.map(({ name, certNo, phone }, index) => ({
      seq: index + 1,
      name: maskName(name),
      certNo: maskId(certNo),
      phone: maskPhone(phone),
    })),
    teamQrcode,
    teamQrcodeImageBase64: teamQrcode && qrPicture(teamQrcode).toString('base64'),
  }
}

/** Removes blanks from pasted numbers, which otherwise wouldn't match the ID card at the gate. */
const certNo: Reader<string> = (value, name, call) => {
  // The limit of 40 applies to the text as typed, which leaves room for the blanks that
  // plainCertNo removes. The ID check has to follow that step, or pasted numbers with blanks would
  // fail.
  const number = plainCertNo(text(40)(value, name, call))
  return isIdNumber(number) ? number : refuse(`身份证号 ${number} 不正确，请核对`)
}
const personName = withMessage('请填写姓名', text(40))

const member: Fields<TeamMember> = { name: personName, certNo, phone: optional(text(20)) }

/**
 * Agency, price and status aren't read from the request, because submitTeam sets them. With the
 * leader, 199 passengers make a group of 200.
 */
const request: Fields<TeamRequest> = {
  bookingDate: withMessage('请选择入园日期', day),
  ticketTypeId: idIn(ticketTypes),
  leaderName: personName,
  leaderPhone: withMessage('领队电话应为 11 位手机号', mobile),
  leaderCertNo: certNo,
  plateNo: optional(text(20)),
  driverName: optional(text(40)),
  driverPhone: optional(text(20)),
  passengers: arrayOf(objectOf(member), 199),
}

/** The requested group. Refuses it when the step isn't possible in its status. */
function teamWithStatus(call: Call, ...states: TeamBookingStatus[]): TeamBooking {
  const team = recordFrom(accessible, call)
  const status = statusOf(call.scope, team)
  // Compares the derived status. A group that has entered is stored as CONFIRMED but counts as
  // DONE here, so it can't be cancelled.
  if (!states.includes(status)) refuse(`该预约${TEAM_BOOKING_STATUS[status]}，不能再执行此操作`)
  return team
}

function confirm(call: Call): void {
  // A missing remark becomes an empty string, for which smsFor leaves out the line with the reply.
  const { remark } = call.read({ remark: optional(untrimmedText(0, 300), '') })
  confirmTeam(call.scope, teamWithStatus(call, 'PENDING'), remark, call.user)
}

function reject(call: Call): void {
  const { reason } = call.read({ reason: withMessage('请填写驳回原因', untrimmedText(1, 300)) })
  // A PENDING group has no order yet, so there is nothing to refund and two fields are enough.
  Object.assign(teamWithStatus(call, 'PENDING'), { status: 'REJECTED', rejectReason: reason })
}

/** After the day of the visit, an agency has to ask the park to cancel a group that didn't come. */
function cancel(call: Call): void {
  const team = teamWithStatus(call, 'PENDING', 'CONFIRMED')
  // The day of the visit isn't late: a group confirmed for the 10th can be cancelled by its agency
  // on the 10th, but not on the 11th. Groups that still wait are exempt, and staff aren't bound by
  // the date.
  const isLate = team.status === 'CONFIRMED' && team.bookingDate < call.scope.day()
  if (isLate && call.user.roleCode === 'AGENCY') refuse('入园日期已过，不能自行取消，请联系景区')
  cancelTeam(call.scope, team)
}

const list = {
  dateField: 'bookingDate' as const,
  // Filters by the derived status, as DONE is never stored and a search for it would otherwise
  // find nothing. Without a status in the query, every group passes.
  only: (team: TeamBooking, { query, scope }: Call) =>
    !query.status || statusOf(scope, team) === query.status,
  view: teamView,
}

/**
 * Staff and agencies share the detail and cancel routes. The permission only lets an agency in;
 * which groups it reaches is decided by accessible.
 */
export const teamBookingArea: Area = {
  'GET /api/v1/team/booking/list': allow('menu:team:review', pageOf(teamBookings, list)),
  'GET /api/v1/team/booking/{id}': allow(['menu:team:review', 'AGENCY'], detail),
  ...allow('team:review', {
    'POST /api/v1/team/booking/{id}/confirm': confirm,
    'POST /api/v1/team/booking/{id}/reject': reject,
  }),
  'POST /api/v1/team/booking/{id}/cancel': allow(['team:review', 'AGENCY'], cancel),
  ...allow('AGENCY', {
    'GET /api/v1/team/booking/mine': pageOf(agencyBookings, list),
    'POST /api/v1/team/booking/submit': once((call) => ({
      id: submitTeam(call.scope, agencyOf(call), call.read(request)).id,
    })),
  }),
}
