/*
 * Checks which reminder `nextReminder` picks at 14:00 on one fixed day. A row of the table gives a
 * project, sometimes a booking from the visitor's list, the times at which reminders were already
 * shown, and the expected key, or `undefined` for none. The builders above the table fill in the
 * rest, so that a row names only what matters to its case.
 */
import { expect, test } from 'vitest'
import type { AppointmentRemind, BookableProject, ProjectBooking } from '@/core/records/ec/appointments'
import { nextReminder } from './reminders'

/**
 * Has no offset, so it is read as local time, just as `reminders.ts` reads the plan. The results
 * therefore don't depend on the time zone of the machine.
 */
const at = (time: string) => new Date(`2027-03-09T${time}`).getTime()

const plan = (times: string[], change: Partial<AppointmentRemind> = {}): AppointmentRemind => ({
  remindAtList: times.map((time) => `2027-03-09 ${time}`),
  remindPopup: true,
  remindVibrate: false,
  remindTimes: times.length,
  remindAdvanceMin: 30,
  ...change,
})
const project = (remind?: AppointmentRemind, change: Partial<BookableProject> = {}) =>
  ({ projectId: 12, projectName: '玻璃栈道', bookedByMe: true, remind, ...change }) as BookableProject
const startingAt = (myStartTime: string) => ({ mySlotDate: '2027-03-09', myStartTime })
/**
 * Has no slot date or time, so its start is empty and becomes `NaN`, which the check for sessions
 * that have begun lets pass.
 */
const booking = (status: ProjectBooking['status'], times: string[]) =>
  ({ recordId: 7, status, projectName: '皮划艇', remind: plan(times) }) as ProjectBooking

// Both limits are inclusive: 14:00 is due and 12:00 is exactly two hours old, so both are shown,
// while 14:01 and 11:59 aren't. A key ends with the index in the plan, so 'P12:1' is the second
// time. Having been shown at 13:31 blocks a reminder due at 13:30; having been shown at 09:30
// doesn't, as it wasn't due yet.
test.each<[string, BookableProject, ProjectBooking | undefined, Record<string, number>, string | undefined]>([
  ['one that is due now', project(plan(['14:00'])), undefined, {}, 'P12:0'],
  ['none before its time', project(plan(['14:01'])), undefined, {}, undefined],
  ['one that was due two hours ago', project(plan(['12:00'])), undefined, {}, 'P12:0'],
  ['none that is older than two hours', project(plan(['11:59'])), undefined, {}, undefined],
  ['the later of two', project(plan(['13:00', '13:30'])), undefined, {}, 'P12:1'],
  [
    'the earlier of two after the later one',
    project(plan(['13:00', '13:30'])),
    undefined,
    { 'P12:1': at('13:31') },
    'P12:0',
  ],
  ['none that was already shown', project(plan(['13:30'])), undefined, { 'P12:0': at('13:31') }, undefined],
  [
    'one that was shown for an earlier slot of the same day',
    project(plan(['13:30'])),
    undefined,
    { 'P12:0': at('09:30') },
    'P12:0',
  ],
  [
    'none for a project that is no longer booked',
    project(plan(['13:30']), { bookedByMe: false }),
    undefined,
    {},
    undefined,
  ],
  [
    'one that only vibrates',
    project(plan(['13:30'], { remindPopup: false, remindVibrate: true })),
    undefined,
    {},
    'P12:0',
  ],
  [
    'none without popup and vibration',
    project(plan(['13:30'], { remindPopup: false })),
    undefined,
    {},
    undefined,
  ],
  ['none without a plan', project(), undefined, {}, undefined],
  ['none with an invalid time', project(plan(['soon'])), undefined, {}, undefined],
  [
    'one whose session begins in a minute',
    project(plan(['13:30']), startingAt('14:01')),
    undefined,
    {},
    'P12:0',
  ],
  ['none whose session has begun', project(plan(['13:30']), startingAt('14:00')), undefined, {}, undefined],
  ['one from the list of bookings', project(), booking(0, ['13:30']), {}, 'R7:0'],
  ['none for a cancelled booking', project(), booking(2, ['13:30']), {}, undefined],
])('nextReminder at 14:00 returns %s', (_, listedProject, listedBooking, shownTimes, key) => {
  const bookings = listedBooking ? [listedBooking] : []
  expect(nextReminder([listedProject], bookings, shownTimes, at('14:00'))?.key).toBe(key)
})
