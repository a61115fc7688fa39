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

/** The signed-in user's rota entry for today; the service decides phase, message and voice. */
export interface ScheduleToday {
  date: string
  hasSchedule: boolean
  allowLogin?: boolean
  phase?: ShiftPhase
  message?: string
  playVoice?: boolean
  shiftName?: string
  workStartTime?: string
  workEndTime?: string
}

/** The shifts that the rota offers, with the hours each brings. The name itself is what is stored. */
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

/** One person's shift on one day, as it is saved; what is empty is left out. */
export interface RotaEntryWrite {
  /** Null makes a new entry. */
  id: Id | null
  userId?: Id
  scenicId?: number
  staffName: string
  staffNo: string
  scheduleDate: string
  shiftName: string
  workStartTime?: string
  workEndTime?: string
  ticketScope: TicketScope
  /** Joined by ","; only under CUSTOM. */
  ticketTypeIds?: string
  remark?: string
}

export interface RotaEntry extends Omit<RotaEntryWrite, 'id' | 'userId' | 'scenicId'> {
  scheduleId: Id
  /** None for roster staff without a login. */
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
  /** Where the person comes from: an account or a roster. */
  sourceDesc?: string
}

export interface RotaTicketTypeOption {
  ticketTypeId: Id
  name: string
  priceYuan: Yuan | string
}
