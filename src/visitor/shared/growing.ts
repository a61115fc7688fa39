import { computed, ref, watch } from 'vue'

/** How many are drawn in one frame. */
const PART = 12

/**
 * A long list that is drawn a few rows a frame: some hundred at once would hold up a slow phone for a second.
 * `v-memo` keeps the rows that are there from being drawn again with each part. With `isWanted`, no more are
 * drawn than it asks for; it is asked again whenever something scrolls.
 */
export function useGrowing<Row>(rows: () => Row[], isWanted?: () => boolean) {
  const count = ref(PART)
  let next = 0

  function grow(): void {
    if (isWanted?.() === false) return
    count.value += PART
    growSoon()
  }
  function growSoon(): void {
    cancelAnimationFrame(next)
    next = requestAnimationFrame(grow)
  }

  watch(
    () => count.value < rows().length,
    (isMore, _before, onEnd) => {
      if (!isMore) return
      growSoon()
      if (isWanted) window.addEventListener('scroll', growSoon, { capture: true, passive: true })
      onEnd(() => {
        cancelAnimationFrame(next)
        window.removeEventListener('scroll', growSoon, { capture: true })
      })
    },
    { immediate: true },
  )

  return computed(() => rows().slice(0, count.value))
}
