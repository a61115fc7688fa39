import { ecAppointmentApi } from '@/core/api/ec/appointments'
import { pageRows } from '@/core/lib/paging'

const MAX_PEOPLE = 5

/** The largest number of people in one booking. */
export const maxPeopleOf = (projectMax: number | null | undefined): number =>
  Math.max(1, Math.min(Number(projectMax) || MAX_PEOPLE, MAX_PEOPLE))

export const loadMyBookings = async () => pageRows(await ecAppointmentApi.records({ page: 1, size: 50 }))
