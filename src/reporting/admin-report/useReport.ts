import { computed, reactive, ref, watch } from 'vue'
import { lastWeek } from '@/core/lib/dates'
import { filled } from '@/core/lib/query'
import { followToday } from '@/core/use/parkTime'
import { useLoad } from '@/core/use/load'
import { kindOf, periodOf, type Kind, type ReportData } from './reportKinds'

const NOTHING: ReportData = { period: { from: '', to: '' }, rows: [], total: 0, structure: [] }

/** Which report is wanted, and what the service has for it. The analysis loads for itself. */
export function useReport() {
  const kind = ref<Kind>('day')
  const range = ref<[string, string] | null>(lastWeek())
  followToday(range, lastWeek)
  const filter = reactive({ keyword: '', page: 1, size: 20 })
  /** The filter of the newest request. */
  let asked = ''

  const current = computed(() => kindOf(kind.value))

  watch(range, () => (filter.page = 1))
  const { data, busy, failure, reload } = useLoad(
    async ({ load, days, chosen }): Promise<ReportData> => {
      asked = JSON.stringify(filter)
      const period = periodOf(chosen, days)
      const { keyword, page, size } = filter
      const {
        rows = [],
        total = rows.length,
        structure = [],
      } = await load!(period, { ...period, page, size, ...filled({ keyword }) })
      return { period, rows, total, structure }
    },
    {
      initial: NOTHING,
      of: () => !!current.value.load && { ...current.value, chosen: range.value },
      failed: () => current.value.failed ?? '加载报表失败',
    },
  )

  /** A failure leaves only the total: without it the pager would turn back to page 1 by itself. */
  const report = computed(() => (failure.value ? { ...NOTHING, total: data.value.total } : data.value))

  function openPage(page: number, size = filter.size): void {
    Object.assign(filter, { page, size })
    void reload()
  }

  function search(): void {
    filter.page = 1
    // Whoever leaves the dates by pressing the button has asked already.
    if (!busy.value || asked !== JSON.stringify(filter)) void reload()
  }

  return { kind, range, filter, current, report, busy, failure, reload, openPage, search }
}
