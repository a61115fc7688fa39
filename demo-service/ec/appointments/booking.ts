/* Booking a slot. Everything is checked again here, whatever the client has shown before. */
import { randomInt } from 'node:crypto'
import { plainCertNo } from '../../../src/core/lib/typed'
import type { AppointmentRequest } from '../../../src/core/records/ec/appointments'
import type { Call } from '../../core/call'
import { idIn, mobile, optional, withMessage, text, integer, type Fields } from '../../core/input'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { checkBooking } from '../../travellers/realnameCheck'
import {
  appointments,
  blacklist,
  hasBegun,
  projects,
  roomOn,
  slotViews,
  activeAppointments,
  STATUS,
  timeslots,
  type Appointment,
  type Project,
  type Timeslot,
} from './appointmentBook'

/**
 * `realname` is left out because `checkedCertNos` reads it, and only for projects that need it.
 * The bound of 99 is a rough one; the project's own `maxQty` is checked afterwards.
 */
const request: Fields<Omit<AppointmentRequest, 'realname'>> = {
  projectId: idIn(projects),
  timeslotId: withMessage('请选择时段', idIn(timeslots)),
  phone: withMessage('请填写正确的手机号', mobile),
  contactName: optional(text(40), ''),
  qty: integer(1, 99),
}

/**
 * Runs all checks before the booking is added, so a refusal leaves nothing behind. There is no
 * `await` between counting the places and adding the booking, so two simultaneous requests can't
 * both get the last place. An asynchronous step in between would break this.
 */
export function bookAppointment(call: Call): Appointment {
  const { scope, user } = call
  const { phone, contactName, qty, ...chosen } = call.read(request)
  const project = projects(scope).get(chosen.projectId)
  const slot = timeslots(scope).get(chosen.timeslotId)
  // Both ids exist at this point, but they were looked up independently. Otherwise a slot could be
  // booked under the limits of another project.
  if (slot.projectId !== project.id) refuse('该时段不属于所选项目，请重新选择')
  if (qty > project.maxQty) refuse(`「${project.name}」每次最多预约 ${project.maxQty} 人`)
  if (hasBegun(scope, slot)) refuse(`${slot.date} ${slot.startTime} 的场次已开始，请选择其他时段`)

  const certNos = project.needRealname ? checkedCertNos(call, qty, slot.date) : []
  refuseBlacklisted(call, project, phone, certNos)
  refuseDoubleBooking(scope, slot, certNos)

  const { remain } = slotViews(scope, [slot])[0]!
  if (qty > remain) refuse(remain ? `该时段仅剩 ${remain} 个名额` : '该时段已约满，请选择其他时段')
  const room = roomOn(scope, project, slot.date)
  // Without a daily limit `room` is Infinity, so this never refuses.
  if (qty > room) refuse(room ? `${slot.date} 仅剩 ${room} 个名额` : `${slot.date} 的名额已约满`)
  // Verified and missed bookings count as well; only a cancellation gives the phone number another
  // try.
  const bookedByPhone = activeAppointments(scope).filter(
    (one) => one.projectId === project.id && one.slotDate === slot.date && one.phone === phone,
  )
  if (bookedByPhone.length >= project.dailyLimitPerPhone) {
    refuse(`同一手机号每天限约 ${project.dailyLimitPerPhone} 次「${project.name}」`)
  }

  // A project without a price is stored with 0. The upper bound of `randomInt` is exclusive, so
  // the code has six digits, from 100000 to 999999.
  return appointments(scope).add({
    userId: user.userId,
    projectId: project.id,
    projectName: project.name,
    priceYuan: project.priceYuan ?? 0,
    timeslotId: slot.id,
    slotDate: slot.date,
    startTime: slot.startTime,
    endTime: slot.endTime,
    qty,
    contactName,
    phone,
    certNos,
    status: STATUS.booked,
    verifyCode: String(randomInt(100_000, 1_000_000)),
    createTime: scope.time(),
  })
}

/** The visitors' ID numbers. They are checked again, even if the client sends them as checked. */
function checkedCertNos(call: Call, qty: number, date: string): string[] {
  // A missing or null `realname` becomes an empty object, so `checkBooking` gets no passengers and
  // refuses, instead of the property access failing here.
  const realname = (call.input.realname ?? {}) as Record<string, unknown>
  const travellers = checkBooking(call, { qty, date, passengers: realname.visitors, limited: true })
  return travellers.map(({ certNo }) => certNo)
}

/** A person needs only one place in a slot, even if several users book for them. */
function refuseDoubleBooking(scope: Scope, slot: Timeslot, certNos: string[]): void {
  const sameSlot = activeAppointments(scope).filter(({ timeslotId }) => timeslotId === slot.id)
  // For projects without real names the list is empty, so nothing is found and the booking goes
  // on.
  const twice = certNos.find((certNo) => sameSlot.some((one) => one.certNos.includes(certNo)))
  if (twice)
    refuse(`证件尾号 ${twice.slice(-4)} 的出行人已预约 ${slot.date} ${slot.startTime} 的场次，无需重复预约`)
}

/** Checks the given phone number, the user's own and the ID numbers, so that changing one of them doesn't help. */
function refuseBlacklisted({ scope, user }: Call, project: Project, phone: string, certNos: string[]): void {
  // An entry must be unexpired, apply to this project and match one of the numbers. Its ID number
  // is brought into plain form first, so one typed with spaces still matches.
  const blacklistEntry = blacklist(scope).where(
    (entry) =>
      (!entry.expireTime || entry.expireTime > scope.time()) &&
      (!entry.projectId || entry.projectId === project.id) &&
      ([phone, user.phone].includes(entry.phone) || certNos.includes(plainCertNo(entry.idNo ?? ''))),
  )[0]
  if (!blacklistEntry) return
  // Shows the time without seconds: '2027-05-08 09:30:00' becomes '2027-05-08 09:30'. Entries
  // without expiry leave this part out.
  const until = blacklistEntry.expireTime ? `，${blacklistEntry.expireTime.slice(0, 16)} 后恢复` : ''
  refuse(`该手机号或证件号已被限制预约${until}，如有疑问请联系景区`)
}
