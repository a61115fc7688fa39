import { formatDate } from '@/core/lib/dates'
import { SALE_SLOTS } from '@/core/records/orders'
import type { ReleasePlan, ReleasePlanRequest } from '@/core/records/stock'

export interface ReleasePlanForm {
  ticketTypeId?: number
  days: [from: string, to: string]
  releaseTime: string
  qtyPerDay?: number
  slots: string[]
  /** Codes in the order of selection. */
  channels: string[]
  /** By channel code. Deselected channels keep their quantity for the next selection. */
  quantities: Record<string, number | undefined>
  autoFill: boolean
  remark: string
}

export const newForm = (): ReleasePlanForm => ({
  days: [formatDate(), formatDate()],
  releaseTime: '08:00',
  qtyPerDay: 1200,
  slots: [...SALE_SLOTS],
  channels: [],
  quantities: {},
  autoFill: true,
  remark: '',
})

export const channelSum = ({ channels, quantities }: ReleasePlanForm) =>
  channels.reduce((sum, code) => sum + (quantities[code] ?? 0), 0)

/** Splits the daily quantity evenly over the selected channels. The first ones get the remainder. */
export function splitEvenly({ channels, quantities, qtyPerDay }: ReleasePlanForm): void {
  if (!qtyPerDay || !channels.length) return
  const each = Math.floor(qtyPerDay / channels.length)
  const rest = qtyPerDay % channels.length
  channels.forEach((code, index) => (quantities[code] = index < rest ? each + 1 : each))
}

/** Called after channels were selected or deselected. Keeps typed quantities, unless their sum is 0. */
export function updateQuantities(form: ReleasePlanForm): void {
  for (const code of form.channels) form.quantities[code] ??= 0
  if (channelSum(form) === 0) splitEvenly(form)
}

/**
 * Returns a filter for plans with the same type and dates. The quantity is ignored, because the service may
 * have corrected it.
 */
export const matchesPlan =
  (request: ReleasePlanRequest) =>
  (plan: ReleasePlan): boolean =>
    plan.ticketTypeId === request.ticketTypeId &&
    plan.dateFrom === request.dateFrom &&
    plan.dateTo === request.dateTo
