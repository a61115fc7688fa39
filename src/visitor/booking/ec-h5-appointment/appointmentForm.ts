import { formatDate } from '@/core/lib/dates'
import type { Id } from '@/core/records/common'
import { linesFor, type TravellerLine } from '../shared/travellers'

/** What is chosen and typed to book a project. */
export interface AppointmentForm {
  date: string
  timeslotId?: Id
  people: number
  contact: { contactName: string; phone: string }
  /** Only for a project with real names. */
  travellers: TravellerLine[]
}

export const emptyAppointment = (isNamed = false): AppointmentForm => ({
  date: formatDate(),
  people: 1,
  contact: { contactName: '', phone: '' },
  travellers: isNamed ? linesFor(1, []) : [],
})
