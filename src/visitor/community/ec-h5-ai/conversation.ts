import { getCurrentScope, ref, watch } from 'vue'
import { ecAiApi } from '@/core/api/ec/assistant'
import type { AiChatReply } from '@/core/records/ec/assistant'
import { useAuthStore } from '@/core/session/auth'
import { attempt } from '@/core/use/failure'
import type { Tell } from '@/core/use/voice'
import { toast } from '@/visitor/ui'

export interface Message extends Pick<AiChatReply, 'card' | 'suggestions'> {
  isMine?: boolean
  text: string
}

/**
 * One talk with the assistant. It begins with the screen and ends with it, or with its visitor's session: the next
 * one at the phone must not read about their orders.
 */
export function useConversation(answered: (answer: string) => void) {
  const messages = ref<Message[]>([])
  const pending = ref(false)
  let sessionId: string | undefined
  const auth = useAuthStore()
  const scope = getCurrentScope()!
  /** On another page nobody knows what a failure is about. */
  const tell: Tell = (sentence, tone) => {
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

  /** One question at a time. */
  async function ask(question: string): Promise<void> {
    messages.value.push({ isMine: true, text: question })
    pending.value = true
    const asker = auth.userId
    const done = await attempt(() => ecAiApi.chat({ message: question, sessionId }), 'AI 服务暂不可用', tell)
    if (!scope.active || auth.userId !== asker) return
    pending.value = false
    if (!done) {
      messages.value.push({ text: '抱歉，AI 服务暂时不可用，请稍后再试。' })
      return
    }
    const { answer, card, suggestions, ...reply } = done.reply ?? {}
    const text = answer || '抱歉，我没有理解你的问题。'
    sessionId = reply.sessionId || sessionId
    messages.value.push({ text, card, suggestions })
    answered(text)
  }

  return { messages, pending, ask }
}
