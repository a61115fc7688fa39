import { onScopeDispose, ref } from 'vue'
import { toast } from '@/visitor/ui'

/** What is used of the browser's speech recognition, which some know under a name of their own only. */
interface Recogniser {
  lang: string
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
  start: () => void
  stop: () => void
  abort: () => void
}

interface Offered {
  SpeechRecognition?: new () => Recogniser
  webkitSpeechRecognition?: new () => Recogniser
}

const DENIED = '麦克风权限被拒绝，请允许后重试'

/** What the visitor can do about it. Who stopped it needs no word. */
const PROBLEMS = new Map([
  ['not-allowed', DENIED],
  ['service-not-allowed', DENIED],
  ['audio-capture', '没有找到麦克风，请手动输入'],
  ['aborted', ''],
])

/** Listens for one sentence at a time, where the browser can. */
export function useListening(heard: (sentence: string) => void) {
  const isListening = ref(false)
  const recogniser = create()

  function create(): Recogniser | undefined {
    const { SpeechRecognition, webkitSpeechRecognition } = window as Offered
    const Offered = SpeechRecognition ?? webkitSpeechRecognition
    if (!Offered) return undefined
    const made = new Offered()
    made.lang = 'zh-CN'
    made.onresult = ({ results }) => {
      const sentence = results[0]?.[0]?.transcript
      if (!sentence) return
      // Its end comes a moment later, maybe after the answer, which would then not be read aloud.
      isListening.value = false
      heard(sentence)
    }
    made.onerror = ({ error }) => {
      isListening.value = false
      const problem = PROBLEMS.get(error) ?? '语音识别失败，请重试'
      if (problem) toast(problem, 'warning')
    }
    made.onend = () => (isListening.value = false)
    return made
  }

  function start(): void {
    if (!recogniser) return toast('当前浏览器不支持语音识别，请使用 Chrome/Edge 或手动输入', 'warning')
    try {
      recogniser.start()
      isListening.value = true
    } catch {
      isListening.value = false
      toast('语音识别启动失败', 'warning')
    }
  }

  function stop(): void {
    recogniser?.stop()
    isListening.value = false
  }

  onScopeDispose(() => recogniser?.abort())

  return { isListening, start, stop }
}
