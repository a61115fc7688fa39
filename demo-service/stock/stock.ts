import { ALL_SLOTS, SALE_SLOTS } from '../../src/core/records/orders'
import { COUNTER } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import { day, idIn, oneOf, saying, whole } from '../core/input'
import { refuse } from '../core/refusal'
import { ticketTypes } from '../tickets/ticketTypes'
import { quotaOf, setQuota, slotQuota, type Place } from './quotas'

function placeOf(query: Record<string, string>): Place {
  return {
    scenicId: Number(query.scenicId),
    ticketTypeId: Number(query.ticketTypeId) || undefined,
    date: query.date ?? '',
    slot: query.slot || undefined,
  }
}

function quota({ scope, query }: Call) {
  const place = placeOf(query)
  const rows = SALE_SLOTS.map((slot) => ({ slot, ...quotaOf(scope, { ...place, slot }) }))
  return {
    ...quotaOf(scope, place),
    slotMode: place.slot ? 'exact' : 'aggregated',
    tip: place.slot ? '' : '未指定时段，以下为各时段合计',
    /** For the exchange at the window, which chooses among the slots that have a quota. */
    rows: rows.filter(({ total }) => total > 0),
  }
}

const calendar = ({ scope, query }: Call) =>
  daysBetween(query.from ?? '', query.to ?? '').map((date) => ({
    date,
    ...quotaOf(scope, { ...placeOf(query), date }),
  }))

function configure({ scope, read }: Call): void {
  const { ticketTypeId, date, slot, total } = read({
    ticketTypeId: idIn(ticketTypes),
    date: day,
    slot: oneOf([...SALE_SLOTS, ALL_SLOTS]),
    total: saying('配额不正确', whole()),
  })
  const { sold, reserved } = slotQuota(scope, ticketTypes(scope).get(ticketTypeId), date, slot)
  if (total < sold + reserved) refuse(`该时段已售出 ${sold + reserved} 张，配额不能更小`)
  setQuota(scope, ticketTypeId, date, slot, total)
}

export const stockArea: Area = {
  ...allow(COUNTER, {
    'GET /api/v1/stock/quota': quota,
    'GET /api/v1/reserve/calendar': calendar,
  }),
  'POST /api/v1/stock/config': allow(['stock:quota:edit', 'ticket:type:edit'], configure),
}
