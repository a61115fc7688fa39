import { SALE_MODES, type SaleMode, type SaleModeDay } from '../../src/core/records/saleModes'
import { allow, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import { day, id, idIn, many, oneOf, optional, saying, text } from '../core/input'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { scenicAreas } from '../scenic/scenicAreas'

interface SaleModeRecord {
  /** Area and date. */
  key: string
  scenicId: number
  date: string
  mode: SaleMode
  remark: string
}

const SEEDED_DAYS = 180

/** Month and day as one number: 1001 is the first of October. */
const SOLAR_HOLIDAYS = [
  { from: 101, to: 103, remark: '元旦假期预约制' },
  { from: 404, to: 406, remark: '清明假期预约制' },
  { from: 501, to: 505, remark: '劳动节假期预约制' },
  { from: 1001, to: 1007, remark: '国庆假期预约制' },
]
const LUNAR_HOLIDAYS = [
  { from: 1229, to: 1230, remark: '春节假期预约制' },
  { from: 101, to: 106, remark: '春节假期预约制' },
  { from: 505, to: 505, remark: '端午假期预约制' },
  { from: 815, to: 815, remark: '中秋假期预约制' },
]
const lunarDay = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric' })

function holidayOn(day: string): string | undefined {
  const solar = Number(day.slice(5).replace('-', ''))
  // A leap month reads "6bis" and has no holidays.
  const [month, date] = lunarDay
    .format(new Date(`${day}T12:00:00`))
    .split('/')
    .map(Number)
  const lunar = month! * 100 + date!
  const found =
    SOLAR_HOLIDAYS.find(({ from, to }) => from <= solar && solar <= to) ??
    LUNAR_HOLIDAYS.find(({ from, to }) => from <= lunar && lunar <= to)
  return found?.remark
}

const keyOf = (scenicId: unknown, date: string) => `${scenicId} ${date}`

/** The coming holidays are sold by reservation. Today is left alone, so that it sells alike on every day of the year. */
export const saleModes = records<SaleModeRecord>('key', (scope) =>
  Array.from({ length: SEEDED_DAYS }, (_, i) => scope.day(i + 1)).flatMap((date) => {
    const remark = holidayOn(date)
    return remark ? [{ key: keyOf(1, date), scenicId: 1, date, mode: 'REALNAME' as const, remark }] : []
  }),
)

/** How an area sells on a date, and how many tickets one certificate may buy for it. */
export function saleModeOf(scope: Scope, scenicId: number | string, date: string): SaleModeDay {
  const own = saleModes(scope).find(keyOf(scenicId, date))
  const mode = own?.mode ?? 'COMMON'
  const { name, perCertLimit } = SALE_MODES[mode]
  return { date, mode, modeDesc: name, perCertLimit, remark: own?.remark ?? '', configured: !!own }
}

const days = saying('请选择正确的日期', optional(many(day, 366), []))
const edge = saying('请选择正确的日期', optional(day))

const setting = {
  scenicId: idIn(scenicAreas),
  mode: saying('请选择售票模式', oneOf(SALE_MODES)),
  remark: optional(text(200), ''),
  dates: days,
  from: edge,
  to: edge,
}

function set({ scope, read }: Call) {
  const { dates, from, to, ...mode } = read(setting)
  const chosen = from && to ? daysBetween(from, to) : dates
  if (!chosen.length) refuse('请选择正确的日期')
  for (const date of chosen) {
    saleModes(scope).put({ ...mode, key: keyOf(mode.scenicId, date), date })
  }
  return { affected: chosen.length }
}

function remove({ scope, read }: Call) {
  const { scenicId, dates } = read({ scenicId: id, dates: days })
  const own = dates.map((date) => keyOf(scenicId, date)).filter((key) => saleModes(scope).find(key))
  for (const key of own) saleModes(scope).remove(key)
  return { affected: own.length }
}

const calendar = ({ scope, query }: Call) =>
  saleModes(scope)
    .where(({ scenicId, date }) => String(scenicId) === query.scenicId && date.startsWith(`${query.month}-`))
    .map(({ scenicId, date }) => saleModeOf(scope, scenicId, date))

export const saleModeArea: Area = {
  ...signedIn({
    'GET /api/v1/sale-mode/calendar': calendar,
    'GET /api/v1/sale-mode/current': ({ scope, query }) =>
      saleModeOf(scope, query.scenicId ?? '', query.date || scope.day()),
  }),
  ...allow('ticket:mode:edit', {
    'POST /api/v1/sale-mode/set': set,
    'POST /api/v1/sale-mode/remove': remove,
  }),
}
