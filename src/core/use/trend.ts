import { ref, shallowRef } from 'vue'
import { useLoad } from './load'

/**
 * The days of a chart whose reader chooses how many. They first come with the figures beside them, by `show`;
 * a choice that can't be loaded leaves both the days and the chosen range as they were.
 */
export function useTrend<Day>(load: (days: number) => Promise<Day[]>, first: number) {
  const range = ref(first)
  const rows = shallowRef<Day[]>([])
  let shown = first

  const { reload, failure } = useLoad(
    async (_, isNewest) => {
      const days = range.value
      const loaded = await load(days)
      if (isNewest()) show(loaded, days)
    },
    { immediate: false, failed: '趋势加载失败' },
  )

  function show(days: Day[], count = first): void {
    rows.value = days
    range.value = shown = count
  }

  async function choose(days: number): Promise<void> {
    range.value = days
    await reload()
    if (failure.value) range.value = shown
  }

  return { range, rows, show, choose }
}
