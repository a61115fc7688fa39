import { computed, watch, type Ref } from 'vue'
import { ecAppointmentApi } from '@/core/api/ec/appointments'
import type { Id } from '@/core/records/common'
import type { ProjectTimeslot } from '@/core/records/ec/appointments'
import { useToday } from '@/core/use/parkTime'
import { useLoad } from '@/visitor/ui'
import type { AppointmentForm } from './appointmentForm'

export const isOpen = ({ status }: ProjectTimeslot): boolean => status !== 'CLOSED'

/**
 * Loads the slots of the chosen day. For a new day, the first open slot is chosen. After that, only the
 * visitor chooses a slot: if the chosen one is full, no other is chosen instead.
 */
export function useSlots(projectId: Id, form: Ref<AppointmentForm>) {
  const load = useLoad<ProjectTimeslot[], string>(loadSlots, {
    initial: [],
    params: () => form.value.date,
    failed: '加载时段失败',
  })

  const slots = load.data
  const slot = computed(() =>
    slots.value.find((one) => one.timeslotId === form.value.timeslotId && isOpen(one)),
  )

  async function loadSlots(day: string, isNewest: () => boolean): Promise<ProjectTimeslot[]> {
    const loadedSlots = await ecAppointmentApi.timeslots({ projectId, date: day })
    if (isNewest()) form.value.timeslotId ??= loadedSlots.find(isOpen)?.timeslotId
    return loadedSlots
  }

  function chooseDate(day: string): void {
    if (day === form.value.date) {
      void load.reload()
      return
    }
    form.value.timeslotId = undefined
    form.value.date = day
  }

  // At midnight, the day changes, but `timeslotId` stays. So no slot of the new day is chosen automatically.
  watch(useToday(), (today) => {
    if (form.value.date < today) form.value.date = today
  })

  function choose({ timeslotId }: ProjectTimeslot): void {
    form.value.timeslotId = timeslotId
  }

  return { slots, slot, load, chooseDate, choose }
}
