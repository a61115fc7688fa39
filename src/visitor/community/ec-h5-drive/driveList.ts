import { computed } from 'vue'
import { NO_VALUE } from '@/core/lib/money'
import { useLoad } from '@/visitor/ui'

/** Loads a list of the self-drive page. Its `count` is "—" until it is loaded. */
export function useDriveList<Row>(load: () => Promise<Row[]>, failed: string) {
  const { data, ...rest } = useLoad(load, { failed, onFailure: 'clear' })
  const rows = computed(() => data.value ?? [])
  const count = computed(() => data.value?.length ?? NO_VALUE)
  return { rows, count, ...rest }
}
