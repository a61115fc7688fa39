import type { Ref } from 'vue'
import { formatDate } from '@/core/lib/dates'
import { useInterval } from './interval'

const LOOK_EVERY_MS = 30_000

/** A screen that stays open overnight shows the new day in the morning, unless another one was chosen. */
export function followToday(date: Ref<string>): void {
  let today = formatDate()
  useInterval(
    () => {
      const before = today
      today = formatDate()
      if (date.value === before) date.value = today
    },
    LOOK_EVERY_MS,
    { whileVisible: true },
  )
}
