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
  asTyped,
  day,
  group,
  idIn,
  many,
  mobile,
  optional,
  saying,
  text,
  type Fields,
  type Reader,
} from '../core/input'
import { named, pageOf } from '../core/kept'
import { once } from '../core/once'
import { partOf } from '../core/own'
import { qrPicture } from '../core/qrPicture'
import { refuse } from '../core/refusal'
import { isIdNumber, maskId, maskName, maskPhone } from '../core/visitors'
import type { Scope } from '../core/world'
import { ticketCode } from '../orders/ticketSales'
import { ticketTypes } from '../tickets/ticketTypes'
import {
  cancelTeam,
  confirmTeam,
  extentOf,
  statusOf,
  submitTeam,
  teamBookings,
  type TeamBooking,
  type TeamRequest,
} from './teamBook'

const ofAgency = partOf(teamBookings, (call) => ({ agencyId: agencyOf(call).id }))
/** An agency reaches its own groups, the office all of them. */
const reachable = (call: Call) => (call.user.roleCode === 'AGENCY' ? ofAgency(call) : teamBookings(call))

function forList(team: TeamBooking, { scope }: { scope: Scope }): TeamBookingRecord {
  const status = statusOf(scope, team)
  return {
    id: team.id,
    agencyName: team.agencyName,
    bookingDate: team.bookingDate,
    ticketTypeName: team.ticketTypeName,
    leaderName: team.leaderName,
    ...extentOf(scope, team),
    status,
    statusDesc: TEAM_BOOKING_STATUS[status],
  }
}

function detail(call: Call): TeamBookingDetail {
  const { scope } = call
  const team = named(reachable, call)
  const list = forList(team, call)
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

/** Copied numbers bring blanks, with which no card would open the gate. */
const certNo: Reader<string> = (value, name, call) => {
  const number = plainCertNo(text(40)(value, name, call))
  return isIdNumber(number) ? number : refuse(`身份证号 ${number} 不正确，请核对`)
}
const personName = saying('请填写姓名', text(40))

const member: Fields<TeamMember> = { name: personName, certNo, phone: optional(text(20)) }

const request: Fields<TeamRequest> = {
  bookingDate: saying('请选择入园日期', day),
  ticketTypeId: idIn(ticketTypes),
  leaderName: personName,
  leaderPhone: saying('领队电话应为 11 位手机号', mobile),
  leaderCertNo: certNo,
  plateNo: optional(text(20)),
  driverName: optional(text(40)),
  driverPhone: optional(text(20)),
  passengers: many(group(member), 199),
}

/** The group that a call is about, if it is in a state that allows the step. */
function teamIn(call: Call, ...states: TeamBookingStatus[]): TeamBooking {
  const team = named(reachable, call)
  const status = statusOf(call.scope, team)
  if (!states.includes(status)) refuse(`该预约${TEAM_BOOKING_STATUS[status]}，不能再执行此操作`)
  return team
}

function confirm(call: Call): void {
  const { remark } = call.read({ remark: optional(asTyped(0, 300), '') })
  confirmTeam(call.scope, teamIn(call, 'PENDING'), remark, call.user)
}

function reject(call: Call): void {
  const { reason } = call.read({ reason: saying('请填写驳回原因', asTyped(1, 300)) })
  Object.assign(teamIn(call, 'PENDING'), { status: 'REJECTED', rejectReason: reason })
}

/** Whoever didn't come asks the office, which knows why. */
function cancel(call: Call): void {
  const team = teamIn(call, 'PENDING', 'CONFIRMED')
  const isLate = team.status === 'CONFIRMED' && team.bookingDate < call.scope.day()
  if (isLate && call.user.roleCode === 'AGENCY') refuse('入园日期已过，不能自行取消，请联系景区')
  cancelTeam(call.scope, team)
}

const list = {
  time: 'bookingDate' as const,
  only: (team: TeamBooking, { query, scope }: Call) =>
    !query.status || statusOf(scope, team) === query.status,
  view: forList,
}

export const teamBookingArea: Area = {
  'GET /api/v1/team/booking/list': allow('menu:team:review', pageOf(teamBookings, list)),
  'GET /api/v1/team/booking/{id}': allow(['menu:team:review', 'AGENCY'], detail),
  ...allow('team:review', {
    'POST /api/v1/team/booking/{id}/confirm': confirm,
    'POST /api/v1/team/booking/{id}/reject': reject,
  }),
  'POST /api/v1/team/booking/{id}/cancel': allow(['team:review', 'AGENCY'], cancel),
  ...allow('AGENCY', {
    'GET /api/v1/team/booking/mine': pageOf(ofAgency, list),
    'POST /api/v1/team/booking/submit': once((call) => ({
      id: submitTeam(call.scope, agencyOf(call), call.read(request)).id,
    })),
  }),
}
