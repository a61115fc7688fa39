import { onScopeDispose, readonly, ref } from 'vue'
import { useInterval } from '@/core/use/interval'

/** After this many seconds without input, the kiosk returns to its start screen. */
const IDLE_LIMIT_S = 120

/**
 * Counts down from the last touch or key, and calls `onIdle` at zero. The countdown stops while `isInUse` is false,
 * while the page is hidden, and during `pauseWhile`.
 */
export function useIdleTimer(isInUse: () => boolean, onIdle: () => void) {
  const secondsLeft = ref(IDLE_LIMIT_S)
  const isPaused = ref(false)

  const restart = () => {
    secondsLeft.value = IDLE_LIMIT_S
  }

  /** Runs work that must not be interrupted, such as a payment. */
  async function pauseWhile<T>(work: () => Promise<T>): Promise<T> {
    isPaused.value = true
    try {
      return await work()
    } finally {
      isPaused.value = false
      restart()
    }
  }

  useInterval(() => {
    if (document.hidden || isPaused.value || !isInUse()) return
    secondsLeft.value -= 1
    if (secondsLeft.value <= 0) onIdle()
  }, 1000)

  const inputEvents = ['click', 'keydown'] as const
  for (const name of inputEvents) window.addEventListener(name, restart, { capture: true })
  onScopeDispose(() => {
    for (const name of inputEvents) window.removeEventListener(name, restart, { capture: true })
  })

  return { secondsLeft: readonly(secondsLeft), isPaused: readonly(isPaused), restart, pauseWhile }
}
