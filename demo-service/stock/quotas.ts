import { clockTime, formatDate } from '../../src/core/lib/dates'
import { ALL_SLOTS, SALE_SLOTS } from '../../src/core/records/orders'
import { refuse } from '../core/refusal'
import { perScope, type Scope } from '../core/world'
import { orderBook } from '../orders/orderBook'
import { ticketTypes, type TypeRecord } from '../tickets/ticketTypes'

/** The remaining stock that is shown for types without a limit. */
const UNLIMITED_LEFT = 99_999
const SEEDED_SLOT_QUOTA = 400
const SEEDED_DAY_QUOTA = 600

export interface QuotaFilter {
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

/** Quotas that were set explicitly. The demo tenant has default quotas for all other days. */
const explicitQuotas = perScope(
  // One evening with a low quota, so that the list of low stock isn't empty.
  (scope) => new Map(scope.isSeeded ? [[keyOf(6, scope.day(2), ALL_SLOTS), 240]] : []),
)

const keyOf = (typeId: number, date: string, slot: string) => `${typeId} ${date} ${slot}`

/** The slots in which a type is counted: its entry slots, the whole day, or none. */
export function slotsOf({ stockMode }: TypeRecord): readonly string[] {
  if (stockMode === 'SLOT') return SALE_SLOTS
  return stockMode === 'DAILY' ? [ALL_SLOTS] : []
}

/**
 * The slots of a day that can still be sold at a time. The last slot is sold all day, because the gate checks only
 * the date.
 */
export function openSlots(type: TypeRecord, date: string, time: number): readonly string[] {
  const slots = slotsOf(type)
  if (date !== formatDate(time)) return slots
  const clock = clockTime(new Date(time))
  return slots.filter((slot) => slot === slots.at(-1) || clock < slot.slice(-'12:00'.length))
}

export function setQuota(scope: Scope, typeId: number, date: string, slot: string, total: number): void {
  explicitQuotas(scope).set(keyOf(typeId, date, slot), total)
}

function totalOf(scope: Scope, type: TypeRecord, date: string, slot: string): number {
  const explicitTotal = explicitQuotas(scope).get(keyOf(type.ticketTypeId, date, slot))
  if (explicitTotal !== undefined) return explicitTotal
  if (!scope.isSeeded || !slotsOf(type).includes(slot)) return 0
  return slot === ALL_SLOTS ? SEEDED_DAY_QUOTA : SEEDED_SLOT_QUOTA
}

/** The quota of a ticket type in one slot. Sold and reserved tickets are counted from the orders. */
export function slotQuota(scope: Scope, type: TypeRecord, date: string, slot: string): Quota {
  const total = totalOf(scope, type, date, slot)
  const { sold, reserved } = orderBook(scope).ticketCounts(
    type.ticketTypeId,
    date,
    slot === ALL_SLOTS ? '' : slot,
  )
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

/** The quota of an area on a day: the sum of all slots without a slot, and of all types without a type. */
export function quotaOf(scope: Scope, { scenicId, ticketTypeId, date, slot }: QuotaFilter): Quota {
  const types = ticketTypes(scope).where(
    (type) => type.scenicId === scenicId && (!ticketTypeId || type.ticketTypeId === ticketTypeId),
  )
  return sum(
    types.flatMap((type) => (slot ? [slot] : slotsOf(type)).map((one) => slotQuota(scope, type, date, one))),
  )
}

/** How many tickets of a type can still be sold on a day, in one slot or in all. */
export function leftOf(scope: Scope, type: TypeRecord, date: string, slot?: string): number {
  if (type.stockMode === 'UNLIMITED') return UNLIMITED_LEFT
  const open = openSlots(type, date, scope.now())
  const slots = type.stockMode === 'SLOT' && slot ? open.filter((one) => one === slot) : open
  return Math.max(0, sum(slots.map((one) => slotQuota(scope, type, date, one))).left)
}

/** Returns the slot of an order: the requested one, else the first one with enough tickets. */
export function findSlot(
  scope: Scope,
  type: TypeRecord,
  { date, qty, slot: requestedSlot, time }: { date: string; qty: number; slot?: string; time: number },
): string {
  if (type.stockMode !== 'SLOT') {
    if (leftOf(scope, type, date) < qty) refuse(`「${type.name}」${date} 余票不足`)
    return ''
  }
  const open = openSlots(type, date, time)
  const hasEnded = !!requestedSlot && slotsOf(type).includes(requestedSlot) && !open.includes(requestedSlot)
  if (hasEnded) {
    refuse(`入园时段 ${requestedSlot} 已结束，请选择其他时段`)
  }
  const slots = requestedSlot ? [requestedSlot] : open
  return (
    slots.find((slot) => slotQuota(scope, type, date, slot).left >= qty) ??
    refuse(`「${type.name}」${date} ${requestedSlot ?? ''}余票不足`)
  )
}
