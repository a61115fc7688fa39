import { computed, reactive, ref, watch } from 'vue'
import { lastWeek } from '@/core/lib/dates'
import { withoutEmptyFields } from '@/core/lib/query'
import { followToday } from '@/core/use/parkTime'
import { useLoad } from '@/core/use/load'
import { definitionOf, periodOf, type ReportKind, type ReportData } from './reportKinds'

const NO_DATA: ReportData = { period: { from: '', to: '' }, rows: [], total: 0, structure: [] }

/** The selected report and its data. The analysis loads its own data. */
export function useReport() {
  const kind = ref<ReportKind>('day')
  const range = ref<[string, string] | null>(lastWeek())
  followToday(range, lastWeek)
  const filter = reactive({ keyword: '', page: 1, size: 20 })
  /** Filter of the last request. */
  let lastFilter = ''

  /** Title and calls of the selected report. */
  const definition = computed(() => definitionOf(kind.value))

  watch(range, () => (filter.page = 1))
  const { data, busy, failure, reload } = useLoad(
    async ({ load, days, selectedRange }): Promise<ReportData> => {
      lastFilter = JSON.stringify(filter)
      const period = periodOf(selectedRange, days)
      const { keyword, page, size } = filter
      const {
        rows = [],
        total = rows.length,
        structure = [],
      } = await load!(period, { ...period, page, size, ...withoutEmptyFields({ keyword }) })
      return { period, rows, total, structure }
    },
    {
      initial: NO_DATA,
      params: () => !!definition.value.load && { ...definition.value, selectedRange: range.value },
      failed: () => definition.value.failed ?? '加载报表失败',
    },
  )

  /** After a failure only the total is kept. Without it, the pager would return to page 1. */
  const report = computed(() => (failure.value ? { ...NO_DATA, total: data.value.total } : data.value))

  function openPage(page: number, size = filter.size): void {
    Object.assign(filter, { page, size })
    void reload()
  }

  function search(): void {
    filter.page = 1
    // If the click on the button has also changed the dates, the request is already running.
    if (!busy.value || lastFilter !== JSON.stringify(filter)) void reload()
  }

  return { kind, range, filter, definition, report, busy, failure, reload, openPage, search }
}
