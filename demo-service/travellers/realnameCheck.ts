/* What a real-name booking must pass before its order is placed: in this order, whoever asks. */
import { SALE_MODES } from '../../src/core/records/saleModes'
import type { Call } from '../core/call'
import { group, many } from '../core/input'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { timesNamed } from '../ec/appointments/appointmentBook'
import { holdOf } from '../orders/ticketSales'
import { checkTravellers, traveller, travellers, type GivenTraveller } from './travellerBook'

interface NamedBooking {
  qty: number
  date: string
  /** As they came. */
  passengers: unknown
  /** Whether the day's limit of each person counts. */
  limited: boolean
}

/** The travellers, if they may go; refuses with the first thing that is wrong. */
export function checkBooking(call: Call, { qty, date, passengers, limited }: NamedBooking): GivenTraveller[] {
  const { scope } = call
  const given = Array.isArray(passengers) ? passengers.length : 0
  if (given !== qty) refuse(`预约 ${qty} 人，实名出行人 ${given} 位，人数须一致`)

  const registered = travellers(scope).where(({ guardian }) => !!guardian)
  const named = many(group(traveller))(passengers, 'passengers', call).map((one) => ({
    ...one,
    guardian: one.guardian || (registered.find(({ certNo }) => certNo === one.certNo)?.guardian ?? ''),
  }))
  checkTravellers(named, scope.day())
  if (limited) for (const { certNo } of named) checkLimit(scope, certNo, date)
  return named
}

/**
 * Tickets and appointments of a day count together. A reservation day sells one ticket to a person; held to
 * that limit, whoever has a ticket could book nothing more.
 */
function checkLimit(scope: Scope, certNo: string, date: string): void {
  const limit = SALE_MODES.COMMON.perCertLimit
  if (holdOf(scope, certNo, date).heldCount + timesNamed(scope, certNo, date) >= limit) {
    refuse(`证件尾号 ${certNo.slice(-4)} 在 ${date} 的购票与预约合计已达 ${limit} 次上限`)
  }
}
