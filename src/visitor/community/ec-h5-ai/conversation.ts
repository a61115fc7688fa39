import { getCurrentScope, ref, watch } from 'vue'
import { ecAiApi } from '@/core/api/ec/assistant'
import type { AiChatReply } from '@/core/records/ec/assistant'
import { useAuthStore } from '@/core/session/auth'
import { attempt } from '@/core/use/failure'
import type { ShowMessage } from '@/core/use/feedback'
import { toast } from '@/visitor/ui'

export interface Message extends Pick<AiChatReply, 'card' | 'suggestions'> {
  isMine?: boolean
  text: string
}

/** A conversation with the assistant. It is cleared when the user signs out, because it may be about their orders. */
export function useConversation(onAnswer: (answer: string) => void) {
  const messages = ref<Message[]>([])
  const pending = ref(false)
  let sessionId: string | undefined
  const auth = useAuthStore()
  const scope = getCurrentScope()!
  /** Shows failures only on this page: on another one, users wouldn't know what they are about. */
  const showMessage: ShowMessage = (sentence, tone) => {
    if (scope.active) toast(sentence, tone)
  }

  watch(
    () => auth.userId,
    () => {
      messages.value = []
      pending.value = false
      sessionId = undefined
    },
  )

  /** Must not be called while `pending`. */
  async function send(question: string): Promise<void> {
    messages.value.push({ isMine: true, text: question })
    pending.value = true
    const asker = auth.userId
    const done = await attempt(
      () => ecAiApi.chat({ message: question, sessionId }),
      'AI 服务暂不可用',
      showMessage,
    )
    if (!scope.active || auth.userId !== asker) return
    pending.value = false
    if (!done) {
      messages.value.push({ text: '抱歉，AI 服务暂时不可用，请稍后再试。' })
      return
    }
    const { answer, card, suggestions, sessionId: newSessionId } = done.reply ?? {}
    const text = answer || '抱歉，我没有理解你的问题。'
    sessionId = newSessionId || sessionId
    messages.value.push({ text, card, suggestions })
    onAnswer(text)
  }

  return { messages, pending, send }
}
