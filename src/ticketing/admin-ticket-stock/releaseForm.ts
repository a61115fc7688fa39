import { formatDate } from '@/core/lib/dates'
import { SALE_SLOTS } from '@/core/records/orders'
import type { ReleasePlan, ReleasePlanRequest } from '@/core/records/stock'

export interface ReleasePlanForm {
  ticketTypeId?: number
  days: [from: string, to: string]
  releaseTime: string
  qtyPerDay?: number
  slots: string[]
  /** Codes, in the order in which they were ticked. */
  channels: string[]
  /** By channel; an unticked channel's stays, for when it is ticked again. */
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

/** Splits the daily quantity over the ticked channels; the first ones take what doesn't divide. */
export function splitEvenly({ channels, quantities, qtyPerDay }: ReleasePlanForm): void {
  if (!qtyPerDay || !channels.length) return
  const each = Math.floor(qtyPerDay / channels.length)
  const rest = qtyPerDay % channels.length
  channels.forEach((code, index) => (quantities[code] = index < rest ? each + 1 : each))
}

/** After channels were ticked or unticked: typed quantities stay, unless none are left. */
export function followChannels(form: ReleasePlanForm): void {
  for (const code of form.channels) form.quantities[code] ??= 0
  if (channelSum(form) === 0) splitEvenly(form)
}

/** Tells a kept plan for the same tickets; its quantity may have been corrected. */
export const isLike =
  (wanted: ReleasePlanRequest) =>
  (plan: ReleasePlan): boolean =>
    plan.ticketTypeId === wanted.ticketTypeId &&
    plan.dateFrom === wanted.dateFrom &&
    plan.dateTo === wanted.dateTo
