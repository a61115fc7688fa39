import { expect, test } from 'vitest'
import type { AppointmentRemind, BookableProject, ProjectBooking } from '@/core/records/ec/appointments'
import { nextReminder } from './reminders'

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
const booking = (status: ProjectBooking['status'], times: string[]) =>
  ({ recordId: 7, status, projectName: '皮划艇', remind: plan(times) }) as ProjectBooking

test.each<[string, BookableProject, ProjectBooking | undefined, Record<string, number>, string | undefined]>([
  ['due now', project(plan(['14:00'])), undefined, {}, 'P12:0'],
  ['still to come', project(plan(['14:01'])), undefined, {}, undefined],
  ['two hours old', project(plan(['12:00'])), undefined, {}, 'P12:0'],
  ['older', project(plan(['11:59'])), undefined, {}, undefined],
  ['the latest of two', project(plan(['13:00', '13:30'])), undefined, {}, 'P12:1'],
  ['then the one before it', project(plan(['13:00', '13:30'])), undefined, { 'P12:1': at('13:31') }, 'P12:0'],
  ['given already', project(plan(['13:30'])), undefined, { 'P12:0': at('13:31') }, undefined],
  [
    'given for an earlier slot of that day',
    project(plan(['13:30'])),
    undefined,
    { 'P12:0': at('09:30') },
    'P12:0',
  ],
  [
    'a project that is no longer booked',
    project(plan(['13:30']), { bookedByMe: false }),
    undefined,
    {},
    undefined,
  ],
  [
    'a plan that only vibrates',
    project(plan(['13:30'], { remindPopup: false, remindVibrate: true })),
    undefined,
    {},
    'P12:0',
  ],
  ['a silent plan', project(plan(['13:30'], { remindPopup: false })), undefined, {}, undefined],
  ['no plan', project(), undefined, {}, undefined],
  ['a moment that can’t be read', project(plan(['soon'])), undefined, {}, undefined],
  ['what begins in a minute', project(plan(['13:30']), startingAt('14:01')), undefined, {}, 'P12:0'],
  ['what has begun', project(plan(['13:30']), startingAt('14:00')), undefined, {}, undefined],
  ['a booking of its own', project(), booking(0, ['13:30']), {}, 'R7:0'],
  ['a cancelled booking', project(), booking(2, ['13:30']), {}, undefined],
])('at 14:00 the next reminder is: %s', (_, one, row, given, key) => {
  expect(nextReminder([one], row ? [row] : [], given, at('14:00'))?.key).toBe(key)
})
