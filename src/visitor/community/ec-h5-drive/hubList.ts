import { computed } from 'vue'
import { NO_VALUE } from '@/core/lib/money'
import { useLoad } from '@/visitor/ui'

/** One of the hub's lists, with how many it has for the head of the page; a failed load has no number. */
export function useHubList<Row>(load: () => Promise<Row[]>, failed: string) {
  const { data: rows, ...rest } = useLoad(load, { initial: [], failed, onFailure: 'clear' })
  const count = computed(() => (rest.failure.value ? NO_VALUE : rows.value.length))
  return { rows, count, ...rest }
}
