import { type Ref, ref, shallowRef, toRef, watch } from 'vue'
import { formatDate, parkNow } from '@/core/lib/dates'
import { useInterval } from './interval'

const CHECK_EVERY_MS = 30_000

/** The current date at the park. It changes at midnight, for screens that stay open overnight. */
export function useToday(): Readonly<Ref<string>> {
  const lastChecked = ref(formatDate())
  useInterval(
    () => {
      lastChecked.value = formatDate()
    },
    CHECK_EVERY_MS,
    { whileVisible: true },
  )
  // `lastChecked` only triggers the update. The date is read again, because a response may have corrected the clock.
  return toRef(() => lastChecked.value && formatDate())
}

/**
 * Changes a date on the screen to the new day at midnight, unless the user has chosen another one. For other values
 * that depend on the day, `initial` returns the value for the current day:
 *
 *     const range = ref(lastWeek())
 *     followToday(range, lastWeek)
 */
export function followToday<T = string>(shown: Ref<T>, initial = () => formatDate() as T): void {
  let before = initial()
  watch(useToday(), () => {
    if (String(shown.value) === String(before)) shown.value = initial()
    before = initial()
  })
}

/** The current time at the park, for clocks. The machine's own clock may be wrong by a day. */
export function useNow(everyMs = 1000): Readonly<Ref<Date>> {
  const now = shallowRef(parkNow())
  useInterval(() => {
    now.value = parkNow()
  }, everyMs)
  return now
}
