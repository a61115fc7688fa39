import { defineStore } from 'pinia'
import { reactive } from 'vue'
import type { Id } from '@/core/records/common'
import { useAuthStore } from '@/core/session/auth'
import type { VoiceClip } from './useVoiceRecording'

/** The unsent messages of a user for a post. */
export interface Draft {
  text: string
  clips: DraftClip[]
  /** For each request without a response: how many equal messages of the user the post had before it. */
  unanswered: Map<string, number>
}

export interface DraftClip extends VoiceClip {
  /** Set after its upload. */
  url?: string
  sending: boolean
}

/**
 * Keeps drafts in memory while the user opens other pages. A guest's draft passes to the user who signs in. The
 * draft of a signed-in user is not shown to the next one on this phone.
 */
export const useDrafts = defineStore('buddyDrafts', () => {
  const auth = useAuthStore()
  const drafts = reactive(new Map<string, Draft>())

  function draftFor(postId: Id): Draft {
    const guestKey = `${postId}`
    const ownKey = auth.userId === null ? guestKey : `${postId} ${auth.userId}`
    const guestDraft = drafts.get(guestKey)
    const ownDraft = drafts.get(ownKey)
    const filled = [guestDraft, ownDraft].find((draft) => draft?.text || draft?.clips.length)
    drafts.delete(guestKey)
    // An empty draft is kept too: a message that is being sent returns to it after a failure.
    drafts.set(ownKey, filled ?? ownDraft ?? { text: '', clips: [], unanswered: new Map() })
    return drafts.get(ownKey)!
  }

  return { draftFor }
})
