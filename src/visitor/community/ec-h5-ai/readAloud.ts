import { onScopeDispose } from 'vue'
import { unlockSpeech } from '@/core/lib/speech'

const LONGEST = 200
const RATE = 1.05

/** Reads answers to the visitor, one after the other, where the phone has a voice. */
export function useReadAloud() {
  const engine = globalThis.speechSynthesis as SpeechSynthesis | undefined
  let isAllowed = false

  /** For the press that asks the first question, or begins to speak it: an iPhone reads nothing later that no press has allowed. */
  function allow(): void {
    if (!isAllowed) unlockSpeech()
    isAllowed = true
  }

  function read(text: string): void {
    try {
      const utterance = new SpeechSynthesisUtterance(text.replace(/\n/g, '，').slice(0, LONGEST))
      utterance.lang = 'zh-CN'
      utterance.rate = RATE
      utterance.voice = engine?.getVoices().find(({ lang }) => lang.startsWith('zh')) ?? null
      engine?.speak(utterance)
    } catch {
      // The answer stands on the screen.
    }
  }

  function hush(): void {
    try {
      engine?.cancel()
    } catch {
      // Then there is nothing to be heard.
    }
  }

  onScopeDispose(hush)

  return { allow, read, hush }
}
