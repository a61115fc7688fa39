import { onScopeDispose, ref, watch } from 'vue'

const STEP_MS = 16.67
/** Limits the time of one frame, so that particles don't jump after a pause. */
const MAX_STEPS = 3

/**
 * Calls `draw` for each frame of the display while `isRunning` and the page is visible. `steps` is the time
 * since the last frame, in sixtieths of a second.
 */
export function useFrames(draw: (elapsedMs: number, steps: number) => void, isRunning: () => boolean): void {
  const visible = ref(!document.hidden)
  let frame = 0
  let start: number | undefined
  let last: number | undefined

  function next(time: number) {
    start ??= time
    const steps = Math.min(MAX_STEPS, (time - (last ?? time)) / STEP_MS)
    last = time
    draw(time - start, steps)
    frame = requestAnimationFrame(next)
  }

  const updateVisible = () => {
    visible.value = !document.hidden
  }
  document.addEventListener('visibilitychange', updateVisible)
  watch(
    () => visible.value && isRunning(),
    (isActive) => {
      cancelAnimationFrame(frame)
      last = undefined
      if (isActive) frame = requestAnimationFrame(next)
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    cancelAnimationFrame(frame)
    document.removeEventListener('visibilitychange', updateVisible)
  })
}
