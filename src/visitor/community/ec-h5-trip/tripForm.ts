import { dateOffset, formatDate, parkNow } from '@/core/lib/dates'
import { isDay, moveDay } from '@/core/lib/calendar'
import { getVisitorKey, storageGet, storageGetJson, storageSetJson } from '@/core/lib/storage'
import { fromTable } from '@/core/records/common'
import {
  BUDGET_LEVELS,
  MAX_TRIP_DAYS,
  TRIP_PACES,
  TRIP_TRANSPORTS,
  type BudgetLevel,
  type TripPace,
  type TripRequest,
  type TripTransport,
} from '@/core/records/ec/trips'
import type { Problems } from '@/visitor/ui'

export interface TripForm {
  destination: string
  startDate: string
  endDate: string
  transport: TripTransport
  mustVisit: string[]
  likeTags: string[]
  budgetLevel: BudgetLevel
  pace: TripPace
}

const FORM_KEY = 'tp_trip_pref'
const INTERESTS_KEY = 'tp_trip_interests'
const DEFAULT_DAYS = 3

/** Other words for the offered tags. */
const SYNONYMS: ReadonlyMap<string, string> = new Map(
  Object.entries({
    街区: '网红街区',
    摄影: '拍照打卡',
    拍照: '拍照打卡',
    亲子: '遛娃',
    带娃: '遛娃',
    吃货: '美食',
    登山: '爬山',
    远足: '徒步',
    野营: '露营',
    垂钓: '钓鱼',
    海边: '看海',
    非遗: '民俗',
    度假: '休闲',
  }),
)
const standardTag = (word: string): string => SYNONYMS.get(word.trim()) ?? word.trim()

/** Replaces chosen synonyms by the offered tags. Other words stay. */
export function replaceSynonyms(options: readonly string[], chosen: string[]): string[] {
  const replace = (word: string) => {
    const tag = standardTag(word)
    return !options.includes(word) && options.includes(tag) ? tag : word
  }
  return [...new Set(chosen.map(replace))]
}

/** The offered tags in a text of interests, such as "海边，亲子". */
export const tagsIn = (interests: string, options: readonly string[], max: number): string[] =>
  [...new Set(interests.split(/[,，、/\s]+/).map(standardTag))]
    .filter((word) => options.includes(word))
    .slice(0, max)

export const savedInterests = () => storageGet(INTERESTS_KEY)

/** Counts both dates as well: a trip that ends on the day it starts takes one day. Returns 0 if a date is missing. */
const countDays = (from: string, to: string): number =>
  isDay(from) && isDay(to) ? Math.round((Date.parse(to) - Date.parse(from)) / 86_400_000) + 1 : 0

const limitDays = (days: number) => Math.min(MAX_TRIP_DAYS, Math.max(1, Math.round(days)))

export const dayCountOf = ({ startDate, endDate }: TripForm): number =>
  limitDays(countDays(startDate, endDate))

/** Corrects the end date if it is before the start date, or if the trip would be too long. */
export function correctEndDate(startDate: string, endDate: string): string {
  if (!isDay(startDate)) return endDate
  if (!isDay(endDate) || endDate < startDate) return moveDay(startDate, 1)
  const latest = moveDay(startDate, MAX_TRIP_DAYS - 1)
  return endDate > latest ? latest : endDate
}

/** Limits of the date fields. A past end date doesn't limit the start date, because no date would be possible. */
export function dateLimitsOf({ startDate, endDate }: TripForm) {
  const today = formatDate()
  const hasFutureEnd = isDay(endDate) && endDate >= today
  const earliestStart = hasFutureEnd ? moveDay(endDate, 1 - MAX_TRIP_DAYS) : today
  return {
    start: { min: earliestStart > today ? earliestStart : today, max: hasFutureEnd ? endDate : undefined },
    end: isDay(startDate) ? { min: startDate, max: moveDay(startDate, MAX_TRIP_DAYS - 1) } : {},
  }
}

/** On a Saturday, this is the one a week later. */
function comingSaturday(): string {
  const daysLeft = 6 - parkNow().getDay()
  return dateOffset(daysLeft || 7)
}

const tagList = (list: unknown, defaults: string[] = []): string[] =>
  Array.isArray(list)
    ? [...new Set(list.filter((one) => typeof one === 'string').map(standardTag))]
    : defaults

const codeIn = <Code extends string>(table: Record<Code, string>, code: unknown, defaultCode: Code): Code =>
  fromTable<string>(table, code as string) ? (code as Code) : defaultCode

/** The last submitted form on this device. Invalid values are replaced by defaults. */
export function savedForm(): TripForm {
  const stored = storageGetJson<Partial<Record<keyof TripForm | 'days', unknown>>>(FORM_KEY) ?? {}
  const startDate = isDay(stored.startDate) ? stored.startDate : comingSaturday()
  const days = limitDays(Number(stored.days) || DEFAULT_DAYS)
  const endDate = isDay(stored.endDate) ? stored.endDate : moveDay(startDate, days - 1)
  return {
    destination: typeof stored.destination === 'string' ? stored.destination : '',
    startDate,
    endDate: correctEndDate(startDate, endDate),
    transport: codeIn(TRIP_TRANSPORTS, stored.transport, 'SELF_DRIVE'),
    mustVisit: tagList(stored.mustVisit, ['自然风光']),
    likeTags: tagList(stored.likeTags),
    budgetLevel: codeIn(BUDGET_LEVELS, stored.budgetLevel, 'COMFORT'),
    pace: codeIn(TRIP_PACES, stored.pace, 'NORMAL'),
  }
}

export const saveForm = (form: TripForm) =>
  storageSetJson(FORM_KEY, { ...form, destination: form.destination.trim(), days: dayCountOf(form) })

export function problemOf({ destination, startDate, endDate }: TripForm): Problems | undefined {
  if (!destination.trim()) return { destination: '请填写出行目的地' }
  if (!isDay(startDate)) return { startDate: '请选择出发日期' }
  if (!isDay(endDate)) return { endDate: '请选择结束日期' }
  return undefined
}

export const requestOf = (form: TripForm): TripRequest => ({
  destination: form.destination.trim(),
  startDate: form.startDate,
  days: dayCountOf(form),
  transport: form.transport,
  mustVisit: form.mustVisit,
  visitorKey: getVisitorKey(),
  preference: { budgetLevel: form.budgetLevel, pace: form.pace, likeTags: form.likeTags },
})
