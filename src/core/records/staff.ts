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
