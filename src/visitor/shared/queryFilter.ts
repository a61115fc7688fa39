import { ref, watch, type Ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'

/** A filter that is stored in the page's URL, so that "back" restores it. Empty if nothing is chosen. */
export function useQueryFilter(name: string): Ref<string> {
  const route = useRoute()
  const router = useRouter()
  const initial = route.query[name]
  const choice = ref(typeof initial === 'string' ? initial : '')
  watch(choice, (to) => router.replace({ query: { ...route.query, [name]: to || undefined } }))
  return choice
}
