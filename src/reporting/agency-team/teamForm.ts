import type { Id } from '@/core/records/common'
import type { TeamBookingRecord, TeamBookingSubmitRequest } from '@/core/records/teamBookings'

export interface TeamForm {
  bookingDate: string
  ticketTypeId?: Id
  leaderName: string
  leaderPhone: string
  leaderCertNo: string
  plateNo: string
  driverName: string
  driverPhone: string
  /** Without the leader. */
  members: MemberLine[]
}

export interface MemberLine {
  name: string
  certNo: string
  phone: string
}

export const newMember = (): MemberLine => ({ name: '', certNo: '', phone: '' })

export const newForm = (): TeamForm => ({
  bookingDate: '',
  leaderName: '',
  leaderPhone: '',
  leaderCertNo: '',
  plateNo: '',
  driverName: '',
  driverPhone: '',
  members: [],
})

/** Message for the user about missing fields. */
export function missingFieldMessage(form: TeamForm): string | undefined {
  const { bookingDate, ticketTypeId, leaderName, leaderPhone, leaderCertNo, members } = form
  const isComplete = bookingDate && ticketTypeId && leaderName && leaderPhone && leaderCertNo
  if (!isComplete) return '请填写预约日期、票型与领队三项信息'
  if (members.some(({ name, certNo }) => !name || !certNo)) return '请补全所有成员的姓名与身份证号'
  return undefined
}

/** Converts a complete form into the request. Empty optional fields are left out. */
export const requestOf = (
  { members, ticketTypeId, plateNo, driverName, driverPhone, ...required }: TeamForm,
  ticketTypeName: string,
): TeamBookingSubmitRequest => ({
  ...required,
  ticketTypeId: ticketTypeId!,
  ticketTypeName,
  ...(plateNo && { plateNo }),
  ...(driverName && { driverName }),
  ...(driverPhone && { driverPhone }),
  passengers: members.map(({ name, certNo, phone }) => ({ name, certNo, ...(phone && { phone }) })),
})

/** Returns a filter for the groups that match a request. An agency may submit several alike on one day. */
export const matchesRequest =
  ({ bookingDate, ticketTypeName, leaderName, passengers }: TeamBookingSubmitRequest) =>
  (team: TeamBookingRecord): boolean =>
    team.bookingDate === bookingDate &&
    team.ticketTypeName === ticketTypeName &&
    team.leaderName === leaderName.trim() &&
    team.totalCount === passengers.length + 1
