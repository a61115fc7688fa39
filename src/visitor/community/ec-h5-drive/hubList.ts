import { computed } from 'vue'
import { NO_VALUE } from '@/core/lib/money'
import { useLoad } from '@/visitor/ui'

/** One of the hub's lists, with how many it has for the head of the page: no number until they are known. */
export function useHubList<Row>(load: () => Promise<Row[]>, failed: string) {
  const { data, ...rest } = useLoad(load, { failed, onFailure: 'clear' })
  const rows = computed(() => data.value ?? [])
  const count = computed(() => data.value?.length ?? NO_VALUE)
  return { rows, count, ...rest }
}
