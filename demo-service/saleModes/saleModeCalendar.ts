import { SALE_MODES, type SaleMode, type SaleModeDay } from '../../src/core/records/saleModes'
import { records, type Scope } from '../core/world'

interface SaleModeRecord {
  /** Made by `keyOf` from area and date. */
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
  // A leap month is formatted as "6bis", which becomes NaN and matches no holiday.
  const [month, date] = lunarDay
    .format(new Date(`${day}T12:00:00`))
    .split('/')
    .map(Number)
  const lunar = month! * 100 + date!
  const holiday =
    SOLAR_HOLIDAYS.find(({ from, to }) => from <= solar && solar <= to) ??
    LUNAR_HOLIDAYS.find(({ from, to }) => from <= lunar && lunar <= to)
  return holiday?.remark
}

export const keyOf = (scenicId: unknown, date: string) => `${scenicId} ${date}`

/**
 * Coming holidays are real-name days. Today never is one, so that sales work alike on every day of the year.
 */
export const saleModes = records<SaleModeRecord>('key', (scope) =>
  Array.from({ length: SEEDED_DAYS }, (_, index) => scope.day(index + 1)).flatMap((date) => {
    const remark = holidayOn(date)
    return remark ? [{ key: keyOf(1, date), scenicId: 1, date, mode: 'REALNAME' as const, remark }] : []
  }),
)

/** The sale mode of a scenic area on a date, with the number of tickets that one ID number may buy. */
export function saleModeOf(scope: Scope, scenicId: number | string, date: string): SaleModeDay {
  const setting = saleModes(scope).find(keyOf(scenicId, date))
  const mode = setting?.mode ?? 'COMMON'
  const { name, perCertLimit } = SALE_MODES[mode]
  return { date, mode, modeDesc: name, perCertLimit, remark: setting?.remark ?? '', configured: !!setting }
}
