import { readonly, ref, watch, type Ref } from 'vue'
import { formatDate } from '@/core/lib/dates'
import { useInterval } from './interval'

const LOOK_EVERY_MS = 30_000

/** The park's day, for screens that stay open overnight. */
export function useToday(): Readonly<Ref<string>> {
  const today = ref(formatDate())
  useInterval(() => void (today.value = formatDate()), LOOK_EVERY_MS, { whileVisible: true })
  return readonly(today)
}

/** Shows the new day in the morning, unless another one was chosen. */
export function followToday(date: Ref<string>): void {
  watch(useToday(), (today, before) => {
    if (date.value === before) date.value = today
  })
}
