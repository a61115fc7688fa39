/*
 * Projects that visitors can book, their time slots and the bookings. The places left are counted from the bookings,
 * so a cancellation frees its places at once.
 */
import { formatMinute } from '../../../src/core/lib/dates'
import {
  PROJECT_BOOKING_STATUS,
  type AppointmentRemind,
  type BlacklistWrite,
  type BookableProjectWrite,
  type ProjectBooking,
  type ProjectTimeslot,
} from '../../../src/core/records/ec/appointments'
import { records, type Scope } from '../../core/world'
import { seedAppointments, seedBlacklist, seedProjects, seedTimeslots } from './appointmentSeeds'

export interface Project extends BookableProjectWrite {
  id: number
  /** Queue length that staff have announced. Without it, the people of the running slot are counted. */
  announcedQueue?: number
  needRealname: 0 | 1
  maxQty: number
  dailyLimitPerPhone: number
  /** Minutes before the start at which visitors are reminded. */
  remindBefore: number[]
}

export interface Timeslot {
  id: number
  projectId: number
  date: string
  startTime: string
  endTime: string
  quota: number
}

export const STATUS = { booked: 0, verified: 1, cancelled: 2, missed: 3 } as const

/** Has its own copy of project and slot, because these can be changed or deleted later. */
export interface Appointment {
  recordId: number
  userId: number
  projectId: number
  projectName: string
  priceYuan: number
  timeslotId?: number
  slotDate: string
  startTime: string
  endTime: string
  qty: number
  contactName: string
  phone: string
  /** ID numbers of the visitors, for projects that require real names. */
  certNos: string[]
  /** No-shows are not stored; `statusOf` derives them. */
  status: 0 | 1 | 2
  verifyCode: string
  createTime: string
}

export interface BlacklistRecord extends Omit<BlacklistWrite, 'projectId'> {
  id: number
  projectId?: number
}

export const projects = records<Project>('id', seedProjects, '预约项目不存在')
export const timeslots = records<Timeslot>('id', seedTimeslots, '预约时段不存在')
export const appointments = records<Appointment>('recordId', seedAppointments, '预约记录不存在')
export const blacklist = records<BlacklistRecord>('id', seedBlacklist, '黑名单记录不存在')

/** An unused booking counts as missed from the next day on. */
export const statusOf = (scope: Scope, { status, slotDate }: Appointment): ProjectBooking['status'] =>
  status === STATUS.booked && slotDate < scope.day() ? STATUS.missed : status

export const isOpen = (scope: Scope, appointment: Appointment): boolean =>
  statusOf(scope, appointment) === STATUS.booked

/** All bookings that take up places: those that are not cancelled. */
export const activeAppointments = (scope: Scope): Appointment[] =>
  appointments(scope).where(({ status }) => status !== STATUS.cancelled)

export const peopleOf = (bookings: Appointment[]): number => bookings.reduce((sum, { qty }) => sum + qty, 0)

/** How many appointments of a day include the person with this ID number. */
export function appointmentCount(scope: Scope, certNo: string, date: string): number {
  const sameDay = activeAppointments(scope).filter(({ slotDate }) => slotDate === date)
  return sameDay.filter(({ certNos }) => certNos.includes(certNo)).length
}

export const hasBegun = (scope: Scope, slot: Pick<Timeslot, 'date' | 'startTime'>): boolean =>
  `${slot.date} ${slot.startTime}` <= formatMinute(scope.now())

/** Slots with the field names of the office and of the visitor app. */
export function slotViews(scope: Scope, slots: Timeslot[]): ProjectTimeslot[] {
  const taken = new Map<number | undefined, number>()
  for (const { timeslotId, qty } of activeAppointments(scope))
    taken.set(timeslotId, (taken.get(timeslotId) ?? 0) + qty)
  return slots.map(({ projectId: _project, ...slot }) => {
    const booked = taken.get(slot.id) ?? 0
    const remain = Math.max(0, slot.quota - booked)
    const isFree = remain > 0 && !hasBegun(scope, slot)
    return { ...slot, timeslotId: slot.id, booked, remain, status: isFree ? 'OPEN' : 'CLOSED' }
  })
}

/** How many more people can book a project for a day. */
export function roomOn(scope: Scope, { id, dailyLimit }: Project, date: string): number {
  if (dailyLimit === null) return Infinity
  const sameDay = activeAppointments(scope).filter(
    ({ projectId, slotDate }) => projectId === id && slotDate === date,
  )
  return Math.max(0, dailyLimit - peopleOf(sameDay))
}

function remindOf(
  scope: Scope,
  { projectId, slotDate, startTime }: Appointment,
): AppointmentRemind | undefined {
  const before = projects(scope).find(projectId)?.remindBefore ?? []
  if (!before.length) return undefined
  const start = new Date(`${slotDate}T${startTime}`).getTime()
  return {
    remindAtList: before.map((minutes) => formatMinute(start - minutes * 60_000)),
    remindPopup: true,
    remindVibrate: true,
    remindTimes: before.length,
    remindAdvanceMin: Math.max(...before),
  }
}

/** The booking number that staff and visitors see. */
export const recordNoOf = ({ createTime, recordId }: Appointment): string =>
  `YY${createTime.slice(2, 10).replaceAll('-', '')}${String(recordId).padStart(4, '0')}`

/** A booking with the fields that its visitor sees. */
export function bookingView(scope: Scope, appointment: Appointment): ProjectBooking {
  const { userId: _user, certNos: _certNos, priceYuan: _price, ...shown } = appointment
  const status = statusOf(scope, appointment)
  return {
    ...shown,
    recordNo: recordNoOf(appointment),
    status,
    statusDesc: PROJECT_BOOKING_STATUS[status],
    remind: remindOf(scope, appointment),
  }
}
