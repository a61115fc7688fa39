import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'
import type { RealnameCheckRequest } from '../travellers'

export const PROJECT_BOOKING_STATUS = { 0: '待核销', 1: '已核销', 2: '已取消', 3: '已过期' } as const

/** What the office keeps of an experience project that visitors book for a time slot. */
export interface BookableProjectWrite {
  name: string
  location?: string
  /** How many people it holds. */
  capacity: number | null
  /** How many people may book it for a day; null for as many as its slots hold. */
  dailyLimit: number | null
  priceYuan: Yuan | null
  description?: string
  hot: boolean
}

/** When somebody who booked is to be reminded. */
export interface AppointmentRemind {
  /** "2027-01-31 13:30" */
  remindAtList: string[]
  remindPopup: boolean
  remindVibrate: boolean
  remindTimes: number
  /** How many minutes before the start the first one comes. */
  remindAdvanceMin: number
}

/** One record for office and visitors, who read some of it by names of their own. */
export interface BookableProject extends BookableProjectWrite {
  id: number
  projectId: number
  projectName: string
  intro: string
  /** 火爆, 热门, or empty. */
  hotLevel: string
  queueCount?: number
  /** MANUAL: staff say how many are queueing. */
  queueMode?: string
  queueSortEnabled?: boolean
  todayRemain: number
  dailyLimitPerPhone: number
  /** Most people of one booking. */
  maxQty?: number
  needRealname: 0 | 1
  /** Whether the visitor who asks has booked it; only then the next three are there. */
  bookedByMe: boolean
  mySlotDate?: string
  myStartTime?: string
  remind?: AppointmentRemind
}

export interface ProjectTimeslot {
  id: number
  timeslotId: number
  date: string
  startTime: string
  endTime: string
  quota: number
  booked: number
  remain: number
  /** Nobody can book a closed one: it is full, or has begun. */
  status: 'OPEN' | 'CLOSED'
}

/** A span of a day, to be cut into slots. */
export interface TimeslotBatchRequest {
  projectId: Id
  date: string
  startTime: string
  endTime: string
  /** Minutes of each slot. */
  interval: number
  /** Places of each slot. */
  quota: number
}

export interface AppointmentRequest {
  projectId: Id
  timeslotId: Id
  phone: string
  contactName: string
  qty: number
  /** Null where nobody has to be named. */
  realname: { pass: true; visitors: RealnameCheckRequest['passengers'] } | null
}

/** A booking as its visitor reads it. */
export interface ProjectBooking {
  recordId: number
  recordNo: string
  projectId: number
  projectName: string
  timeslotId?: number
  slotDate: string
  startTime: string
  endTime: string
  qty: number
  contactName: string
  phone: string
  /** 0 for one that is yet to be used. */
  status: keyof typeof PROJECT_BOOKING_STATUS
  statusDesc: string
  createTime: string
  remind?: AppointmentRemind
  /** What the visitor shows at the entrance. */
  verifyCode?: string
}

/** The same as the office reads it; some services give the second names. */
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
  /** A number or a word of `PROJECT_BOOKING_STATUS`. */
  status?: number | string
  createTime?: string
}

export interface ProjectBookingQuery {
  /** Also finds names and booking numbers. */
  phone?: string
  status?: number
  date?: string
}

export interface BlacklistWrite {
  name: string
  phone: string
  idNo?: string
  reason?: string
  /** Without one it holds for good. */
  expireTime?: string
  /** Without one it holds for all projects. */
  projectId?: Id
}

/** Somebody who may not book. */
export interface BlacklistEntry extends BlacklistWrite {
  id: number
  projectName?: string
}
