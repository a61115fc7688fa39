import { onScopeDispose, ref, watch } from 'vue'
import { isSpeechEnabled, setSpeechEnabled, speak, unlockSpeech } from '@/core/lib/speech'

/** Approximate length of the greeting. */
const GREETING_MS = 2800

/** Speaks instructions, for visitors who can't see well or have never used a kiosk. */
export function useVoice() {
  const isOn = ref(isSpeechEnabled())
  let hasGreeted = false
  /** True while the greeting is spoken. The next text has to wait, or it would interrupt the greeting. */
  let isGreeting = false
  let waiting: ReturnType<typeof setTimeout> | undefined

  watch(isOn, (on) => {
    setSpeechEnabled(on)
    if (on) unlockSpeech()
  })

  const say = (text: string) => {
    if (text) speak(text, { soft: true, rate: 0.92, pitch: 1.22 })
  }

  /** Greets the first visitor. Call this from a click handler: otherwise the browser blocks speech. */
  function greetOnce(parkName?: string): void {
    unlockSpeech()
    isGreeting = !hasGreeted
    hasGreeted = true
    if (isGreeting) say(`欢迎光临${parkName || '本景区'}，请触摸屏幕选择购票或取票。`)
  }

  function announce(text: string): void {
    cancelAnnouncement()
    waiting = setTimeout(() => say(text), isGreeting ? GREETING_MS : 0)
    isGreeting = false
  }

  /** Cancels a text that is still waiting, because its visitor has left. */
  const cancelAnnouncement = () => clearTimeout(waiting)

  onScopeDispose(cancelAnnouncement)
  return { isOn, greetOnce, announce, cancelAnnouncement }
}
