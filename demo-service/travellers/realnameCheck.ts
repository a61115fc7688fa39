/* The checks of a real-name booking, which must pass before its order is created. */
import { SALE_MODES } from '../../src/core/records/saleModes'
import type { Call } from '../core/call'
import { objectOf, arrayOf } from '../core/input'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { appointmentCount } from '../ec/appointments/appointmentBook'
import { purchaseLimitOf } from '../orders/ticketSales'
import { checkTravellers, traveller, travellers, type TravellerFields } from './travellerBook'

interface NamedBooking {
  qty: number
  date: string
  /** The travellers as sent by the client, not checked yet. */
  passengers: unknown
  /** Whether to check the daily limit of each person. */
  limited: boolean
}

/** Returns the checked travellers, or refuses the booking with the first problem. */
export function checkBooking(
  call: Call,
  { qty, date, passengers, limited }: NamedBooking,
): TravellerFields[] {
  const { scope } = call
  const travellerCount = Array.isArray(passengers) ? passengers.length : 0
  if (travellerCount !== qty) refuse(`预约 ${qty} 人，实名出行人 ${travellerCount} 位，人数须一致`)

  const registered = travellers(scope).where(({ guardian }) => !!guardian)
  const checked = arrayOf(objectOf(traveller))(passengers, 'passengers', call).map((one) => ({
    ...one,
    guardian: one.guardian || (registered.find(({ certNo }) => certNo === one.certNo)?.guardian ?? ''),
  }))
  checkTravellers(checked, scope.day())
  if (limited) for (const { certNo } of checked) checkLimit(scope, certNo, date)
  return checked
}

/**
 * Tickets and appointments of a day count together, always against the normal limit. On a real-name day the limit
 * is one ticket for each person, so a visitor with a ticket couldn't make any appointment.
 */
function checkLimit(scope: Scope, certNo: string, date: string): void {
  const limit = SALE_MODES.COMMON.perCertLimit
  if (purchaseLimitOf(scope, certNo, date).heldCount + appointmentCount(scope, certNo, date) >= limit) {
    refuse(`证件尾号 ${certNo.slice(-4)} 在 ${date} 的购票与预约合计已达 ${limit} 次上限`)
  }
}
