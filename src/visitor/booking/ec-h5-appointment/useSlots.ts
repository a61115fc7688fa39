import { computed, type Ref } from 'vue'
import { ecAppointmentApi } from '@/core/api/ec/appointments'
import type { Id } from '@/core/records/common'
import type { ProjectTimeslot } from '@/core/records/ec/appointments'
import { useLoad } from '@/visitor/ui'
import type { AppointmentForm } from './appointmentForm'

export const isOpen = ({ status }: ProjectTimeslot): boolean => status !== 'CLOSED'

/**
 * The slots of a project's day, and the chosen one. A day starts with its first open slot; afterwards only
 * the visitor chooses: when theirs has filled up, none is chosen, and none is booked in its place.
 */
export function useSlots(projectId: Id, form: Ref<AppointmentForm>) {
  const {
    data: slots,
    busy,
    failure,
    reload,
  } = useLoad<ProjectTimeslot[], string>(load, {
    initial: [],
    of: () => form.value.date,
    failed: '加载时段失败',
  })

  const slot = computed(() =>
    slots.value.find((one) => one.timeslotId === form.value.timeslotId && isOpen(one)),
  )

  async function load(day: string, isNewest: () => boolean): Promise<ProjectTimeslot[]> {
    const found = await ecAppointmentApi.timeslots({ projectId, date: day })
    if (isNewest()) form.value.timeslotId ??= found.find(isOpen)?.timeslotId
    return found
  }

  function chooseDate(day: string): void {
    if (day === form.value.date) return void reload()
    form.value.timeslotId = undefined
    form.value.date = day
  }

  const choose = ({ timeslotId }: ProjectTimeslot) => (form.value.timeslotId = timeslotId)

  return { slots, slot, busy, failure, reload, chooseDate, choose }
}
