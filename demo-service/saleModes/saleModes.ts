/*
 * Sets, removes and reads the sale modes of a scenic area by day. Each setting is stored under the
 * key that `keyOf` makes from area and date, and `saleModeOf` turns it into an answer, falling
 * back to COMMON for a day without one. Reading needs a sign-in, changes need the permission to
 * edit modes.
 */
import { SALE_MODES } from '../../src/core/records/saleModes'
import { allow, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import { day, id, idIn, arrayOf, oneOf, optional, withMessage, text } from '../core/input'
import { refuse } from '../core/refusal'
import { scenicAreas } from '../scenic/scenicAreas'
import { keyOf, saleModeOf, saleModes } from './saleModeCalendar'

const days = withMessage('请选择正确的日期', optional(arrayOf(day, 366), []))
const optionalDay = withMessage('请选择正确的日期', optional(day))

const setting = {
  scenicId: idIn(scenicAreas),
  mode: withMessage('请选择售票模式', oneOf(SALE_MODES)),
  remark: optional(text(200), ''),
  dates: days,
  from: optionalDay,
  to: optionalDay,
}

function set({ scope, read }: Call) {
  const { dates, from, to, ...mode } = read(setting)
  // A complete range wins over single dates. With only one end given, the range is ignored and
  // `dates` counts.
  const chosen = from && to ? daysBetween(from, to) : dates
  if (!chosen.length) refuse('请选择正确的日期')
  for (const date of chosen) {
    saleModes(scope).put({ ...mode, key: keyOf(mode.scenicId, date), date })
  }
  return { affected: chosen.length }
}

function remove({ scope, read }: Call) {
  const { scenicId, dates } = read({ scenicId: id, dates: days })
  // Days without a setting are dropped first, so they are neither removed nor counted.
  const keys = dates.map((date) => keyOf(scenicId, date)).filter((key) => saleModes(scope).find(key))
  for (const key of keys) saleModes(scope).remove(key)
  return { affected: keys.length }
}

/**
 * Returns only days with a setting. The hyphen after the month makes "2026-10" match "2026-10-01"
 * by its whole month part.
 */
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
