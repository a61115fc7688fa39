import { onScopeDispose, readonly, ref } from 'vue'
import { useInterval } from '@/core/use/interval'

/** How long a visitor may stand still before the next one finds a clean screen. */
const PATIENCE_S = 120

/**
 * Counts down while nobody touches the screen. It rests while the page is hidden, and while `hold` does what
 * must not be left, such as a payment.
 */
export function useAttention(isInUse: () => boolean, whenGone: () => void) {
  const secondsLeft = ref(PATIENCE_S)
  const isHeld = ref(false)

  const renew = () => void (secondsLeft.value = PATIENCE_S)

  async function hold<T>(work: () => Promise<T>): Promise<T> {
    isHeld.value = true
    try {
      return await work()
    } finally {
      isHeld.value = false
      renew()
    }
  }

  useInterval(() => {
    if (document.hidden || isHeld.value || !isInUse()) return
    secondsLeft.value -= 1
    if (secondsLeft.value <= 0) whenGone()
  }, 1000)

  const signs = ['click', 'keydown'] as const
  for (const sign of signs) window.addEventListener(sign, renew, { capture: true })
  onScopeDispose(() => {
    for (const sign of signs) window.removeEventListener(sign, renew, { capture: true })
  })

  return { secondsLeft: readonly(secondsLeft), isHeld: readonly(isHeld), renew, hold }
}
