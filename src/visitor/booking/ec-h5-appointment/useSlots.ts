import { computed, ref } from 'vue'
import { ecAppointmentApi } from '@/core/api/ec/appointments'
import { formatDate } from '@/core/lib/dates'
import type { Id } from '@/core/records/common'
import type { ProjectTimeslot } from '@/core/records/ec/appointments'
import { useLoad } from '@/visitor/ui'

export const isOpen = ({ status }: ProjectTimeslot): boolean => status !== 'CLOSED'

/**
 * The slots of a project's day, and the chosen one. A day starts with its first open slot; afterwards only
 * the visitor chooses: when theirs has filled up, none is chosen, and none is booked in its place.
 */
export function useSlots(projectId: Id) {
  const date = ref(formatDate())
  const chosenId = ref<Id>()

  const {
    data: slots,
    busy,
    failure,
    reload,
  } = useLoad<ProjectTimeslot[], string>(load, {
    initial: [],
    of: () => date.value,
    failed: '加载时段失败',
  })

  const slot = computed(() => slots.value.find((one) => one.timeslotId === chosenId.value && isOpen(one)))

  async function load(day: string, isNewest: () => boolean): Promise<ProjectTimeslot[]> {
    const found = await ecAppointmentApi.timeslots({ projectId, date: day })
    if (isNewest()) chosenId.value ??= found.find(isOpen)?.timeslotId
    return found
  }

  function chooseDate(day: string): void {
    if (day === date.value) return void reload()
    chosenId.value = undefined
    date.value = day
  }

  const choose = ({ timeslotId }: ProjectTimeslot) => (chosenId.value = timeslotId)

  return { date, slots, slot, busy, failure, reload, chooseDate, choose }
}
