/*
 * Keeps how many tickets each handheld may sell offline on a day and works out how many are left.
 * Only the total is stored. The used quantity is summed from the booked offline sales whenever it
 * is needed, so no counter has to be kept in step. `keyOf` turns a record into device, ticket type
 * and day, and `isFor` compares such keys.
 */
import { formatDate } from '../../src/core/lib/dates'
import type { OfflineQuota, OfflineSale } from '../../src/core/records/offlineTickets'
import { records, type Scope } from '../core/world'
import { offlineRecords, type OfflineRecord } from './offlineRecords'

/** How many tickets of a type a handheld may sell offline on a day. */
interface Allowance {
  id: number
  deviceId: number
  ticketTypeId: number
  saleDate: string
  totalQty: number
}

type AllowanceKey = Pick<Allowance, 'deviceId' | 'ticketTypeId' | 'saleDate'>

const HANDHELD = 5

const allowances = records<Allowance>('id', (scope) =>
  [
    { ticketTypeId: 1, totalQty: 30 },
    { ticketTypeId: 3, totalQty: 20 },
  ].map((one) => ({ deviceId: HANDHELD, saleDate: scope.day(), ...one })),
)

const isFor = (key: AllowanceKey) => (one: AllowanceKey) =>
  one.deviceId === key.deviceId && one.ticketTypeId === key.ticketTypeId && one.saleDate === key.saleDate

/** The allowance that a record counts against. There is none for checks, so they get ticket type 0. */
const keyOf = ({ tx, deviceId, time }: OfflineRecord): AllowanceKey => ({
  deviceId,
  ticketTypeId: tx.txType === 'SELL' ? Number(tx.ticketTypeId) : 0,
  saleDate: formatDate(time),
})

function quotaOf(scope: Scope, { totalQty, ...key }: Allowance): Required<OfflineQuota> {
  // Records in other states use up nothing. The cast relies on checks having ticket type 0, which
  // matches no allowance for a real type.
  const usedQty = offlineRecords(scope)
    .where((record) => record.state === 'BOOKED' && isFor(key)(keyOf(record)))
    .reduce((sum, { tx }) => sum + (tx as OfflineSale).qty, 0)
  return { ticketTypeId: key.ticketTypeId, totalQty, usedQty }
}

/**
 * Without a device the list is empty.
 */
export const quotasToday = (scope: Scope, deviceId?: number): OfflineQuota[] =>
  allowances(scope)
    .where((one) => one.deviceId === deviceId && one.saleDate === scope.day())
    .map((one) => quotaOf(scope, one))

function leftOf(scope: Scope, allowance: Allowance): number {
  const { totalQty, usedQty } = quotaOf(scope, allowance)
  // Sales can exceed the total, since approved records skip the limit and the total can be lowered
  // later. With 20 allowed and 23 sold, 0 are left.
  return Math.max(0, totalQty - usedQty)
}

/** How many tickets may still be sold offline. Without an allowance there is no limit. */
export function allowanceFor(scope: Scope, record: OfflineRecord): number {
  const allowance = allowances(scope).where(isFor(keyOf(record)))[0]
  // With `Infinity`, a comparison such as `left < qty` never refuses the sale.
  return allowance ? leftOf(scope, allowance) : Infinity
}

export function assignAllowance(
  scope: Scope,
  { qty, add, ...key }: AllowanceKey & { qty: number; add: boolean },
) {
  const allowance = allowances(scope).where(isFor(key))[0] ?? allowances(scope).add({ ...key, totalQty: 0 })
  // Starting from 30, a `qty` of 10 gives 40 when added and 10 when set.
  allowance.totalQty = add ? allowance.totalQty + qty : qty
  return { totalQty: allowance.totalQty, remainQty: leftOf(scope, allowance) }
}
