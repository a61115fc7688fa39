import type { Yuan } from '@/core/lib/money'
import type { Id } from './common'

export const SHIFT_PHASES = {
  PREPARE: '上岗准备',
  ONDUTY: '在岗中',
  ENDING: '即将下班',
  GRACE: '下班收尾',
  OFF: '非在岗时段',
} as const

export type ShiftPhase = keyof typeof SHIFT_PHASES

/** The signed-in user's shift today. The service decides on `phase`, `message` and `playVoice`. */
export interface ScheduleToday {
  date: string
  hasSchedule: boolean
  /** False outside the hours in which the user may sign in. */
  allowLogin?: boolean
  phase?: ShiftPhase
  message?: string
  playVoice?: boolean
  shiftName?: string
  /** "08:00", like `workEndTime`. */
  workStartTime?: string
  workEndTime?: string
}

/** Shifts to choose from, with their hours. The name itself is stored. */
export const SHIFT_PRESETS = {
  白班: { start: '08:00', end: '18:00' },
  中班: { start: '12:00', end: '20:00' },
  晚班: { start: '18:00', end: '22:00' },
  上午班: { start: '08:00', end: '12:00' },
  下午班: { start: '14:00', end: '18:00' },
  整日班: { start: '08:00', end: '22:00' },
} as const

export type ShiftPreset = keyof typeof SHIFT_PRESETS

export const TICKET_SCOPES = { ALL: '全类型门票', CUSTOM: '指定票型' } as const

export type TicketScope = keyof typeof TICKET_SCOPES

/** A person's shift on one day. Empty fields are left out. */
export interface RotaEntryWrite {
  /** Null for a new entry. */
  id: Id | null
  userId?: Id
  scenicId?: number
  staffName: string
  staffNo: string
  scheduleDate: string
  shiftName: string
  /** "08:00", like `workEndTime`. */
  workStartTime?: string
  workEndTime?: string
  ticketScope: TicketScope
  /** Joined by ","; only for "CUSTOM". */
  ticketTypeIds?: string
  remark?: string
}

export interface RotaEntry extends Omit<RotaEntryWrite, 'id' | 'userId' | 'scenicId'> {
  scheduleId: Id
  /** Missing for staff without an account. */
  userId?: Id | null
  scenicId?: number | null
  scenicName?: string | null
  ticketScopeDesc?: string
  ticketTypeNames?: string
}

export interface RotaRange {
  /** The days of the range, in order. */
  dates: string[]
  items?: RotaEntry[]
}

export interface RotaStaffOption {
  staffNo?: string
  staffName: string
  userId?: Id | null
  scenicId?: number | null
  /** Like "系统账号", or "景区花名册" for a person who is only in the staff list. */
  sourceDesc?: string
}

export interface RotaTicketTypeOption {
  ticketTypeId: Id
  name: string
  priceYuan: Yuan | string
}
