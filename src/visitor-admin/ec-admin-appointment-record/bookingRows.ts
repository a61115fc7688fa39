import type { Id } from '@/core/records/common'
import { PROJECT_BOOKING_STATUS as TEXTS, type ProjectBookingRow } from '@/core/records/ec/appointments'
import type { StatusTable } from '@/core/ui/statusTable'

const booked = { text: TEXTS[0], type: 'warning' } as const
const verified = { text: TEXTS[1], type: 'success' } as const
const cancelled = { text: TEXTS[2], type: 'info' } as const
const expired = { text: TEXTS[3], type: 'danger' } as const

/** Some services send the status as a number, others as a word. */
export const STATUS_TAGS: StatusTable = {
  0: booked,
  pending: booked,
  1: verified,
  verified,
  done: verified,
  2: cancelled,
  cancelled,
  canceled: cancelled,
  3: expired,
  expired,
}

const isBlank = (status: unknown) => status === undefined || status === null || status === ''

/** Whether the booking can still be verified or cancelled. */
export const isPending = ({ status }: ProjectBookingRow): boolean =>
  isBlank(status) || ['0', 'pending'].includes(String(status))

export const keyOf = ({ recordId, id }: ProjectBookingRow): Id => recordId ?? id ?? ''
