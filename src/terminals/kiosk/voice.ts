import { onScopeDispose, ref, watch } from 'vue'
import { isSpeechEnabled, setSpeechEnabled, speak, unlockSpeech } from '@/core/lib/speech'

const GREETING_TAKES_MS = 2800

/** Says what to do next, to people who see badly or never used such a machine. */
export function useVoice() {
  const isOn = ref(isSpeechEnabled())
  let hasGreeted = false
  /** The greeting is being spoken: what comes next would cut it short. */
  let isGreeting = false
  let waiting: ReturnType<typeof setTimeout> | undefined

  watch(isOn, (on) => {
    setSpeechEnabled(on)
    if (on) unlockSpeech()
  })

  const say = (text: string) => void (text && speak(text, { soft: true, rate: 0.92, pitch: 1.22 }))

  /** Welcomes the first visitor; called while a press is handled, or the browser allows no speech. */
  function greetOnce(parkName?: string): void {
    unlockSpeech()
    isGreeting = !hasGreeted
    hasGreeted = true
    if (isGreeting) say(`欢迎光临${parkName || '本景区'}，请触摸屏幕选择购票或取票。`)
  }

  function announce(text: string): void {
    hush()
    waiting = setTimeout(() => say(text), isGreeting ? GREETING_TAKES_MS : 0)
    isGreeting = false
  }

  /** What still waits to be said was meant for somebody who has gone. */
  const hush = () => clearTimeout(waiting)

  onScopeDispose(hush)
  return { isOn, greetOnce, announce, hush }
}
