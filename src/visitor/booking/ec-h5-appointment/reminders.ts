import { parkNow } from '@/core/lib/dates'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'
import type { AppointmentRemind, BookableProject, ProjectBooking } from '@/core/records/ec/appointments'
import { showNotice } from '@/visitor/ui'

const SHOWN_TIMES_KEY = 'ec_appt_reminded'
const HOUR_MS = 3_600_000
/** Older reminders are not shown any more. */
const MAX_DELAY_MS = 2 * HOUR_MS
const STORED_FOR_MS = 7 * 24 * HOUR_MS
/** Vibrates, pauses, and vibrates again. */
const VIBRATION_MS = [180, 90, 180]

/** When each reminder was shown, by its key. */
type ShownTimes = Record<string, number>

interface Reminder {
  /** "P12:0" for the first reminder of project 12, "R7:0" for that of booking 7. */
  key: string
  /** When it is due, in milliseconds since 1970. */
  at: number
  plan: AppointmentRemind
  projectName: string
  /** Start of the session, such as "2027-03-09 14:00". Can be empty. */
  start: string
}

/** Times of day, such as "13:00 / 13:30". */
export const remindTimes = (plan: AppointmentRemind | null | undefined): string =>
  (plan?.remindAtList ?? [])
    .map((moment) => moment.slice(11))
    .filter(Boolean)
    .join(' / ')

/** Reads "2027-03-09 13:30" as local time; some browsers accept only slashes. */
const timeOf = (moment: string) => new Date(moment.replace(/-/g, '/')).getTime()

const startOf = (date = '', time = '') => `${date} ${time}`.trim()

/** The reminders of one project or booking, past and future. */
function remindersOf(
  owner: string,
  { remind: plan, projectName }: Pick<BookableProject, 'remind' | 'projectName'>,
  start: string,
): Reminder[] {
  if (!plan || !(plan.remindPopup || plan.remindVibrate)) return []
  const moments = plan.remindAtList ?? []
  return moments.map((moment, index) => ({
    key: `${owner}:${index}`,
    at: timeOf(moment),
    plan,
    projectName,
    start,
  }))
}

function allReminders(projects: BookableProject[], bookings: ProjectBooking[]): Reminder[] {
  const bookedProjects = projects.filter(({ bookedByMe }) => bookedByMe)
  const openBookings = bookings.filter(({ status }) => status === 0)
  return [
    ...bookedProjects.flatMap((project) =>
      remindersOf(`P${project.projectId}`, project, startOf(project.mySlotDate, project.myStartTime)),
    ),
    ...openBookings.flatMap((booking) =>
      remindersOf(`R${booking.recordId}`, booking, startOf(booking.slotDate, booking.startTime)),
    ),
  ]
}

/** The latest due reminder that wasn't shown yet. Earlier ones are shown when the lists are loaded again. */
export const nextReminder = (
  projects: BookableProject[],
  bookings: ProjectBooking[],
  shownTimes: ShownTimes,
  now: number,
): Reminder | undefined =>
  allReminders(projects, bookings)
    .filter(({ at }) => at <= now && now - at <= MAX_DELAY_MS)
    // After the start, a reminder is useless. An invalid start is ignored: `NaN <= now` is false.
    .filter(({ start }) => !(timeOf(start) <= now))
    // If it was shown before it was due, that was for an earlier booking of the same project.
    .filter(({ key, at }) => !(shownTimes[key]! >= at))
    .sort((a, b) => b.at - a.at)[0]

function textOf({ projectName, start, plan: { remindTimes: times, remindAdvanceMin } }: Reminder): string {
  const session = start && `，场次 ${start}`
  const plan = times ? `（本场共安排 ${times} 次提醒，提前 ${remindAdvanceMin} 分钟开始）` : ''
  return `您预约的「${projectName || '体验项目'}」即将开始${session}，请提前到场核销。${plan}`
}

/** Shows the latest due reminder. Each is shown only once. */
export function remind(projects: BookableProject[], bookings: ProjectBooking[]): void {
  const now = +parkNow()
  const shownTimes = storageGetJson<ShownTimes>(SHOWN_TIMES_KEY) ?? {}
  const next = nextReminder(projects, bookings, shownTimes, now)
  if (!next) return
  const recent = Object.entries(shownTimes).filter(([, at]) => now - at < STORED_FOR_MS)
  storageSetJson(SHOWN_TIMES_KEY, { ...Object.fromEntries(recent), [next.key]: now })
  if (next.plan.remindVibrate) navigator.vibrate?.(VIBRATION_MS)
  if (next.plan.remindPopup) void showNotice(textOf(next), { title: '预约提醒' })
}
