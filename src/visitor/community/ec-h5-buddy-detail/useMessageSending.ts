import { reactive } from 'vue'
import { ecBuddyApi } from '@/core/api/ec/buddies'
import { isRefusal } from '@/core/http'
import type { BuddyMessage, BuddyMessageWrite, BuddyPostDetail } from '@/core/records/ec/buddies'
import { useAuthStore } from '@/core/session/auth'
import { attempt, toast } from '@/visitor/ui'
import type { Draft, DraftClip } from './drafts'
import type { VoiceClip } from './useVoiceRecording'

interface Callbacks {
  sent: (message: BuddyMessageWrite) => unknown
  /** The post may have changed since it was loaded, and should be loaded again. */
  refused: () => unknown
}

/** Sends text and voice messages. A failed one stays in the draft, and none is sent twice. */
export function useMessageSending(draft: Draft, post: () => BuddyPostDetail, { sent, refused }: Callbacks) {
  const auth = useAuthStore()

  /** Number of the user's own messages that match. */
  const countOwn = (detail: BuddyPostDetail | null, isLike: (message: BuddyMessage) => boolean) =>
    (detail?.messages ?? []).filter(
      (message) => Number(message.userId) === Number(auth.userId) && isLike(message),
    ).length

  /**
   * Sends a message, unless it has arrived already although its response was lost: then the post has one more equal
   * message than before. `useOnce` would show dialogs, which interrupt a conversation.
   */
  async function deliver(request: BuddyMessageWrite, isLike: (message: BuddyMessage) => boolean) {
    const { unanswered } = draft
    const key = JSON.stringify(request)
    const countBefore = unanswered.get(key) ?? countOwn(post(), isLike)
    const hasArrived = async () => countOwn(await ecBuddyApi.detail(request.postId), isLike) > countBefore
    try {
      const hasArrivedEarlier = unanswered.has(key) && (await hasArrived())
      if (!hasArrivedEarlier) await ecBuddyApi.message(request)
    } catch (error) {
      if (isRefusal(error)) {
        void refused()
        throw error
      }
      const hasArrivedAnyway = await hasArrived().catch(() => false)
      if (!hasArrivedAnyway) {
        unanswered.set(key, countBefore)
        throw error
      }
    }
    unanswered.delete(key)
  }

  async function sendText(): Promise<void> {
    const content = draft.text.trim()
    draft.text = ''
    const request = { postId: Number(post().id), msgType: 'TEXT' as const, content }
    if (await attempt(() => deliver(request, (message) => message.content === content), '发送失败')) {
      toast('已发送', 'success')
      await sent(request)
    } else {
      // Puts the message back, in front of the text that was typed meanwhile.
      draft.text = [content, draft.text].filter(Boolean).join(' ')
    }
  }

  async function sendVoice(clip: DraftClip): Promise<void> {
    if (clip.sending) return
    clip.sending = true
    try {
      clip.url ??= await upload(clip.file)
      const voiceUrl = clip.url
      if (!voiceUrl) return
      const { seconds: voiceSeconds } = clip
      const request = { postId: Number(post().id), msgType: 'VOICE' as const, voiceUrl, voiceSeconds }
      const isSameClip = (message: BuddyMessage) => message.voiceUrl === voiceUrl
      if (!(await attempt(() => deliver(request, isSameClip), '语音发送失败'))) return
      removeClip(clip)
      toast('语音已发送', 'success')
      await sent(request)
    } finally {
      clip.sending = false
    }
  }

  async function upload(file: File): Promise<string | undefined> {
    const done = await attempt(() => ecBuddyApi.uploadVoice(file), '语音发送失败')
    const { url, fileUrl, path } = done?.reply ?? {}
    const address = url || fileUrl || path
    if (done && !address) toast('语音发送失败', 'error')
    return address
  }

  function removeClip(clip: DraftClip): void {
    draft.clips = draft.clips.filter((one) => one !== clip)
  }

  function addClip(recorded: VoiceClip): Promise<void> {
    const clip = reactive({ ...recorded, sending: false })
    draft.clips.push(clip)
    return sendVoice(clip)
  }

  return { sendText, sendVoice, addClip, removeClip }
}
