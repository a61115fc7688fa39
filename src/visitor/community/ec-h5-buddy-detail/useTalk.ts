/*
 * Sends the text and voice messages of a draft for one post, and keeps in the draft what failed.
 * `sendText` and `sendVoice` both go through `deliver`, which counts the user's equal messages in
 * the post to tell a lost response from a lost message. The counts live in the draft's
 * `unanswered`, so a later attempt can still use them. `sent` is called after a success, `refused`
 * when the service rejects a message.
 */
import { reactive } from 'vue'
import { ecBuddyApi } from '@/core/api/ec/buddies'
import { isRefusal } from '@/core/http'
import type { BuddyMessage, BuddyMessageWrite, BuddyPostDetail } from '@/core/records/ec/buddies'
import { useAuthStore } from '@/core/session/auth'
import { attempt, toast } from '@/visitor/ui'
import type { Draft, Recorded } from './drafts'
import type { Spoken } from './useVoice'

interface Ends {
  sent: (said: BuddyMessageWrite) => unknown
  /** The post may not be what the screen shows any more. */
  refused: () => unknown
}

/** Sends what was typed and spoken. What doesn't arrive stays in the draft, and nothing arrives twice. */
export function useTalk(draft: Draft, post: () => BuddyPostDetail, { sent, refused }: Ends) {
  const auth = useAuthStore()

  const ownLike = (detail: BuddyPostDetail | null, isLike: (message: BuddyMessage) => boolean) =>
    (detail?.messages ?? []).filter(
      (message) => Number(message.userId) === Number(auth.userId) && isLike(message),
    ).length

  /**
   * One more like it than before: then it has arrived, whatever became of the answer. It is looked for without
   * the notices of `useOnce`: in a talk, the next press on "send" should send.
   */
  async function deliver(request: BuddyMessageWrite, isLike: (message: BuddyMessage) => boolean) {
    const { unanswered } = draft
    const line = JSON.stringify(request)
    // An earlier attempt's count is kept, because the post may have been loaded since and already
    // contain the message. If it was 1, finding 2 means that the message has arrived.
    const before = unanswered.get(line) ?? ownLike(post(), isLike)
    const hasArrived = async () => ownLike(await ecBuddyApi.detail(request.postId), isLike) > before
    try {
      // The post is loaded first only for a request that went unanswered before.
      if (!unanswered.has(line) || !(await hasArrived())) await ecBuddyApi.message(request)
    } catch (error) {
      if (isRefusal(error)) {
        void refused()
        throw error
      }
      // If the post can't be loaded either, the message counts as not arrived, and the next
      // attempt checks again.
      if (!(await hasArrived().catch(() => false))) {
        unanswered.set(line, before)
        throw error
      }
    }
    unanswered.delete(line)
  }

  async function sendText(): Promise<void> {
    const content = draft.text.trim()
    // Emptied before sending, so that the user can type on. If "a" fails after "b" was typed, the
    // field holds "a b".
    draft.text = ''
    const request = { postId: Number(post().id), msgType: 'TEXT' as const, content }
    if (await attempt(() => deliver(request, (message) => message.content === content), '发送失败')) {
      toast('已发送', 'success')
      await sent(request)
    } else {
      // Before whatever was typed since.
      draft.text = [content, draft.text].filter(Boolean).join(' ')
    }
  }

  async function sendVoice(recorded: Recorded): Promise<void> {
    if (recorded.sending) return
    recorded.sending = true
    try {
      // The address is kept after the upload, so a retry doesn't upload again and repeats exactly
      // the same request, which `deliver` needs to recognise it.
      const voiceUrl = (recorded.url ??= await upload(recorded.file))
      if (!voiceUrl) return
      const { seconds: voiceSeconds } = recorded
      const request = { postId: Number(post().id), msgType: 'VOICE' as const, voiceUrl, voiceSeconds }
      const isIt = (message: BuddyMessage) => message.voiceUrl === voiceUrl
      if (!(await attempt(() => deliver(request, isIt), '语音发送失败'))) return
      drop(recorded)
      toast('语音已发送', 'success')
      await sent(request)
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
    draft.recordings = draft.recordings.filter((one) => one !== recorded)
  }

  function speak(spoken: Spoken): Promise<void> {
    // Reactive, so that the screen can follow `sending` while `sendVoice` changes it.
    const recorded = reactive({ ...spoken, sending: false })
    draft.recordings.push(recorded)
    return sendVoice(recorded)
  }

  return { sendText, sendVoice, speak, drop }
}
