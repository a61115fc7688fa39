import { defineStore } from 'pinia'
import { reactive } from 'vue'
import type { Id } from '@/core/records/common'
import { useAuthStore } from '@/core/session/auth'
import type { Spoken } from './useVoice'

/** What a visitor has to say under a post, as long as it isn't sent. */
export interface Draft {
  text: string
  recordings: Recorded[]
  /** How many messages like it the writer had there before, for each request that got no answer. */
  unanswered: Map<string, number>
}

export interface Recorded extends Spoken {
  /** Where it was uploaded to. */
  url?: string
  sending: boolean
}

/**
 * They wait in memory while the visitor looks at something else. A guest's goes on with whoever signs in; what
 * somebody signed in has written, the next one at the phone doesn't get.
 */
export const useDrafts = defineStore('buddyDrafts', () => {
  const auth = useAuthStore()
  const drafts = reactive(new Map<string, Draft>())

  function draftFor(postId: Id): Draft {
    const [guests, own] = [`${postId}`, auth.userId === null ? `${postId}` : `${postId} ${auth.userId}`]
    const known = [guests, own].map((key) => drafts.get(key))
    const begun = known.find((draft) => draft?.text || draft?.recordings.length)
    drafts.delete(guests)
    // What is under way comes back into an empty one when it fails.
    drafts.set(own, begun ?? known[1] ?? { text: '', recordings: [], unanswered: new Map() })
    return drafts.get(own)!
  }

  return { draftFor }
})
