import { yuanOf } from '../../src/core/lib/money'
import {
  SHIFT_PRESETS,
  TICKET_SCOPES,
  type RotaEntry,
  type RotaEntryWrite,
  type RotaRange,
  type RotaStaffOption,
  type RotaTicketTypeOption,
  type ScheduleToday,
  type ShiftPhase,
  type ShiftPreset,
} from '../../src/core/records/rota'
import { users } from '../accounts/users'
import { allow, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import { clock, day, id, idIn, oneOf, optional, saying, text, type Fields, type Reader } from '../core/input'
import { addTo, changeIn, removeFrom } from '../core/kept'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { roster, scenicAreas } from '../scenic/scenicAreas'
import { ticketTypes } from '../tickets/ticketTypes'

/** Accounts of people who are not the scenic area's staff. */
const OUTSIDE_ROLES = new Set(['VISITOR', 'MERCHANT', 'AGENCY'])

type RotaRecord = Omit<RotaEntryWrite, 'id'> & {
  scheduleId: number
  /** Today the shift ends within the next half hour, whenever one looks: its reminder can always be heard. */
  endsSoon?: boolean
}

interface CrewMember {
  staffNo: string
  staffName: string
  userId?: number
  scenicId: number
  ticketTypeIds?: string
  endsSoon?: boolean
  /** From Monday; empty on a day off. */
  week: Array<ShiftPreset | ''>
}

/** The people of the roster, and two helpers of the season who stand on no list. */
const crew: CrewMember[] = [
  {
    ...{ staffNo: 'PW-100', staffName: '顾长风', userId: 5, scenicId: 1 },
    week: ['白班', '白班', '白班', '白班', '白班', '', ''],
  },
  {
    ...{ staffNo: 'PW-101', staffName: '周小满', userId: 3, scenicId: 1 },
    week: ['白班', '白班', '', '中班', '中班', '白班', '白班'],
  },
  {
    ...{ staffNo: 'JC-101', staffName: '韩立秋', userId: 4, scenicId: 1, endsSoon: true },
    week: ['上午班', '下午班', '上午班', '下午班', '上午班', '下午班', '上午班'],
  },
  {
    ...{ staffNo: 'JC-102', staffName: '林潮生', scenicId: 1 },
    week: ['中班', '', '中班', '中班', '', '白班', '白班'],
  },
  {
    ...{ staffNo: 'ZD-101', staffName: '许海棠', scenicId: 2, ticketTypeIds: '8' },
    week: ['白班', '白班', '白班', '', '', '白班', '白班'],
  },
  {
    ...{ staffNo: 'LS-201', staffName: '欧阳听澜', scenicId: 1, ticketTypeIds: '6' },
    week: ['晚班', '', '', '晚班', '晚班', '晚班', '晚班'],
  },
  {
    ...{ staffNo: 'LS-202', staffName: '何青禾', scenicId: 1, ticketTypeIds: '1,2' },
    week: ['', '', '上午班', '白班', '白班', '白班', '整日班'],
  },
]

/** This week. Who has an account works from morning to night today, so that a sign-in meets no warning. */
function seedWeek(scope: Scope): Array<Partial<RotaRecord>> {
  const now = new Date(scope.now())
  const today = (now.getDay() + 6) % 7
  const shiftOf = ({ userId, endsSoon, week }: CrewMember, weekday: number) => {
    if (weekday !== today || !userId || endsSoon) return week[weekday]
    return now.getHours() < 6 ? '' : '整日班'
  }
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

const rota = records<RotaRecord>('scheduleId', seedWeek, '排班不存在或已删除')

const minutesOf = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3, 5))
const clockOf = (minutes: number) =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':')
const minuteNow = (scope: Scope) => minutesOf(scope.time().slice(11))

function endingSoon(entry: RotaRecord, minute: number): RotaRecord {
  const end = Math.min((Math.floor(minute / 30) + 1) * 30, minutesOf('23:59'))
  return {
    ...entry,
    shiftName: end <= minutesOf('13:00') ? '上午班' : end <= minutesOf('19:00') ? '下午班' : '晚班',
    workStartTime: clockOf(Math.max(0, end - 4 * 60)),
    workEndTime: clockOf(end),
  }
}

/** The rota by staff number; of two entries for one person and day the later one comes last. */
const entriesOf = (scope: Scope): RotaRecord[] =>
  rota(scope)
    .all()
    .map((entry) =>
      entry.endsSoon && entry.scheduleDate === scope.day() ? endingSoon(entry, minuteNow(scope)) : entry,
    )
    .sort((a, b) => a.staffNo.localeCompare(b.staffNo))

const idsOf = ({ ticketTypeIds }: RotaRecord) => ticketTypeIds?.split(',') ?? []

const viewOf = (scope: Scope, { endsSoon: _endsSoon, ...entry }: RotaRecord): RotaEntry => ({
  ...entry,
  scenicName: scenicAreas(scope).find(entry.scenicId)?.name,
  ticketScopeDesc: TICKET_SCOPES[entry.ticketScope],
  ticketTypeNames: idsOf(entry)
    .flatMap((id) => ticketTypes(scope).find(id)?.name ?? [])
    .join('、'),
})

const account: Reader<number> = (value, name, call) => {
  const userId = id(value, name, call)
  const isOwn = users(call).find(userId)?.tenantId === call.scope.tenantId
  return isOwn ? userId : refuse('该账号不属于本景区')
}

const entry: Fields<Omit<RotaRecord, 'scheduleId'>> = {
  userId: optional(account),
  scenicId: optional(idIn(scenicAreas)),
  staffName: saying('请填写姓名和工号', text(30)),
  staffNo: saying('请填写姓名和工号', text(20)),
  scheduleDate: saying('请选择排班日期', day),
  shiftName: text(20),
  workStartTime: optional(clock),
  workEndTime: optional(clock),
  ticketScope: saying('售票权限不正确', oneOf(TICKET_SCOPES)),
  ticketTypeIds: optional(text(200)),
  remark: optional(text(200)),
  endsSoon: () => undefined,
}

const LONGEST_RANGE = 31

function rangeOf(scope: Scope, from: string, to: string): RotaRange {
  const dates = daysBetween(from, to)
  if (dates.length > LONGEST_RANGE) refuse(`排班表一次最多 ${LONGEST_RANGE} 天`)
  const items = entriesOf(scope).filter(({ scheduleDate }) => dates.includes(scheduleDate))
  return { dates, items: items.map((entry) => viewOf(scope, entry)) }
}

/** Roster and accounts together: who stands on both is known by the phone number. */
function staffOf({ scope, query }: Call): RotaStaffOption[] {
  const accounts = users(scope).where(
    ({ tenantId, roleCode }) => tenantId === scope.tenantId && !OUTSIDE_ROLES.has(roleCode),
  )
  const onRoster = roster(scope).where(({ status }) => status === 1)
  const phones = new Set(onRoster.map(({ phone }) => phone))
  return [
    ...onRoster
      .filter(({ scenicId }) => !query.scenicId || String(scenicId) === query.scenicId)
      .map(({ name, staffNo, phone, scenicId }) => ({
        staffName: name,
        staffNo: staffNo ?? '',
        scenicId,
        userId: accounts.find((account) => account.phone === phone)?.userId,
        sourceDesc: '景区花名册',
      })),
    ...accounts
      .filter(({ phone }) => !phones.has(phone))
      .map(({ userId, realName }) => ({ staffName: realName, userId, sourceDesc: '系统账号' })),
  ]
}

const SIGN_IN_MARGIN = 2 * 60
const ENDING_MINUTES = 30

/** Where in the shift a minute of the day lies. Signing in is usual until two hours before and after it. */
export function phaseAt(minute: number, start: number, end: number): ShiftPhase {
  if (minute < start - SIGN_IN_MARGIN || minute > end + SIGN_IN_MARGIN) return 'OFF'
  if (minute < start) return 'PREPARE'
  if (minute > end) return 'GRACE'
  return minute < end - ENDING_MINUTES ? 'ONDUTY' : 'ENDING'
}

const DAY = 24 * 60

/** Of two shifts on one day the one that counts is the first that isn't over. */
function todayOf(scope: Scope, userId: number): ScheduleToday {
  const date = scope.day()
  const minute = minuteNow(scope)
  const shifts = entriesOf(scope)
    .filter((entry) => entry.scheduleDate === date && Number(entry.userId) === userId)
    .map((entry) => {
      const start = minutesOf(entry.workStartTime ?? '00:00')
      const end = minutesOf(entry.workEndTime ?? '24:00')
      return { entry, start, end: end < start ? end + DAY : end }
    })
    .sort((a, b) => a.start - b.start)
  const shift = shifts.find(({ end }) => minute <= end) ?? shifts.at(-1)
  if (!shift) return { date, hasSchedule: false }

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

const list = ({ scope, query }: Call) =>
  entriesOf(scope)
    .filter(
      ({ scheduleDate, staffName }) =>
        (!query.date || scheduleDate === query.date) && staffName.includes(query.staffName?.trim() ?? ''),
    )
    .sort((a, b) => b.scheduleDate.localeCompare(a.scheduleDate))
    .map((one) => viewOf(scope, one))

const typesOnSale = ({ scope }: Call): RotaTicketTypeOption[] =>
  ticketTypes(scope)
    .where(({ status }) => status === 1)
    .map(({ ticketTypeId, name, priceCent }) => ({ ticketTypeId, name, priceYuan: yuanOf(priceCent) }))

export const rotaArea: Area = {
  'GET /api/v1/schedule/my-today': signedIn(({ scope, user }) => todayOf(scope, user.userId)),
  ...allow(['menu:ticket:schedule', 'menu:ticket'], {
    'GET /api/v1/schedule/list': list,
    'GET /api/v1/schedule/range': ({ scope, query }) => rangeOf(scope, query.from ?? '', query.to ?? ''),
    'GET /api/v1/schedule/staff': staffOf,
    'GET /api/v1/schedule/ticketTypes': typesOnSale,
    'POST /api/v1/schedule': addTo(rota, entry),
    'PUT /api/v1/schedule/{id}': changeIn(rota, entry),
    'DELETE /api/v1/schedule/{id}': removeFrom(rota),
  }),
}
