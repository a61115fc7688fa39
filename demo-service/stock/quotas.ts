import { clockTime, formatDate } from '../../src/core/lib/dates'
import { ALL_SLOTS, SALE_SLOTS } from '../../src/core/records/orders'
import { refuse } from '../core/refusal'
import { remembered, type Scope } from '../core/world'
import { orderBook } from '../orders/orderBook'
import { ticketTypes, type TypeRecord } from '../tickets/ticketTypes'

/** Types without a limit show a large rest. */
const UNLIMITED_LEFT = 99_999
const SEEDED_SLOT_QUOTA = 400
const SEEDED_DAY_QUOTA = 600

export interface Place {
  scenicId: number
  ticketTypeId?: number
  date: string
  slot?: string
}

export interface Quota {
  total: number
  sold: number
  reserved: number
  left: number
}

/** The quotas that somebody set; the demo tenant has usual ones for every other day. */
const setQuotas = remembered(
  // One evening with few places, so that the low-stock list has something to show.
  (scope) => new Map(scope.seeded ? [[keyOf(6, scope.day(2), ALL_SLOTS), 240]] : []),
)

const keyOf = (typeId: number, date: string, slot: string) => `${typeId} ${date} ${slot}`

/** The slots in which a type is counted: its entry slots, the whole day, or none. */
export const slotsOf = ({ stockMode }: TypeRecord): readonly string[] =>
  stockMode === 'SLOT' ? SALE_SLOTS : stockMode === 'DAILY' ? [ALL_SLOTS] : []

/**
 * The slots of a day in which somebody can still come who buys at this time. The last one stays open: the gate
 * admits by the day, and closes it.
 */
export function openSlots(type: TypeRecord, date: string, time: number): readonly string[] {
  const slots = slotsOf(type)
  if (date !== formatDate(time)) return slots
  const clock = clockTime(new Date(time))
  return slots.filter((slot) => slot === slots.at(-1) || clock < slot.slice(-'12:00'.length))
}

export function setQuota(scope: Scope, typeId: number, date: string, slot: string, total: number): void {
  setQuotas(scope).set(keyOf(typeId, date, slot), total)
}

function totalOf(scope: Scope, type: TypeRecord, date: string, slot: string): number {
  const set = setQuotas(scope).get(keyOf(type.ticketTypeId, date, slot))
  if (set !== undefined) return set
  if (!scope.seeded || !slotsOf(type).includes(slot)) return 0
  return slot === ALL_SLOTS ? SEEDED_DAY_QUOTA : SEEDED_SLOT_QUOTA
}

/** One type's quota in one slot; sold and held are counted from the orders. */
export function slotQuota(scope: Scope, type: TypeRecord, date: string, slot: string): Quota {
  const total = totalOf(scope, type, date, slot)
  const { sold, reserved } = orderBook(scope).taken(type.ticketTypeId, date, slot === ALL_SLOTS ? '' : slot)
  return { total, sold, reserved, left: total - sold - reserved }
}

const sum = (quotas: Quota[]): Quota =>
  quotas.reduce(
    (all, one) => ({
      total: all.total + one.total,
      sold: all.sold + one.sold,
      reserved: all.reserved + one.reserved,
      left: all.left + one.left,
    }),
    { total: 0, sold: 0, reserved: 0, left: 0 },
  )

/** The quota of a place; without a slot the sum over slots, without a type over the area's types. */
export function quotaOf(scope: Scope, { scenicId, ticketTypeId, date, slot }: Place): Quota {
  const types = ticketTypes(scope).where(
    (type) => type.scenicId === scenicId && (!ticketTypeId || type.ticketTypeId === ticketTypeId),
  )
  return sum(
    types.flatMap((type) => (slot ? [slot] : slotsOf(type)).map((one) => slotQuota(scope, type, date, one))),
  )
}

/** What can still be sold of a type on a day, in one slot or in any. */
export function leftOf(scope: Scope, type: TypeRecord, date: string, slot?: string): number {
  if (type.stockMode === 'UNLIMITED') return UNLIMITED_LEFT
  const open = openSlots(type, date, scope.now())
  const slots = type.stockMode === 'SLOT' && slot ? open.filter((one) => one === slot) : open
  return Math.max(0, sum(slots.map((one) => slotQuota(scope, type, date, one))).left)
}

/** Chooses where an order takes its tickets: the slot asked for, else the first with enough left. */
export function findSlot(
  scope: Scope,
  type: TypeRecord,
  { date, qty, slot: wanted, time }: { date: string; qty: number; slot?: string; time: number },
): string {
  if (type.stockMode !== 'SLOT') {
    if (leftOf(scope, type, date) < qty) refuse(`「${type.name}」${date} 余票不足`)
    return ''
  }
  const open = openSlots(type, date, time)
  if (wanted && slotsOf(type).includes(wanted) && !open.includes(wanted)) {
    refuse(`入园时段 ${wanted} 已结束，请选择其他时段`)
  }
  const slots = wanted ? [wanted] : open
  return (
    slots.find((slot) => slotQuota(scope, type, date, slot).left >= qty) ??
    refuse(`「${type.name}」${date} ${wanted ?? ''}余票不足`)
  )
}
