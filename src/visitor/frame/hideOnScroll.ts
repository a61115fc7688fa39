import { onScopeDispose, readonly, ref } from 'vue'

const NOTICEABLE_PX = 4
const REST_MS = 1400

/** Whether something that floats over a scrolling area shows: not on the way down, and again at rest. */
export function useHideOnScroll(area: HTMLElement) {
  const shown = ref(true)
  let before = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function follow(): void {
    const offset = area.scrollTop
    if (offset > before + NOTICEABLE_PX) shown.value = false
    if (offset < before - NOTICEABLE_PX) shown.value = true
    before = offset
    clearTimeout(timer)
    timer = setTimeout(() => (shown.value = true), REST_MS)
  }

  area.addEventListener('scroll', follow, { passive: true })
  onScopeDispose(() => {
    area.removeEventListener('scroll', follow)
    clearTimeout(timer)
  })

  return readonly(shown)
}
