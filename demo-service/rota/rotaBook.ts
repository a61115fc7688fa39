import {
  SHIFT_PRESETS,
  type RotaEntryWrite,
  type ScheduleToday,
  type ShiftPhase,
  type ShiftPreset,
} from '../../src/core/records/rota'
import { clockOf, minutesOf } from '../core/days'
import { records, type Scope } from '../core/world'

export type RotaRecord = Omit<RotaEntryWrite, 'id'> & {
  scheduleId: number
  /** Today's shift always ends within the next half hour, so that its reminder can be demonstrated at any time. */
  endsSoon?: boolean
}

interface CrewMember {
  staffNo: string
  staffName: string
  userId?: number
  scenicId: number
  ticketTypeIds?: string
  endsSoon?: boolean
  /** The shifts from Monday to Sunday; empty on a day off. */
  week: Array<ShiftPreset | ''>
}

/** The staff of the roster, and two seasonal helpers who aren't in it. */
const crew: CrewMember[] = [
  {
    staffNo: 'PW-100',
    staffName: '顾长风',
    userId: 5,
    scenicId: 1,
    week: ['白班', '白班', '白班', '白班', '白班', '', ''],
  },
  {
    staffNo: 'PW-101',
    staffName: '周小满',
    userId: 3,
    scenicId: 1,
    week: ['白班', '白班', '', '中班', '中班', '白班', '白班'],
  },
  {
    staffNo: 'JC-101',
    staffName: '韩立秋',
    userId: 4,
    scenicId: 1,
    endsSoon: true,
    week: ['上午班', '下午班', '上午班', '下午班', '上午班', '下午班', '上午班'],
  },
  {
    staffNo: 'JC-102',
    staffName: '林潮生',
    scenicId: 1,
    week: ['中班', '', '中班', '中班', '', '白班', '白班'],
  },
  {
    staffNo: 'ZD-101',
    staffName: '许海棠',
    scenicId: 2,
    ticketTypeIds: '8',
    week: ['白班', '白班', '白班', '', '', '白班', '白班'],
  },
  {
    staffNo: 'LS-201',
    staffName: '欧阳听澜',
    scenicId: 1,
    ticketTypeIds: '6',
    week: ['晚班', '', '', '晚班', '晚班', '晚班', '晚班'],
  },
  {
    staffNo: 'LS-202',
    staffName: '何青禾',
    scenicId: 1,
    ticketTypeIds: '1,2',
    week: ['', '', '上午班', '白班', '白班', '白班', '整日班'],
  },
]

/**
 * The rota of this week. Today, people with an account work all day, so that their sign-in gives no warning.
 */
function seedWeek(scope: Scope): Array<Partial<RotaRecord>> {
  const today = (new Date(scope.now()).getDay() + 6) % 7
  const shiftOf = ({ userId, endsSoon, week }: CrewMember, weekday: number) =>
    weekday !== today || !userId || endsSoon ? week[weekday] : '整日班'
  return crew.flatMap((member) =>
    member.week.flatMap((_planned, weekday) => {
      const shiftName = shiftOf(member, weekday)
      if (!shiftName) return []
      const { week: _week, ...person } = member
      return {
        ...person,
        scheduleDate: scope.day(weekday - today),
        shiftName,
        workStartTime: SHIFT_PRESETS[shiftName].start,
        workEndTime: SHIFT_PRESETS[shiftName].end,
        ticketScope: member.ticketTypeIds ? ('CUSTOM' as const) : ('ALL' as const),
      }
    }),
  )
}

export const rota = records<RotaRecord>('scheduleId', seedWeek, '排班不存在或已删除')

const minuteNow = (scope: Scope) => minutesOf(scope.time().slice(11))

function shiftNameFor(end: number): string {
  if (end <= minutesOf('13:00')) return '上午班'
  return end <= minutesOf('19:00') ? '下午班' : '晚班'
}

function endingSoon(entry: RotaRecord, minute: number): RotaRecord {
  const end = Math.min((Math.floor(minute / 30) + 1) * 30, minutesOf('23:59'))
  return {
    ...entry,
    shiftName: shiftNameFor(end),
    workStartTime: clockOf(Math.max(0, end - 4 * 60)),
    workEndTime: clockOf(end),
  }
}

/** All rota entries by staff number. Entries of one person stay in the order in which they were added. */
export const entriesOf = (scope: Scope): RotaRecord[] =>
  rota(scope)
    .all()
    .map((entry) =>
      entry.endsSoon && entry.scheduleDate === scope.day() ? endingSoon(entry, minuteNow(scope)) : entry,
    )
    .sort((a, b) => a.staffNo.localeCompare(b.staffNo))

const SIGN_IN_MARGIN_MINUTES = 2 * 60
const ENDING_MINUTES = 30

/** The phase of a shift at a minute of the day. Sign-in is normal up to two hours before and after the shift. */
export function phaseAt(minute: number, start: number, end: number): ShiftPhase {
  if (minute < start - SIGN_IN_MARGIN_MINUTES || minute > end + SIGN_IN_MARGIN_MINUTES) return 'OFF'
  if (minute < start) return 'PREPARE'
  if (minute > end) return 'GRACE'
  return minute < end - ENDING_MINUTES ? 'ONDUTY' : 'ENDING'
}

const DAY_MINUTES = 24 * 60

/** The user's shift today. Of several shifts, the first one that hasn't ended. */
export function currentShiftOf(scope: Scope, userId: number): ScheduleToday {
  const date = scope.day()
  const minute = minuteNow(scope)
  const shifts = entriesOf(scope)
    .filter((entry) => entry.scheduleDate === date && Number(entry.userId) === userId)
    .map((entry) => {
      const start = minutesOf(entry.workStartTime ?? '00:00')
      const end = minutesOf(entry.workEndTime ?? '24:00')
      return { entry, start, end: end < start ? end + DAY_MINUTES : end }
    })
    .sort((a, b) => a.start - b.start)
  const shift = shifts.find(({ end }) => minute <= end) ?? shifts.at(-1)
  // At night there is neither a reminder nor a warning.
  if (!shift || minute < Math.min(shift.start, 6 * 60)) return { date, hasSchedule: false }

  const { shiftName, workStartTime, workEndTime } = shift.entry
  const phase = workStartTime && workEndTime ? phaseAt(minute, shift.start, shift.end) : 'ONDUTY'
  const messages: Record<ShiftPhase, string> = {
    PREPARE: `${shiftName}将于 ${workStartTime} 开始，请做好上岗准备`,
    ONDUTY: `您正在${shiftName}当班，祝工作顺利`,
    ENDING: `${shiftName}将于 ${workEndTime} 结束，请清点票款，准备交班`,
    GRACE: `${shiftName}已于 ${workEndTime} 结束，请完成交班后离岗`,
    OFF: `您今天的${shiftName}为 ${workStartTime} 至 ${workEndTime}`,
  }
  return {
    date,
    hasSchedule: true,
    allowLogin: phase !== 'OFF',
    phase,
    message: messages[phase],
    playVoice: phase !== 'OFF',
    shiftName,
    workStartTime,
    workEndTime,
  }
}
