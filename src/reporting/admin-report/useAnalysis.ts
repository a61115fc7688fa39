import { computed, reactive, type Ref } from 'vue'
import { reportApi } from '@/core/api/reports'
import {
  REPORT_DIMENSIONS,
  type AnalysisTrend,
  type ReportDimension,
  type TrendGranularity,
  type TrendMetric,
} from '@/core/records/reports'
import { ALONE, useLoad } from '@/core/use/load'
import { periodOf } from './reportKinds'

const TREND_DAYS = 30

interface Place {
  /** Whether the analysis is what the report centre shows. */
  active: Ref<boolean>
  range: Ref<[string, string] | null>
  mayAnalyse: boolean
}

/** The visitors along one dimension, and how that went over time. The settings last as long as the report centre. */
export function useAnalysis({ active, range, mayAnalyse }: Place) {
  const choice = reactive({
    dim: 'time',
    granularity: 'day' as TrendGranularity,
    metric: 'saleQty' as TrendMetric,
    topN: 6,
  })

  const { data: dimensions } = useLoad<ReportDimension[]>(
    async () => (await reportApi.dimensions())?.dimensions ?? [],
    { initial: [...REPORT_DIMENSIONS], immediate: mayAnalyse, ...ALONE },
  )

  const ofDimension = {
    of: () => active.value && { dim: choice.dim, chosen: range.value },
    onFailure: 'clear',
    immediate: false,
  } as const

  const analysis = useLoad(
    ({ dim, chosen }) => reportApi.analysis({ dim, ...periodOf(chosen), granularity: choice.granularity }),
    { ...ofDimension, failed: '维度分析加载失败' },
  )

  const trend = useLoad(
    async ({ dim, chosen }): Promise<AnalysisTrend | null> => {
      // Sold beside checked is a comparison, which has no groups to follow.
      if (dim === 'saleCheck') return null
      return reportApi.analysisTrend({ ...choice, dim, ...periodOf(chosen, TREND_DAYS) })
    },
    { ...ofDimension, failed: '趋势加载失败' },
  )

  const dimensionName = computed(() => dimensions.value.find(({ dim }) => dim === choice.dim)?.name)

  function reload(): void {
    void analysis.reload()
    void trend.reload()
  }

  return { choice, dimensions, dimensionName, analysis: reactive(analysis), trend: reactive(trend), reload }
}

export type Analysis = ReturnType<typeof useAnalysis>
