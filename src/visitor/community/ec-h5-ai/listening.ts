import { onScopeDispose, ref } from 'vue'
import { toast } from '@/visitor/ui'

/** The part of the browser's SpeechRecognition that is used here. */
interface Recogniser {
  lang: string
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
  start: () => void
  stop: () => void
  abort: () => void
}

/** Some browsers have it only with a prefix. */
interface SpeechWindow {
  SpeechRecognition?: new () => Recogniser
  webkitSpeechRecognition?: new () => Recogniser
}

const DENIED = '麦克风权限被拒绝，请允许后重试'

/** Messages by error code. "aborted" needs none: the visitor has stopped it. */
const PROBLEMS = new Map([
  ['not-allowed', DENIED],
  ['service-not-allowed', DENIED],
  ['audio-capture', '没有找到麦克风，请手动输入'],
  ['aborted', ''],
])

/** Recognises one spoken sentence at a time, if the browser supports it. */
export function useListening(onSentence: (sentence: string) => void) {
  const isListening = ref(false)
  const recogniser = create()

  function create(): Recogniser | undefined {
    const { SpeechRecognition, webkitSpeechRecognition } = window as SpeechWindow
    const Recognition = SpeechRecognition ?? webkitSpeechRecognition
    if (!Recognition) return undefined
    const created = new Recognition()
    created.lang = 'zh-CN'
    created.onresult = ({ results }) => {
      const sentence = results[0]?.[0]?.transcript
      if (!sentence) return
      // `onend` comes later, maybe after the answer, which is read aloud only while not listening.
      isListening.value = false
      onSentence(sentence)
    }
    created.onerror = ({ error }) => {
      isListening.value = false
      const problem = PROBLEMS.get(error) ?? '语音识别失败，请重试'
      if (problem) toast(problem, 'warning')
    }
    created.onend = () => (isListening.value = false)
    return created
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
