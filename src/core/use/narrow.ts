import { onScopeDispose, readonly, ref } from 'vue'

/** Whether the page has no room for a table: merchants work on their phones, too. */
export function useNarrow() {
  const media = matchMedia('(max-width: 640px)')
  const narrow = ref(media.matches)
  const look = () => (narrow.value = media.matches)
  addEventListener('resize', look) // Old iPhones don't tell of the media's change.
  onScopeDispose(() => removeEventListener('resize', look))
  return readonly(narrow)
}
