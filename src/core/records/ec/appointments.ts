import type { Id } from '../common'
import type { Traveller } from './orders'

/** When and how a visitor is reminded of a booking. */
export interface AppointmentRemind {
  /** Local date-times, "2027-03-09 13:30", the first reminder first. */
  remindAtList?: string[]
  remindPopup?: boolean | number
  remindVibrate?: boolean | number
  remindTimes?: number
  /** How long before the start the reminders begin. */
  remindAdvanceMin?: number
}

/** An experience that is booked for a time slot, as visitors see it. */
export interface BookableProject {
  projectId: Id
  projectName: string
  intro?: string
  /** "火爆", "热门" or another word. */
  hotLevel?: string
  /** How many people queue there now. */
  queueCount?: number
  /** "MANUAL" when staff announces the queue; otherwise it is counted. */
  queueMode?: string
  queueSortEnabled?: boolean | number
  bookedByMe?: boolean
  /** The visitor's own slot, with its reminders. */
  mySlotDate?: string
  myStartTime?: string
  remind?: AppointmentRemind | null
  priceYuan?: number
  todayRemain?: number
  dailyLimitPerPhone?: number
  /** The most people in one booking. */
  maxQty?: number
  /** 1 when everybody who comes must be named. */
  needRealname?: number
}

/** A slot of a project's day, as visitors see it. */
export interface ProjectTimeslot {
  timeslotId: Id
  startTime: string
  endTime: string
  remain: number
  status: 'OPEN' | 'CLOSED'
}

/** A visitor's own booking. */
export interface ProjectBooking {
  recordId: Id
  recordNo: string
  /** 0 until it is used, cancelled or over. */
  status: number
  statusDesc: string
  projectName: string
  slotDate: string
  startTime: string
  qty: number
  contactName?: string
  phone: string
  remind?: AppointmentRemind | null
  /** Shown at the project. */
  verifyCode?: string
}

export interface ProjectBookingWrite {
  projectId: Id
  timeslotId: Id
  phone: string
  contactName: string
  qty: number
  /** Everybody who comes, for a project that names them; null for any other. */
  realname: { pass: true; visitors: Traveller[] } | null
}
