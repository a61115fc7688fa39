import { ALL_SLOTS, SALE_SLOTS } from '../../src/core/records/orders'
import { COUNTER } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import { day, idIn, oneOf, saying, whole } from '../core/input'
import { refuse } from '../core/refusal'
import { scenicAreas } from '../scenic/scenicAreas'
import { ticketTypes } from '../tickets/ticketTypes'
import { quotaOf, setQuota, slotQuota, slotsOf, type Place } from './quotas'

/** What is "left" where nobody has set a quota. */
const NOT_SET = -1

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
  const sum = quotaOf(scope, place)
  return {
    ...sum,
    left: sum.total ? sum.left : NOT_SET,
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
  const { scenicId, ticketTypeId, date, slot, total } = read({
    scenicId: idIn(scenicAreas),
    ticketTypeId: idIn(ticketTypes),
    date: day,
    slot: oneOf([...SALE_SLOTS, ALL_SLOTS]),
    total: saying('配额不正确', whole()),
  })
  const type = ticketTypes(scope).get(ticketTypeId)
  if (type.scenicId !== scenicId) refuse('该票型不属于所选景区')
  if (type.stockMode === 'UNLIMITED') refuse(`「${type.name}」不限量，无需配置配额`)
  if (!slotsOf(type).includes(slot))
    refuse(
      `「${type.name}」${type.stockMode === 'SLOT' ? '分时段计数，请选择具体时段' : '按日计数，请选择 ALL'}`,
    )
  const { sold, reserved } = slotQuota(scope, type, date, slot)
  if (total < sold + reserved) refuse(`该时段已售出 ${sold + reserved} 张，配额不能更小`)
  setQuota(scope, ticketTypeId, date, slot, total)
}

export const stockArea: Area = {
  ...allow([...COUNTER, 'menu:ticket:stock'], {
    'GET /api/v1/stock/quota': quota,
    'GET /api/v1/reserve/calendar': calendar,
  }),
  'POST /api/v1/stock/config': allow(['stock:quota:edit', 'ticket:type:edit'], configure),
}
