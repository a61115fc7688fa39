/*
 * Builds the record of a project that clients get, joining its stored fields with live figures:
 * the queue, today's free places and the caller's next booking. Nothing is stored; the figures are
 * worked out anew on each call from the timeslots and appointments of the call's scope. Dates and
 * times are compared as strings throughout, so their parts must keep a fixed width.
 */
import { formatMinute } from '../../../src/core/lib/dates'
import type { BookableProject } from '../../../src/core/records/ec/appointments'
import type { Call } from '../../core/call'
import type { Scope } from '../../core/world'
import {
  appointments,
  bookingView,
  isOpen,
  peopleOf,
  roomOn,
  slotViews,
  STATUS,
  timeslots,
  type Appointment,
  type Project,
} from './appointmentBook'

const LONG_QUEUE = 20

/** People who have booked the running slot and haven't been admitted yet. */
function waitingFor(scope: Scope, { id }: Project): number {
  // The window is half-open: a slot 09:00 - 10:00 counts at 09:00 but no longer at 10:00, so of
  // two adjoining slots only the later one is running.
  const [today, time] = formatMinute(scope.now()).split(' ') as [string, string]
  return peopleOf(
    appointments(scope).where(
      (one) =>
        one.projectId === id &&
        one.slotDate === today &&
        one.status === STATUS.booked &&
        one.startTime <= time &&
        time < one.endTime,
    ),
  )
}

/** The user's next appointment for a project. One that was missed today is skipped. */
function nextOf({ scope, caller }: Call, { id }: Project): Appointment | undefined {
  if (!caller) return undefined
  const now = formatMinute(scope.now())
  const startOf = ({ slotDate, startTime }: Appointment) => `${slotDate} ${startTime}`
  // The end decides, not the start: at 09:30 a slot 09:00 - 10:00 is still the next one, at 10:00
  // it drops out.
  return appointments(scope)
    .where((one) => one.userId === caller.userId && one.projectId === id && isOpen(scope, one))
    .filter(({ slotDate, endTime }) => `${slotDate} ${endTime}` > now)
    .sort((a, b) => startOf(a).localeCompare(startOf(b)))[0]
}

/** A project with the field names of the office and of the visitor app. */
export function projectView(one: Project, call: Call): BookableProject {
  const { scope } = call
  // Taken out so that the spread below doesn't send them. Every other field of the project goes
  // out, so a new internal one must be removed here too.
  const { remindBefore: _before, announcedQueue, ...shown } = one
  const slotsToday = timeslots(scope).where(
    ({ projectId, date }) => projectId === one.id && date === scope.day(),
  )
  const open = slotViews(scope, slotsToday).filter(({ status }) => status === 'OPEN')
  const free = open.reduce((sum, { remain }) => sum + remain, 0)
  // An announced queue of 0 stays 0; people are counted only if nothing was announced.
  const queueCount = announcedQueue ?? waitingFor(scope, one)
  const mine = nextOf(call, one)
  const hotLevel = queueCount >= LONG_QUEUE ? '火爆' : '热门'
  // The tighter limit sets todayRemain: 12 free places in open slots with a roomOn of 5 give 5.
  return {
    ...shown,
    projectId: one.id,
    projectName: one.name,
    intro: one.description ?? '',
    hotLevel: one.hot ? hotLevel : '',
    queueCount,
    queueMode: announcedQueue === undefined ? 'AUTO' : 'MANUAL',
    queueSortEnabled: true,
    todayRemain: Math.min(free, roomOn(scope, one, scope.day())),
    bookedByMe: !!mine,
    mySlotDate: mine?.slotDate,
    myStartTime: mine?.startTime,
    remind: mine && bookingView(scope, mine).remind,
  }
}
