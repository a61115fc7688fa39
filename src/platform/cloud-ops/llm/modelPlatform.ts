import { computed, ref } from 'vue'
import { llmApi } from '@/core/api/llm'
import { filled } from '@/core/lib/query'
import type { LlmLedgerFilter } from '@/core/records/llm'
import { useLoad } from '@/core/use/load'
import { usePagedList } from '@/core/use/pagedList'
import { voice, type Tell } from '@/core/use/voice'
import { refreshing } from '../panel'

/** Everything that the model platform shows, loaded as a whole and in parts. */
export function useModelPlatform() {
  const days = ref(14)
  const filter = ref<LlmLedgerFilter>({})
  /** While all of it is loading, and nothing of that has failed yet. */
  const opening = ref(false)

  /** One sentence is enough for all. A part that is loaded again by itself says in its own place what failed. */
  const tell: Tell = (...failure) => {
    if (opening.value) voice.tell(...failure)
    opening.value = false
  }
  const byHand = { immediate: false, tell }

  const providers = useLoad(llmApi.providers, { ...byHand, initial: [] })
  const models = useLoad(llmApi.models, { ...byHand, initial: [] })
  let shownDays = days.value
  const overview = useLoad(async (_, isNewest) => {
    const asked = days.value
    const reply = await llmApi.overview(asked)
    if (isNewest()) {
      shownDays = asked
      if (reply?.models?.length) models.data.value = reply.models
    }
    return reply
  }, byHand)
  const calls = usePagedList((paging) => llmApi.logs({ ...filled(filter.value), ...paging }), {
    ...byHand,
    dialect: 'ec',
    placedByReply: true,
  })

  const loadAll = refreshing(providers, models, overview, { reload: calls.search, failure: calls.failure })

  async function refresh(): Promise<void> {
    opening.value = true
    try {
      await loadAll()
    } finally {
      opening.value = false
    }
  }

  /** A range that can't be loaded leaves the figures and the choice as they were. */
  async function chooseDays(chosen: number): Promise<void> {
    days.value = chosen
    await overview.reload()
    if (overview.failure.value) days.value = shownDays
  }

  const reloadModels = () => Promise.all([models.reload(), overview.reload()])

  const simulated = computed(() => providers.data.value.filter((provider) => provider.simulated).length)

  return {
    opening,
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
