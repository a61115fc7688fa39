/* What a real-name booking must pass before its order is placed: in this order, whoever asks. */
import { group, many, whole, day, id, optional } from '../core/input'
import type { Call } from '../core/call'
import { refuse } from '../core/refusal'
import { holdOf } from '../orders/ticketSales'
import { checkTravellers, traveller, travellers } from './travellerBook'

/** How many travellers may go; refuses with the first thing that is wrong. */
export function checkBooking(call: Call): number {
  const { scope, input } = call
  const { qty, date, projectId } = call.read({ qty: whole(1, 10), date: day, projectId: optional(id) })
  const given = Array.isArray(input.passengers) ? input.passengers.length : 0
  if (given !== qty) refuse(`购票 ${qty} 张，实名出行人 ${given} 位，人数须一致`)

  const { passengers } = call.read({ passengers: many(group(traveller)) })
  const registered = travellers(scope).where(({ guardian }) => !!guardian)
  const named = passengers.map((one) => ({
    ...one,
    guardian: one.guardian || (registered.find(({ certNo }) => certNo === one.certNo)?.guardian ?? ''),
  }))
  checkTravellers(named, scope.day())

  for (const { certNo } of projectId ? named : []) {
    const { remain, limit } = holdOf(scope, certNo, date)
    if (!remain) refuse(`证件尾号 ${certNo.slice(-4)} 在 ${date} 最多可购 ${limit} 张，已达上限`)
  }
  return named.length
}
