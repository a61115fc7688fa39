import { computed, ref, watch } from 'vue'

/** Number of rows that are added in one frame. */
const ROWS_PER_FRAME = 12

/**
 * Returns the first rows of a long list, and adds more with each frame: hundreds of rows at once would block
 * a slow phone for a second. Use `v-memo` on the rows, so that Vue doesn't render the existing ones again
 * with each frame.
 *
 * With `needsMore`, rows are added only while it returns true. It is called again after each scroll.
 */
export function useGrowingList<Row>(rows: () => Row[], needsMore?: () => boolean) {
  const count = ref(ROWS_PER_FRAME)
  let nextFrame = 0

  function grow(): void {
    if (needsMore?.() === false) return
    count.value += ROWS_PER_FRAME
    growInNextFrame()
  }
  function growInNextFrame(): void {
    cancelAnimationFrame(nextFrame)
    nextFrame = requestAnimationFrame(grow)
  }

  watch(
    () => count.value < rows().length,
    (hasMore, _before, onCleanup) => {
      if (!hasMore) return
      growInNextFrame()
      if (needsMore) window.addEventListener('scroll', growInNextFrame, { capture: true, passive: true })
      onCleanup(() => {
        cancelAnimationFrame(nextFrame)
        window.removeEventListener('scroll', growInNextFrame, { capture: true })
      })
    },
    { immediate: true },
  )

  return computed(() => rows().slice(0, count.value))
}
