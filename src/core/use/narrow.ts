import { onScopeDispose, readonly, ref } from 'vue'

/** Whether the page is too narrow for a table, as on a merchant's phone. */
export function useNarrow() {
  const media = matchMedia('(max-width: 640px)')
  const narrow = ref(media.matches)
  const update = () => {
    narrow.value = media.matches
  }
  addEventListener('resize', update) // Old iPhones have no `change` event on `media`.
  onScopeDispose(() => removeEventListener('resize', update))
  return readonly(narrow)
}
