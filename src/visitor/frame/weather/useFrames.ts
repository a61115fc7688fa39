import { onScopeDispose, ref, watch } from 'vue'

const STEP_MS = 16.67
/** After a pause nothing jumps. */
const MOST_STEPS = 3

/**
 * Draws for every frame of the display while it runs and the page shows. It learns how long it has been
 * running, and how many sixtieths of a second the last frame took.
 */
export function useFrames(draw: (elapsedMs: number, steps: number) => void, runs: () => boolean): void {
  const visible = ref(!document.hidden)
  let frame = 0
  let start: number | undefined
  let last: number | undefined

  function next(time: number) {
    start ??= time
    const steps = Math.min(MOST_STEPS, (time - (last ?? time)) / STEP_MS)
    last = time
    draw(time - start, steps)
    frame = requestAnimationFrame(next)
  }

  const look = () => (visible.value = !document.hidden)
  document.addEventListener('visibilitychange', look)
  watch(
    () => visible.value && runs(),
    (goes) => {
      cancelAnimationFrame(frame)
      last = undefined
      if (goes) frame = requestAnimationFrame(next)
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    cancelAnimationFrame(frame)
    document.removeEventListener('visibilitychange', look)
  })
}
