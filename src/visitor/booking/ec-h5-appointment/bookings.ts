import { ecAppointmentApi } from '@/core/api/ec/appointments'
import { pageRows } from '@/core/lib/paging'

const MOST_PEOPLE = 5

/** How many people one booking may be for. */
export const mostPeople = (projectMost: number | null | undefined): number =>
  Math.max(1, Math.min(Number(projectMost) || MOST_PEOPLE, MOST_PEOPLE))

export const myBookings = async () => pageRows(await ecAppointmentApi.records({ page: 1, size: 50 }))
