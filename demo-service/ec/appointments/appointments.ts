/*
 * Maps the appointment routes to their handlers, grouped by who may call them: guests, signed-in
 * users and holders of the management right. Simple routes are assembled from the shared list
 * helpers with a view or a set of field rules; the others have a handler here that finds the
 * record, refuses what its state forbids and then changes it. Handlers judge a booking by `isOpen`
 * or `statusOf` instead of its stored status, since a missed one is still stored as booked.
 * Creating a booking is left to `bookAppointment`.
 */
import type {
  BlacklistEntry,
  BlacklistWrite,
  BookableProjectWrite,
  ProjectBookingRow,
  ProjectTimeslot,
} from '../../../src/core/records/ec/appointments'
import { allow, guests, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  clock,
  day,
  idIn,
  matching,
  optional,
  withMessage,
  text,
  integer,
  yesNo,
  yuan,
  type Fields,
} from '../../core/input'
import { addTo, asAdded, changeIn, listOf, recordFrom, pageOf, removeFrom } from '../../core/lists'
import { ownRecords } from '../../core/ownRecords'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import {
  appointments,
  blacklist,
  bookingView,
  hasBegun,
  isOpen,
  projects,
  recordNoOf,
  slotViews,
  STATUS,
  statusOf,
  timeslots,
  type Appointment,
  type BlacklistRecord,
} from './appointmentBook'
import { NEW_PROJECT } from './appointmentSeeds'
import { bookAppointment } from './booking'
import { projectView } from './projectView'
import { cutIntoSlots } from './timeslotPlan'

/**
 * Used for adding and for changing a project. An omitted capacity, daily limit or price becomes
 * null; for the first two this means no limit.
 */
const project: Fields<BookableProjectWrite> = {
  name: withMessage('请输入项目名称', text(60)),
  location: optional(text(100)),
  capacity: optional(integer(), null),
  dailyLimit: optional(integer(), null),
  priceYuan: optional(yuan, null),
  description: optional(text(500)),
  hot: yesNo,
}

/**
 * Verified, cancelled and missed bookings don't count, so old ones never keep a project or slot
 * from being deleted.
 */
const hasOpenBooking = (scope: Scope, test: (one: Appointment) => boolean) =>
  appointments(scope).where((one) => test(one) && isOpen(scope, one)).length > 0

function removeProject(call: Call): void {
  const { id } = recordFrom(projects, call)
  if (hasOpenBooking(call.scope, ({ projectId }) => projectId === id)) {
    refuse('该项目还有待核销的预约，请先核销或取消')
  }
  // The slots go with their project, as nothing else would remove them. Bookings stay and remain
  // readable through their own copy of name and times.
  for (const slot of timeslots(call).where(({ projectId }) => projectId === id))
    timeslots(call).remove(slot.id)
  projects(call).remove(id)
}

/**
 * Query values are strings, so the id is converted for the comparison. Without a project id
 * nothing matches and the list is empty; without a date all days are returned.
 */
function timeslotList({ scope, query }: Call): ProjectTimeslot[] {
  const slots = timeslots(scope).where(
    ({ projectId, date }) => String(projectId) === query.projectId && (!query.date || date === query.date),
  )
  // Date and time have leading zeros, so the order of the strings is the order in time.
  const startOf = ({ date, startTime }: (typeof slots)[number]) => `${date} ${startTime}`
  return slotViews(
    scope,
    slots.sort((a, b) => startOf(a).localeCompare(startOf(b))),
  )
}

function generateTimeslots(call: Call): void {
  // `span` keeps the start, end and interval, which is what `cutIntoSlots` needs.
  const { projectId, date, quota, ...span } = call.read({
    projectId: idIn(projects),
    date: withMessage('请选择日期', day),
    startTime: withMessage('请选择开始时间', clock),
    endTime: withMessage('请选择结束时间', clock),
    interval: integer(5, 24 * 60),
    quota: integer(1),
  })
  const { capacity } = projects(call).get(projectId)
  if (capacity !== null && quota > capacity) refuse(`该项目每场最多容纳 ${capacity} 人，每段可约数不能超过它`)
  // Only slots of the same project and day can collide; other projects may run at the same time.
  const sameDay = timeslots(call).where((slot) => slot.projectId === projectId && slot.date === date)
  // Each slot gets the full quota, not a share of it: 09:00 to 10:30 at 30 minutes with a quota of
  // 5 gives three slots of 5 places.
  for (const slot of cutIntoSlots(span, sameDay)) timeslots(call).add({ projectId, date, quota, ...slot })
}

function removeTimeslot(call: Call): void {
  const { id } = recordFrom(timeslots, call)
  if (hasOpenBooking(call.scope, ({ timeslotId }) => timeslotId === id)) {
    refuse('该时段还有待核销的预约，请先核销或取消')
  }
  timeslots(call).remove(id)
}

/** A booking with the field names of the office. */
const officeView = (one: Appointment, { scope }: Call): ProjectBookingRow => ({
  recordId: one.recordId,
  recordNo: recordNoOf(one),
  projectName: one.projectName,
  visitorName: one.contactName,
  phone: one.phone,
  date: one.slotDate,
  timeslot: `${one.startTime} - ${one.endTime}`,
  personCount: one.qty,
  status: statusOf(scope, one),
  createTime: one.createTime,
})

/**
 * The office searches by booking number, name, phone number or verification code. The code must match as a whole:
 * otherwise the digits of a phone number would also find the codes of other visitors.
 */
function matchesSearch(one: Appointment, { scope, query }: Call): boolean {
  const { phone = '', status, date } = query
  // The search text arrives in the parameter `phone`. When it is empty it is contained in every
  // text, so only status and date filter.
  const searchText = phone.trim().toLowerCase()
  // The number and name are compared in lower case, like the search text. The status filter works
  // on the derived status, so 3 finds missed bookings although none is stored as such.
  const texts = [recordNoOf(one).toLowerCase(), one.contactName.toLowerCase(), one.phone]
  return (
    (one.verifyCode === searchText || texts.some((text) => text.includes(searchText))) &&
    (!status || String(statusOf(scope, one)) === status) &&
    (!date || one.slotDate === date)
  )
}

/** The office can access all bookings, visitors only their own. */
const accessibleAppointments = (call: Call) =>
  (call.hasRight('ec:appointment:manage') ? appointments : ownRecords(appointments))(call)

/**
 * Serves visitors and office alike. For a visitor, someone else's booking is not found at all, so
 * no separate check of the owner is needed.
 */
function cancelBooking(call: Call): void {
  const booking = recordFrom(accessibleAppointments, call)
  if (!isOpen(call.scope, booking)) refuse('该预约已结束，不能取消')
  // Otherwise visitors could cancel a booking that they have already missed.
  const hasStarted = hasBegun(call.scope, { date: booking.slotDate, startTime: booking.startTime })
  // Applies to visitors only: the office can still cancel until the end of the slot's day, after
  // which `isOpen` is false.
  if (hasStarted && !call.hasRight('ec:appointment:manage')) refuse('场次已开始，请联系现场工作人员取消')
  booking.status = STATUS.cancelled
}

/**
 * There is no check of the time, so a booking can be verified before its start too, up to the end
 * of its day. A second attempt is refused because the booking is no longer open.
 */
function verifyBooking(call: Call): void {
  const booking = recordFrom(appointments, call)
  if (!isOpen(call.scope, booking)) refuse('该预约已核销、取消或过期，不能核销')
  booking.status = STATUS.verified
}

/**
 * `expireTime` must have exactly this form, because `bookAppointment` compares it with the current
 * time as a string. Without it the entry never expires, and without `projectId` it holds for all
 * projects.
 */
const entry: Fields<Omit<BlacklistWrite, 'projectId'> & { projectId?: number }> = {
  name: withMessage('请输入姓名', text(40)),
  phone: withMessage('手机号格式不正确', matching(/^1\d{10}$/)),
  idNo: optional(text(30)),
  reason: optional(text(200)),
  expireTime: optional(withMessage('失效时间不正确', matching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/))),
  projectId: optional(withMessage('关联项目不存在，请核对项目 ID', idIn(projects))),
}

/**
 * The name is looked up on each request, so it follows a renamed project and is undefined when the
 * entry names none.
 */
const entryView = (one: BlacklistRecord, { scope }: Call): BlacklistEntry => ({
  ...one,
  projectName: projects(scope).find(one.projectId)?.name,
})

/**
 * Cancelling is open to all signed-in users, as `cancelBooking` itself tells the office from
 * visitors. The other changes to existing records need the management right.
 */
export const appointmentArea: Area = {
  ...guests({
    'GET /api/v1/ec/appointment/project/list': listOf(projects, { order: asAdded, view: projectView }),
    'GET /api/v1/ec/appointment/timeslot/list': timeslotList,
  }),
  ...signedIn({
    'GET /api/v1/ec/appointment/record/list': pageOf(ownRecords(appointments), {
      view: (one, { scope }) => bookingView(scope, one),
    }),
    'POST /api/v1/ec/appointment/record/create': (call) => bookingView(call.scope, bookAppointment(call)),
    'POST /api/v1/ec/appointment/record/cancel': cancelBooking,
  }),
  ...allow('ec:appointment:manage', {
    'POST /api/v1/ec/appointment/project': addTo(projects, project, NEW_PROJECT),
    'PUT /api/v1/ec/appointment/project/{id}': changeIn(projects, project),
    'DELETE /api/v1/ec/appointment/project/{id}': removeProject,
    'PUT /api/v1/ec/appointment/project/{id}/refresh-hot': (call) => {
      // Switches the flag to its opposite, so sending the request twice restores the old value.
      const one = recordFrom(projects, call)
      one.hot = !one.hot
    },
    'POST /api/v1/ec/appointment/timeslot': generateTimeslots,
    'DELETE /api/v1/ec/appointment/timeslot/{id}': removeTimeslot,

    'GET /api/v1/ec/appointment/record/admin/list': pageOf(appointments, {
      only: matchesSearch,
      view: officeView,
    }),
    'PUT /api/v1/ec/appointment/record/{id}/verify': verifyBooking,

    'GET /api/v1/ec/appointment/blacklist': pageOf(blacklist, {
      search: ['name', 'phone', 'idNo'],
      view: entryView,
    }),
    'POST /api/v1/ec/appointment/blacklist': addTo(blacklist, entry),
    'DELETE /api/v1/ec/appointment/blacklist/{id}': removeFrom(blacklist),
  }),
}
