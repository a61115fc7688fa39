import { computed, watch, type Ref } from 'vue'
import { ecAppointmentApi } from '@/core/api/ec/appointments'
import type { Id } from '@/core/records/common'
import type { ProjectTimeslot } from '@/core/records/ec/appointments'
import { useToday } from '@/core/use/parkTime'
import { useLoad } from '@/visitor/ui'
import type { AppointmentForm } from './appointmentForm'

export const isOpen = ({ status }: ProjectTimeslot): boolean => status !== 'CLOSED'

/**
 * The slots of a project's day, and the chosen one. A day starts with its first open slot; afterwards only
 * the visitor chooses: when theirs has filled up, none is chosen, and none is booked in its place.
 */
export function useSlots(projectId: Id, form: Ref<AppointmentForm>) {
  const load = useLoad<ProjectTimeslot[], string>(find, {
    initial: [],
    of: () => form.value.date,
    failed: '加载时段失败',
  })

  const slots = load.data
  const slot = computed(() =>
    slots.value.find((one) => one.timeslotId === form.value.timeslotId && isOpen(one)),
  )

  async function find(day: string, isNewest: () => boolean): Promise<ProjectTimeslot[]> {
    const found = await ecAppointmentApi.timeslots({ projectId, date: day })
    if (isNewest()) form.value.timeslotId ??= found.find(isOpen)?.timeslotId
    return found
  }

  function chooseDate(day: string): void {
    if (day === form.value.date) return void load.reload()
    form.value.timeslotId = undefined
    form.value.date = day
  }

  // Not with its first open slot: the visitor had chosen another hour.
  watch(useToday(), (today) => {
    if (form.value.date < today) form.value.date = today
  })

  const choose = ({ timeslotId }: ProjectTimeslot) => (form.value.timeslotId = timeslotId)

  return { slots, slot, load, chooseDate, choose }
}
