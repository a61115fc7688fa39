import { computed, onScopeDispose, ref, watch } from 'vue'

/** How many are drawn in one frame. */
const PART = 12

/**
 * A long list that is drawn a few rows a frame: some hundred at once would hold up a slow phone for a second.
 * `v-memo` keeps the rows that are there from being drawn again with each part. With `isWanted`, no more are
 * drawn than it asks for; it is asked again whenever something scrolls.
 */
export function useGrowing<Row>(rows: () => Row[], isWanted = () => true) {
  const count = ref(PART)
  let next = 0

  function grow(): void {
    if (count.value >= rows().length || !isWanted()) return
    count.value += PART
    next = requestAnimationFrame(grow)
  }
  const stop = () => cancelAnimationFrame(next)
  const lookAgain = () => {
    stop()
    next = requestAnimationFrame(grow)
  }

  watch(
    rows,
    (_now, _before, onChange) => {
      lookAgain()
      onChange(stop)
    },
    { immediate: true },
  )
  window.addEventListener('scroll', lookAgain, { capture: true, passive: true })
  onScopeDispose(() => {
    window.removeEventListener('scroll', lookAgain, { capture: true })
    stop()
  })

  return computed(() => rows().slice(0, count.value))
}
