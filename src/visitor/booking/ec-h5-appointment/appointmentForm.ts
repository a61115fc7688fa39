/*
 * Describes what a visitor fills in to book an appointment, and builds the form for a start: one
 * person, no contact, and no slot.
 */
import { formatDate } from '@/core/lib/dates'
import type { Id } from '@/core/records/common'
import { linesFor, type TravellerLine } from '../shared/travellers'

export interface AppointmentForm {
  date: string
  /**
   * Must be missing for a new day: `useSlots` picks the first open slot only while this is
   * undefined or null.
   */
  timeslotId?: Id
  people: number
  contact: { contactName: string; phone: string }
  /** Empty unless the project needs real names. */
  travellers: TravellerLine[]
}

export const emptyAppointment = (needsRealname = false): AppointmentForm => ({
  date: formatDate(),
  people: 1,
  contact: { contactName: '', phone: '' },
  travellers: needsRealname ? linesFor(1, []) : [],
})
