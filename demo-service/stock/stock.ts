/*
 * Answers stock queries and lets staff set a quota by hand. Queries are turned into a filter and
 * summed by quotaOf, for one day or for each day of a calendar. Setting a quota checks the type,
 * the slot and the tickets already taken before it replaces the stored total, so later queries see
 * the new number at once.
 */
import { ALL_SLOTS, SALE_SLOTS } from '../../src/core/records/orders'
import { COUNTER_ROLES } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import { day, idIn, oneOf, withMessage, integer } from '../core/input'
import { refuse } from '../core/refusal'
import { scenicAreas } from '../scenic/scenicAreas'
import { ticketTypes } from '../tickets/ticketTypes'
import { quotaOf, setQuota, slotQuota, slotsOf, type QuotaFilter } from './quotas'

/** The value of `left` when there is no quota. */
const NOT_SET = -1

/**
 * Missing, non-numeric and zero type ids all become undefined, which quotaOf takes as all types.
 * An empty slot likewise means all slots.
 */
function filterOf(query: Record<string, string>): QuotaFilter {
  return {
    scenicId: Number(query.scenicId),
    ticketTypeId: Number(query.ticketTypeId) || undefined,
    date: query.date ?? '',
    slot: query.slot || undefined,
  }
}

function quota({ scope, query }: Call) {
  const filter = filterOf(query)
  // The rows cover every sale slot even when the query names one; the slot of the row overrides
  // that of the filter.
  const rows = SALE_SLOTS.map((slot) => ({ slot, ...quotaOf(scope, { ...filter, slot }) }))
  const sum = quotaOf(scope, filter)
  // A total of 0 gives -1 instead of 0 for `left`, so that a quota that was never set can be told
  // from one that is sold out.
  return {
    ...sum,
    left: sum.total ? sum.left : NOT_SET,
    slotMode: filter.slot ? 'exact' : 'aggregated',
    tip: filter.slot ? '' : '未指定时段，以下为各时段合计',
    /** For exchanges at the window, which offer only slots with a quota. */
    rows: rows.filter(({ total }) => total > 0),
  }
}

/**
 * The date of each day replaces the one from the query. Here `left` stays as quotaOf returns it,
 * without the -1 for a missing quota.
 */
const calendar = ({ scope, query }: Call) =>
  daysBetween(query.from ?? '', query.to ?? '').map((date) => ({
    date,
    ...quotaOf(scope, { ...filterOf(query), date }),
  }))

function configure({ scope, read }: Call): void {
  const { scenicId, ticketTypeId, date, slot, total } = read({
    scenicId: idIn(scenicAreas),
    ticketTypeId: idIn(ticketTypes),
    date: day,
    slot: oneOf([...SALE_SLOTS, ALL_SLOTS]),
    total: withMessage('配额不正确', integer()),
  })
  const type = ticketTypes(scope).get(ticketTypeId)
  if (type.scenicId !== scenicId) refuse('该票型不属于所选景区')
  if (type.stockMode === 'UNLIMITED') refuse(`「${type.name}」不限量，无需配置配额`)
  // Types without a limit were refused above, so only two modes reach this point, and the message
  // tells which kind of slot is expected.
  if (!slotsOf(type).includes(slot))
    refuse(
      `「${type.name}」${type.stockMode === 'SLOT' ? '分时段计数，请选择具体时段' : '按日计数，请选择 ALL'}`,
    )
  const { sold, reserved } = slotQuota(scope, type, date, slot)
  // With 30 tickets sold and 5 reserved, 34 is refused and 35 is accepted. This keeps `left` from
  // starting below zero.
  if (total < sold + reserved) refuse(`该时段已售出 ${sold + reserved} 张，配额不能更小`)
  // Replaces the total, unlike a release plan, which adds to it.
  setQuota(scope, ticketTypeId, date, slot, total)
}

export const stockArea: Area = {
  ...allow([...COUNTER_ROLES, 'menu:ticket:stock'], {
    'GET /api/v1/stock/quota': quota,
    'GET /api/v1/reserve/calendar': calendar,
  }),
  'POST /api/v1/stock/config': allow(['stock:quota:edit', 'ticket:type:edit'], configure),
}
