import { onScopeDispose } from 'vue'
import { unlockSpeech } from '@/core/lib/speech'

const MAX_CHARACTERS = 200
const RATE = 1.05

/** Reads answers aloud, one after the other, if the browser supports it. */
export function useReadAloud() {
  const engine = globalThis.speechSynthesis as SpeechSynthesis | undefined
  let isAllowed = false

  /** Must be called within a click or tap: iOS blocks speech until it was started by one. */
  function allow(): void {
    if (!isAllowed) unlockSpeech()
    isAllowed = true
  }

  function read(text: string): void {
    try {
      const utterance = new SpeechSynthesisUtterance(text.replace(/\n/g, '，').slice(0, MAX_CHARACTERS))
      utterance.lang = 'zh-CN'
      utterance.rate = RATE
      utterance.voice = engine?.getVoices().find(({ lang }) => lang.startsWith('zh')) ?? null
      engine?.speak(utterance)
    } catch {
      // The answer is also on the screen.
    }
  }

  function stop(): void {
    try {
      engine?.cancel()
    } catch {
      // Without speech synthesis there is nothing to stop.
    }
  }

  onScopeDispose(stop)

  return { allow, read, stop }
}
