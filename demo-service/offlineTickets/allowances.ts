import type { OfflineQuota } from '../../src/core/records/offlineTickets'
import { records, type Scope } from '../core/world'
import { offlineRecords } from './offlineRecords'

/** How many tickets of a type a handheld may sell on a day without a network. */
interface Allowance {
  id: number
  deviceId: number
  ticketTypeId: number
  saleDate: string
  totalQty: number
}

type Place = Pick<Allowance, 'deviceId' | 'ticketTypeId' | 'saleDate'>

const HANDHELD = 5

const allowances = records<Allowance>('id', (scope) =>
  [
    { ticketTypeId: 1, totalQty: 30 },
    { ticketTypeId: 3, totalQty: 20 },
  ].map((one) => ({ deviceId: HANDHELD, saleDate: scope.day(), ...one })),
)

const isFor = (wanted: Place) => (one: Place) =>
  one.deviceId === wanted.deviceId &&
  one.ticketTypeId === wanted.ticketTypeId &&
  one.saleDate === wanted.saleDate

function quotaOf(scope: Scope, { totalQty, ...place }: Allowance): Required<OfflineQuota> {
  const usedQty = offlineRecords(scope)
    .where(({ state, sale }) => state === 'BOOKED' && !!sale && isFor(place)(sale))
    .reduce((sum, { sale }) => sum + sale!.qty, 0)
  return { ticketTypeId: place.ticketTypeId, totalQty, usedQty }
}

export const quotasToday = (scope: Scope, deviceId?: number): OfflineQuota[] =>
  allowances(scope)
    .where((one) => one.deviceId === deviceId && one.saleDate === scope.day())
    .map((one) => quotaOf(scope, one))

/** What is left of an allowance; without one there is no limit. */
export function allowanceLeft(scope: Scope, place: Place): number {
  const given = allowances(scope).where(isFor(place))[0]
  if (!given) return Infinity
  const { totalQty, usedQty } = quotaOf(scope, given)
  return Math.max(0, totalQty - usedQty)
}

export function assignAllowance(scope: Scope, { qty, add, ...place }: Place & { qty: number; add: boolean }) {
  const given = allowances(scope).where(isFor(place))[0] ?? allowances(scope).add({ ...place, totalQty: 0 })
  given.totalQty = add ? given.totalQty + qty : qty
  return { totalQty: given.totalQty, remainQty: allowanceLeft(scope, place) }
}
