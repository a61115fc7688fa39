import { dateOffset, formatDate, parkNow } from '@/core/lib/dates'
import { isDay, moveDay } from '@/core/lib/calendar'
import { getVisitorKey, storageGet, storageGetJson, storageSetJson } from '@/core/lib/storage'
import { fromTable } from '@/core/records/common'
import {
  BUDGET_LEVELS,
  MOST_TRIP_DAYS,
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

const KEPT_FORM = 'tp_trip_pref'
const KEPT_INTERESTS = 'tp_trip_interests'
const USUAL_DAYS = 3

/** Words that people use for one of the choices. */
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
const usualWord = (word: string): string => SYNONYMS.get(word.trim()) ?? word.trim()

/** What was chosen, in the words of the options that are there now; what they don't know stays. */
export const inWordsOf = (options: readonly string[], chosen: string[]): string[] => [
  ...new Set(
    chosen.map((word) =>
      !options.includes(word) && options.includes(usualWord(word)) ? usualWord(word) : word,
    ),
  ),
]

/** The interests that somebody wrote down, as far as they are among the options. */
export const likesIn = (interests: string, options: readonly string[], most: number): string[] =>
  [...new Set(interests.split(/[,，、/\s]+/).map(usualWord))]
    .filter((word) => options.includes(word))
    .slice(0, most)

export const keptInterests = () => storageGet(KEPT_INTERESTS)

/** Both days count; 0 when one of them is missing. */
const spanOf = (from: string, to: string): number =>
  isDay(from) && isDay(to) ? Math.round((Date.parse(to) - Date.parse(from)) / 86_400_000) + 1 : 0

const possibleDays = (days: number) => Math.min(MOST_TRIP_DAYS, Math.max(1, Math.round(days)))

export const dayCountOf = ({ startDate, endDate }: TripForm): number =>
  possibleDays(spanOf(startDate, endDate))

/** The end that fits a start: the same, unless the trip would run backwards or too long. */
export function endFor(startDate: string, endDate: string): string {
  if (!isDay(startDate)) return endDate
  if (!isDay(endDate) || endDate < startDate) return moveDay(startDate, 1)
  const latest = moveDay(startDate, MOST_TRIP_DAYS - 1)
  return endDate > latest ? latest : endDate
}

/** The days that can be chosen. An end that has passed limits no start, or there would be none to choose. */
export function limitsFor({ startDate, endDate }: TripForm) {
  const today = formatDate()
  const ends = isDay(endDate) && endDate >= today
  const earliest = ends ? moveDay(endDate, 1 - MOST_TRIP_DAYS) : today
  return {
    start: { min: earliest > today ? earliest : today, max: ends ? endDate : undefined },
    end: isDay(startDate) ? { min: startDate, max: moveDay(startDate, MOST_TRIP_DAYS - 1) } : {},
  }
}

/** Today being one, it is the next. */
const comingSaturday = () => dateOffset((6 - parkNow().getDay() + 7) % 7 || 7)

const wordsIn = (list: unknown, otherwise: string[] = []): string[] =>
  Array.isArray(list) ? [...new Set(list.filter((one) => typeof one === 'string').map(usualWord))] : otherwise

const codeIn = <Code extends string>(table: Record<Code, string>, code: unknown, usual: Code): Code =>
  fromTable<string>(table, code as string) ? (code as Code) : usual

/** The form as it was last planned with on this device. */
export function keptForm(): TripForm {
  const kept = storageGetJson<Partial<Record<keyof TripForm | 'days', unknown>>>(KEPT_FORM) ?? {}
  const startDate = isDay(kept.startDate) ? kept.startDate : comingSaturday()
  const days = possibleDays(Number(kept.days) || USUAL_DAYS)
  const endDate = isDay(kept.endDate) ? kept.endDate : moveDay(startDate, days - 1)
  return {
    destination: typeof kept.destination === 'string' ? kept.destination : '',
    startDate,
    endDate: endFor(startDate, endDate),
    transport: codeIn(TRIP_TRANSPORTS, kept.transport, 'SELF_DRIVE'),
    mustVisit: wordsIn(kept.mustVisit, ['自然风光']),
    likeTags: wordsIn(kept.likeTags),
    budgetLevel: codeIn(BUDGET_LEVELS, kept.budgetLevel, 'COMFORT'),
    pace: codeIn(TRIP_PACES, kept.pace, 'NORMAL'),
  }
}

export const keepForm = (form: TripForm) =>
  storageSetJson(KEPT_FORM, { ...form, destination: form.destination.trim(), days: dayCountOf(form) })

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
