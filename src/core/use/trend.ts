import { ref, shallowRef } from 'vue'
import { useLoad } from './load'

/**
 * The data of a chart by day; the user chooses the number of days. The first days come with the other data of the
 * screen, which passes them to `show`. `choose` loads another number of days. After a failure nothing changes.
 */
export function useTrend<Day>(load: (days: number) => Promise<Day[]>, firstRange: number) {
  const range = ref(firstRange)
  const rows = shallowRef<Day[]>([])
  let shownRange = firstRange

  const { reload, failure } = useLoad(
    async (_, isNewest) => {
      const days = range.value
      const loaded = await load(days)
      if (isNewest()) show(loaded, days)
    },
    { immediate: false, failed: '趋势加载失败' },
  )

  function show(days: Day[], newRange = firstRange): void {
    rows.value = days
    range.value = newRange
    shownRange = newRange
  }

  async function choose(days: number): Promise<void> {
    range.value = days
    await reload()
    if (failure.value) range.value = shownRange
  }

  return { range, rows, show, choose }
}
