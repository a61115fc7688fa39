import { onScopeDispose, readonly, ref } from 'vue'

const NOTICEABLE_PX = 4
const REST_MS = 1400

/** Whether to show a floating button. It hides when the visitor scrolls down, and returns on scrolling up or at rest. */
export function useHideOnScroll(area: HTMLElement) {
  const shown = ref(true)
  let lastOffset = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function onScroll(): void {
    const offset = area.scrollTop
    if (offset > lastOffset + NOTICEABLE_PX) shown.value = false
    if (offset < lastOffset - NOTICEABLE_PX) shown.value = true
    lastOffset = offset
    clearTimeout(timer)
    timer = setTimeout(() => (shown.value = true), REST_MS)
  }

  area.addEventListener('scroll', onScroll, { passive: true })
  onScopeDispose(() => {
    area.removeEventListener('scroll', onScroll)
    clearTimeout(timer)
  })

  return readonly(shown)
}
