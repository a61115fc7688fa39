import { computed, ref } from 'vue'
import { llmApi } from '@/core/api/llm'
import { withoutEmptyFields } from '@/core/lib/query'
import type { LlmLedgerFilter } from '@/core/records/llm'
import { useLoad } from '@/core/use/load'
import { usePagedList } from '@/core/use/pagedList'
import { feedback, type ShowMessage } from '@/core/use/feedback'
import { createRefresh } from '../panelRefresh'

/** Loads the data of the model platform, all at once or in parts. */
export function useModelPlatform() {
  const days = ref(14)
  const filter = ref<LlmLedgerFilter>({})
  /** True during a full refresh, until the first part of it fails. */
  const isRefreshing = ref(false)

  /** Shows one message when a full refresh fails. A part that is reloaded by itself shows its error in place. */
  const showMessage: ShowMessage = (...failure) => {
    if (isRefreshing.value) feedback.showMessage(...failure)
    isRefreshing.value = false
  }
  const manualLoad = { immediate: false, showMessage }

  const providers = useLoad(llmApi.providers, { ...manualLoad, initial: [] })
  const models = useLoad(llmApi.models, { ...manualLoad, initial: [] })
  let shownDays = days.value
  const overview = useLoad(async (_, isNewest) => {
    const requestedDays = days.value
    const reply = await llmApi.overview(requestedDays)
    if (isNewest()) {
      shownDays = requestedDays
      if (reply?.models?.length) models.data.value = reply.models
    }
    return reply
  }, manualLoad)
  const calls = usePagedList((paging) => llmApi.logs({ ...withoutEmptyFields(filter.value), ...paging }), {
    ...manualLoad,
    dialect: 'ec',
    pageFromReply: true,
  })

  const loadAll = createRefresh(providers, models, overview, { reload: calls.search, failure: calls.failure })

  async function refresh(): Promise<void> {
    isRefreshing.value = true
    try {
      await loadAll()
    } finally {
      isRefreshing.value = false
    }
  }

  /** Keeps the old range and figures if the new range can't be loaded. */
  async function chooseDays(chosen: number): Promise<void> {
    days.value = chosen
    await overview.reload()
    if (overview.failure.value) days.value = shownDays
  }

  const reloadModels = () => Promise.all([models.reload(), overview.reload()])

  const simulated = computed(() => providers.data.value.filter((provider) => provider.simulated).length)

  return {
    isRefreshing,
    refresh,
    providers,
    simulated,
    models,
    reloadModels,
    overview,
    days,
    chooseDays,
    calls,
    filter,
  }
}
