import { parkNow } from '@/core/lib/dates'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'
import type { AppointmentRemind, BookableProject, ProjectBooking } from '@/core/records/ec/appointments'
import { inform } from '@/visitor/ui'

const STORED_AS = 'ec_appt_reminded'
const HOUR_MS = 3_600_000
const DUE_FOR_MS = 2 * HOUR_MS
const KEPT_FOR_MS = 7 * 24 * HOUR_MS
const BUZZ_MS = [180, 90, 180]

/** When each reminder went off, by its key. */
type Given = Record<string, number>

interface Reminder {
  key: string
  at: number
  plan: AppointmentRemind
  projectName: string
  start: string
}

/** The times of day: "13:00 / 13:30". */
export const remindTimes = (plan: AppointmentRemind | null | undefined): string =>
  (plan?.remindAtList ?? [])
    .map((moment) => moment.slice(11))
    .filter(Boolean)
    .join(' / ')

/** A local time as the service writes it. */
const timeOf = (moment: string) => new Date(moment.replace(/-/g, '/')).getTime()

const startOf = (date = '', time = '') => `${date} ${time}`.trim()

/** What the visitor is to be reminded of at all, past or to come. */
function allReminders(projects: BookableProject[], bookings: ProjectBooking[]): Reminder[] {
  const booked = [
    ...projects
      .filter(({ bookedByMe }) => bookedByMe)
      .map((one) => ({
        ...one,
        owner: `P${one.projectId}`,
        start: startOf(one.mySlotDate, one.myStartTime),
      })),
    ...bookings
      .filter(({ status }) => status === 0)
      .map((one) => ({ ...one, owner: `R${one.recordId}`, start: startOf(one.slotDate, one.startTime) })),
  ]
  return booked.flatMap(({ remind: plan, owner, projectName, start }) =>
    plan && (plan.remindPopup || plan.remindVibrate)
      ? (plan.remindAtList ?? []).map((moment, index) => ({
          key: `${owner}:${index}`,
          at: timeOf(moment),
          plan,
          projectName,
          start,
        }))
      : [],
  )
}

/** The latest reminder that is due and wasn't given; earlier ones wait for the next look. */
export const nextReminder = (
  projects: BookableProject[],
  bookings: ProjectBooking[],
  given: Given,
  now: number,
): Reminder | undefined =>
  allReminders(projects, bookings)
    .filter(({ at }) => at <= now && now - at <= DUE_FOR_MS)
    // Nobody is to hurry to what has begun. A start that can't be read doesn't count.
    .filter(({ start }) => !(timeOf(start) <= now))
    // What went off before this moment was the reminder of an earlier booking of the same project.
    .filter(({ key, at }) => !(given[key]! >= at))
    .sort((a, b) => b.at - a.at)[0]

function textOf({ projectName, start, plan: { remindTimes: times, remindAdvanceMin } }: Reminder): string {
  const session = start && `，场次 ${start}`
  const plan = times ? `（本场共安排 ${times} 次提醒，提前 ${remindAdvanceMin} 分钟开始）` : ''
  return `您预约的「${projectName || '体验项目'}」即将开始${session}，请提前到场核销。${plan}`
}

/** Reminds the visitor of what is about to begin, of each thing once. */
export function remind(projects: BookableProject[], bookings: ProjectBooking[]): void {
  const now = +parkNow()
  const given = storageGetJson<Given>(STORED_AS) ?? {}
  const next = nextReminder(projects, bookings, given, now)
  if (!next) return
  const kept = Object.entries(given).filter(([, at]) => now - at < KEPT_FOR_MS)
  storageSetJson(STORED_AS, { ...Object.fromEntries(kept), [next.key]: now })
  if (next.plan.remindVibrate) navigator.vibrate?.(BUZZ_MS)
  if (next.plan.remindPopup) void inform(textOf(next), { title: '预约提醒' })
}
