import { onScopeDispose, readonly, ref } from 'vue'

/** Whether the page has no room for a table: merchants work on their phones, too. */
export function useNarrow() {
  const media = matchMedia('(max-width: 640px)')
  const narrow = ref(media.matches)
  const look = () => (narrow.value = media.matches)
  media.addEventListener('change', look)
  onScopeDispose(() => media.removeEventListener('change', look))
  return readonly(narrow)
}
