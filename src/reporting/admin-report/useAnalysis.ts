/*
 * Loads the figures of the analysis and its trend in two separate loads that share one settings
 * object and one set of options. The dimension and the date range form their params, while
 * granularity, metric and topN are read from settings only when a request is made. The caller
 * changes settings and can call reload to run both loads again.
 */
import { computed, reactive, type Ref } from 'vue'
import { reportApi } from '@/core/api/reports'
import {
  REPORT_DIMENSIONS,
  type AnalysisTrend,
  type ReportDimension,
  type TrendGranularity,
  type TrendMetric,
} from '@/core/records/reports'
import { FAILS_IN_PLACE, useLoad } from '@/core/use/load'
import { periodOf } from './reportKinds'

const TREND_DAYS = 30

interface AnalysisOptions {
  /** Whether the analysis is open. */
  active: Ref<boolean>
  range: Ref<[string, string] | null>
  mayAnalyse: boolean
}

/** Analysis of the visitors by one dimension, with its trend. The settings are kept until the page is left. */
export function useAnalysis({ active, range, mayAnalyse }: AnalysisOptions) {
  const settings = reactive({
    dim: 'time',
    granularity: 'day' as TrendGranularity,
    metric: 'saleQty' as TrendMetric,
    topN: 6,
  })

  const { data: dimensions } = useLoad<ReportDimension[]>(
    async () => (await reportApi.dimensions())?.dimensions ?? [],
    { initial: [...REPORT_DIMENSIONS], immediate: mayAnalyse, ...FAILS_IN_PLACE },
  )

  // While the analysis is closed, params is false instead of an object, so there is no dimension
  // or range to load for.
  const loadOptions = {
    params: () => active.value && { dim: settings.dim, selectedRange: range.value },
    onFailure: 'clear',
    immediate: false,
  } as const

  const result = useLoad(
    ({ dim, selectedRange }) =>
      reportApi.analysis({ dim, ...periodOf(selectedRange), granularity: settings.granularity }),
    { ...loadOptions, failed: '维度分析加载失败' },
  )

  const trend = useLoad(
    async ({ dim, selectedRange }): Promise<AnalysisTrend | null> => {
      // The comparison of sales and checks has no groups, and so no trend.
      if (dim === 'saleCheck') return null
      // The dim from params comes after the settings and so takes precedence. TREND_DAYS is passed
      // to periodOf only here, not for the analysis above.
      return reportApi.analysisTrend({ ...settings, dim, ...periodOf(selectedRange, TREND_DAYS) })
    },
    { ...loadOptions, failed: '趋势加载失败' },
  )

  const dimensionName = computed(() => dimensions.value.find(({ dim }) => dim === settings.dim)?.name)

  function reload(): void {
    void result.reload()
    void trend.reload()
  }

  return { settings, dimensions, dimensionName, result: reactive(result), trend: reactive(trend), reload }
}

export type Analysis = ReturnType<typeof useAnalysis>
