import { dateOffset, formatDate } from '@/core/lib/dates'
import { MOBILE_PATTERN } from '@/core/records/common'
import { BOOKED_AHEAD_DAYS } from '@/core/records/ec/bookings'
import { useAuthStore } from '@/core/session/auth'

/** Who books a service. The form stays while its screen is open, also for the next offer. */
export interface Contact {
  contactName: string
  phone: string
}

/** The account fills in what is still empty; what was typed stays. */
export function fillFromAccount(contact: Contact): void {
  const { user } = useAuthStore()
  contact.contactName ||= user?.realName || user?.username || ''
  contact.phone ||= user?.phone ?? ''
}

export const phoneProblem = ({ phone }: Contact): string | undefined =>
  MOBILE_PATTERN.test(phone) ? undefined : '请输入正确的手机号'

/** A typed date can be any, whatever the calendar offers. */
export function dayProblem(day: string, missing: string): string | undefined {
  if (!day) return missing
  if (day < formatDate()) return '请选择今天或之后的日期'
  return day > dateOffset(BOOKED_AHEAD_DAYS) ? '请选择一年以内的日期' : undefined
}
