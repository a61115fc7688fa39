import { computed, onScopeDispose, ref, watch } from 'vue'

/** How many are drawn in one frame. */
const PART = 12

/**
 * A long list that is drawn a few rows a frame: some hundred at once would hold up a slow phone for a second.
 * `v-memo` keeps the rows that are there from being drawn again with each part.
 */
export function useGrowing<Row>(rows: () => Row[]) {
  const count = ref(PART)
  let next = 0

  function grow(): void {
    if (count.value >= rows().length) return
    count.value += PART
    next = requestAnimationFrame(grow)
  }
  const stop = () => cancelAnimationFrame(next)

  watch(
    rows,
    (_now, _before, onChange) => {
      next = requestAnimationFrame(grow)
      onChange(stop)
    },
    { immediate: true },
  )
  onScopeDispose(stop)

  return computed(() => rows().slice(0, count.value))
}
