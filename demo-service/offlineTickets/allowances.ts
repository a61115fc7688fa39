import { formatDate } from '../../src/core/lib/dates'
import type { OfflineQuota, OfflineSale } from '../../src/core/records/offlineTickets'
import { records, type Scope } from '../core/world'
import { offlineRecords, type OfflineRecord } from './offlineRecords'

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

/** A sale counts against its device and day; a check against nothing. */
const placeOf = ({ tx, deviceId, time }: OfflineRecord): Place => ({
  deviceId,
  ticketTypeId: tx.txType === 'SELL' ? Number(tx.ticketTypeId) : 0,
  saleDate: formatDate(time),
})

function quotaOf(scope: Scope, { totalQty, ...place }: Allowance): Required<OfflineQuota> {
  const usedQty = offlineRecords(scope)
    .where((record) => record.state === 'BOOKED' && isFor(place)(placeOf(record)))
    .reduce((sum, { tx }) => sum + (tx as OfflineSale).qty, 0)
  return { ticketTypeId: place.ticketTypeId, totalQty, usedQty }
}

export const quotasToday = (scope: Scope, deviceId?: number): OfflineQuota[] =>
  allowances(scope)
    .where((one) => one.deviceId === deviceId && one.saleDate === scope.day())
    .map((one) => quotaOf(scope, one))

function leftOf(scope: Scope, given: Allowance): number {
  const { totalQty, usedQty } = quotaOf(scope, given)
  return Math.max(0, totalQty - usedQty)
}

/** What is left for a sale; without an allowance there is no limit. */
export function allowanceFor(scope: Scope, record: OfflineRecord): number {
  const given = allowances(scope).where(isFor(placeOf(record)))[0]
  return given ? leftOf(scope, given) : Infinity
}

export function assignAllowance(scope: Scope, { qty, add, ...place }: Place & { qty: number; add: boolean }) {
  const given = allowances(scope).where(isFor(place))[0] ?? allowances(scope).add({ ...place, totalQty: 0 })
  given.totalQty = add ? given.totalQty + qty : qty
  return { totalQty: given.totalQty, remainQty: leftOf(scope, given) }
}
