import { type Ref, ref, shallowRef, toRef, watch } from 'vue'
import { formatDate, parkNow } from '@/core/lib/dates'
import { useInterval } from './interval'

const LOOK_EVERY_MS = 30_000

/** The park's day, for screens that stay open overnight. */
export function useToday(): Readonly<Ref<string>> {
  const noted = ref(formatDate())
  useInterval(() => void (noted.value = formatDate()), LOOK_EVERY_MS, { whileVisible: true })
  // Looked up each time: a reply may have put this machine's clock right since.
  return toRef(() => noted.value && formatDate())
}

/**
 * Shows the new day in the morning, unless another one was chosen. The same for what else a screen begins with:
 *
 *     const range = ref(lastWeek())
 *     followToday(range, lastWeek)
 */
export function followToday<T = string>(shown: Ref<T>, usual = () => formatDate() as T): void {
  let before = usual()
  watch(useToday(), () => {
    if (String(shown.value) === String(before)) shown.value = usual()
    before = usual()
  })
}

/** The present moment at the park, for clocks: that of the machine may be wrong by a day. */
export function useNow(everyMs = 1000): Readonly<Ref<Date>> {
  const now = shallowRef(parkNow())
  useInterval(() => {
    now.value = parkNow()
  }, everyMs)
  return now
}
