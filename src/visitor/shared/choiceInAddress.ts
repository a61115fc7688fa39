import { ref, watch, type Ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'

/** A filter that the page's address remembers, so that "back" finds it as it was. Empty for no choice. */
export function useChoiceInAddress(name: string): Ref<string> {
  const route = useRoute()
  const router = useRouter()
  const given = route.query[name]
  const choice = ref(typeof given === 'string' ? given : '')
  watch(choice, (to) => router.replace({ query: { ...route.query, [name]: to || undefined } }))
  return choice
}
