import { dateOffset, formatDate } from '@/core/lib/dates'
import { MOBILE_PATTERN } from '@/core/records/common'
import { BOOKED_AHEAD_DAYS } from '@/core/records/ec/bookings'
import { useAuthStore } from '@/core/session/auth'

/** The person who books a service. */
export interface Contact {
  contactName: string
  phone: string
}

/** Fills empty fields from the account. Typed text stays. */
export function fillFromAccount(contact: Contact): void {
  const { user } = useAuthStore()
  contact.contactName ||= user?.realName || user?.username || ''
  contact.phone ||= user?.phone ?? ''
}

export const phoneProblem = ({ phone }: Contact): string | undefined =>
  MOBILE_PATTERN.test(phone) ? undefined : '请输入正确的手机号'

/** Checks the limits of the date field again, because a typed date can be outside of them. */
export function dayProblem(day: string, missingText: string): string | undefined {
  if (!day) return missingText
  if (day < formatDate()) return '请选择今天或之后的日期'
  return day > dateOffset(BOOKED_AHEAD_DAYS) ? '请选择一年以内的日期' : undefined
}
