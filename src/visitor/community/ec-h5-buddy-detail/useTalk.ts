import { reactive, type Ref } from 'vue'
import { ecBuddyApi } from '@/core/api/ec/buddies'
import type { BuddyMessage, BuddyMessageWrite, BuddyPostDetail } from '@/core/records/ec/buddies'
import { useAuthStore } from '@/core/session/auth'
import { attempt, toast } from '@/visitor/ui'
import { useOnce } from '@/visitor/ui/once'
import type { Spoken } from './useVoice'

/** What a visitor has to say under a post, as long as it isn't sent. */
export interface Draft {
  text: string
  recordings: Recorded[]
}

export interface Recorded extends Spoken {
  /** Where it was uploaded to. */
  url?: string
  sending: boolean
}

export const emptyDraft = (): Draft => ({ text: '', recordings: [] })

/** Sends what was typed and spoken. What doesn't arrive stays in the draft, and nothing arrives twice. */
export function useTalk(draft: Ref<Draft>, post: () => BuddyPostDetail, sent: () => unknown) {
  const auth = useAuthStore()
  const { once } = useOnce()

  const ownLike = (detail: BuddyPostDetail | null, isLike: (message: BuddyMessage) => boolean) =>
    (detail?.messages ?? []).filter(
      (message) => Number(message.userId) === Number(auth.userId) && isLike(message),
    ).length

  /** One more like it than before: then it has arrived, whatever became of the answer. */
  async function send(
    request: BuddyMessageWrite,
    isLike: (message: BuddyMessage) => boolean,
    failed: string,
  ) {
    const before = ownLike(post(), isLike)
    return once({
      request,
      about: JSON.stringify(request),
      send: () => ecBuddyApi.message(request),
      isDone: async () => ownLike(await ecBuddyApi.detail(request.postId), isLike) > before,
      failed,
    })
  }

  async function sendText(): Promise<void> {
    const content = draft.value.text.trim()
    draft.value.text = ''
    const request = { postId: Number(post().id), msgType: 'TEXT' as const, content }
    if (await send(request, (message) => message.content === content, '发送失败')) {
      toast('已发送', 'success')
      await sent()
    } else {
      // Before whatever was typed since.
      draft.value.text = [content, draft.value.text].filter(Boolean).join(' ')
    }
  }

  async function sendVoice(recorded: Recorded): Promise<void> {
    if (recorded.sending) return
    recorded.sending = true
    try {
      const voiceUrl = (recorded.url ??= await upload(recorded.file))
      if (!voiceUrl) return
      const { seconds: voiceSeconds } = recorded
      const request = { postId: Number(post().id), msgType: 'VOICE' as const, voiceUrl, voiceSeconds }
      if (!(await send(request, (message) => message.voiceUrl === voiceUrl, '语音发送失败'))) return
      drop(recorded)
      toast('语音已发送', 'success')
      await sent()
    } finally {
      recorded.sending = false
    }
  }

  async function upload(file: File): Promise<string | undefined> {
    const done = await attempt(() => ecBuddyApi.uploadVoice(file), '语音发送失败')
    const { url, fileUrl, path } = done?.reply ?? {}
    const address = url || fileUrl || path
    if (done && !address) toast('语音发送失败', 'error')
    return address
  }

  function drop(recorded: Recorded): void {
    draft.value.recordings = draft.value.recordings.filter((one) => one !== recorded)
  }

  function speak(spoken: Spoken): Promise<void> {
    const recorded = reactive({ ...spoken, sending: false })
    draft.value.recordings.push(recorded)
    return sendVoice(recorded)
  }

  return { sendText, sendVoice, speak, drop }
}
