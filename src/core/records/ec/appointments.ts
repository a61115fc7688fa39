import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'
import type { RealnameCheckRequest } from '../travellers'

export const PROJECT_BOOKING_STATUS = { 0: '待核销', 1: '已核销', 2: '已取消', 3: '已过期' } as const

/** An activity that visitors book for a time slot, as the office edits it. */
export interface BookableProjectWrite {
  name: string
  location?: string
  /** How many people can take part at the same time. */
  capacity: number | null
  /** How many people can book per day; null for as many as the slots allow. */
  dailyLimit: number | null
  priceYuan: Yuan | null
  description?: string
  hot: boolean
}

/** Reminders of a booking. */
export interface AppointmentRemind {
  /** Like "2027-01-31 13:30". */
  remindAtList: string[]
  remindPopup: boolean
  remindVibrate: boolean
  /** Number of reminders. */
  remindTimes: number
  /** Minutes from the first reminder to the start. */
  remindAdvanceMin: number
}

/** An activity for office and visitors, which read some values under different names. */
export interface BookableProject extends BookableProjectWrite {
  id: number
  projectId: number
  projectName: string
  intro: string
  /** Like "火爆" or "热门"; can be empty. */
  hotLevel: string
  queueCount?: number
  /** "MANUAL" if staff enter `queueCount`; otherwise it is counted. */
  queueMode?: string
  queueSortEnabled?: boolean
  todayRemain: number
  /** Bookings per day for one phone number. */
  dailyLimitPerPhone: number
  /** Most people per booking. The visitor app allows at most 5, also if this is missing. */
  maxQty?: number
  needRealname: 0 | 1
  /** True if the visitor has booked it. Only then are the next three fields present. */
  bookedByMe: boolean
  mySlotDate?: string
  /** Like "08:00". */
  myStartTime?: string
  remind?: AppointmentRemind
}

export interface ProjectTimeslot {
  id: number
  timeslotId: number
  date: string
  /** "08:00", like `endTime`. */
  startTime: string
  endTime: string
  quota: number
  booked: number
  remain: number
  /** "CLOSED" if the slot is full or has begun. */
  status: 'OPEN' | 'CLOSED'
}

/** Creates time slots for a part of a day. */
export interface TimeslotBatchRequest {
  projectId: Id
  date: string
  /** "08:00", like `endTime`. */
  startTime: string
  endTime: string
  /** Length of each slot in minutes. */
  interval: number
  /** Places in each slot. */
  quota: number
}

export interface AppointmentRequest {
  projectId: Id
  timeslotId: Id
  phone: string
  contactName: string
  qty: number
  /** Null if the activity doesn't need real names. */
  realname: { pass: true; visitors: RealnameCheckRequest['passengers'] } | null
}

/** A booking as visitors see it. */
export interface ProjectBooking {
  recordId: number
  recordNo: string
  projectId: number
  projectName: string
  timeslotId?: number
  slotDate: string
  /** "08:00", like `endTime`. */
  startTime: string
  endTime: string
  qty: number
  contactName: string
  phone: string
  status: keyof typeof PROJECT_BOOKING_STATUS
  statusDesc: string
  createTime: string
  remind?: AppointmentRemind
  /** Code that the visitor shows at the entrance. */
  verifyCode?: string
}

/**
 * A booking as the office sees it. Some services send `id`, `name`, `slot` and `count` instead of `recordId`,
 * `visitorName`, `timeslot` and `personCount`.
 */
export interface ProjectBookingRow {
  recordId?: Id
  id?: Id
  recordNo?: string
  projectName?: string
  visitorName?: string
  name?: string
  phone?: string
  date?: string
  timeslot?: string
  slot?: string
  personCount?: number
  count?: number
  /** A code of `PROJECT_BOOKING_STATUS`, or a word like "pending" or "verified". */
  status?: number | string
  createTime?: string
}

export interface ProjectBookingQuery {
  /** Part of a phone number, name or booking number. */
  phone?: string
  status?: number
  date?: string
}

export interface BlacklistWrite {
  name: string
  phone: string
  idNo?: string
  reason?: string
  /** If left out, the entry never expires. */
  expireTime?: string
  /** If left out, the entry is for all activities. */
  projectId?: Id
}

/** A person who may not book. */
export interface BlacklistEntry extends BlacklistWrite {
  id: number
  projectName?: string
}
