import { ecBookingApi } from '@/core/api/ec/bookings'
import { isRefusal } from '@/core/http'
import type { Id } from '@/core/records/common'
import type { Comment, CommentedKind } from '@/core/records/ec/bookings'
import { useLoad } from '@/visitor/ui'

const BEST_SCORE = 5

/** What visitors say of one thing, and how to add to it. */
export function useReviews(kind: CommentedKind, id: Id) {
  const load = () => ecBookingApi.comments({ bizType: kind, bizId: id })
  /** Without reviews the thing itself is still worth showing, so a failure isn't mentioned. */
  const { data: reviews, reload } = useLoad<Comment[]>(load, { initial: [] })

  /** The last review, as long as nobody has answered it, and those that were there before it. */
  let unanswered: { content: string; before: Id[] } | undefined

  const isListed = async () =>
    (await load()).some(
      ({ commentId, content }) => content === unanswered?.content && !unanswered.before.includes(commentId),
    )

  /** Fails with nothing published, or not knowing. The same text again is then looked for before it is sent. */
  async function publish(content: string, userName: string): Promise<void> {
    if (unanswered?.content !== content || !(await isListed())) {
      unanswered = { content, before: (await load()).map(({ commentId }) => commentId) }
      const review = { bizType: kind, bizId: String(id), content, score: BEST_SCORE, userName }
      try {
        await ecBookingApi.addComment(review)
      } catch (error) {
        if (isRefusal(error) || !(await isListed())) throw error
      }
    }
    unanswered = undefined
    await reload()
  }

  return { reviews, reload, publish }
}

export function starsOf({ score }: Comment): string {
  const given = Math.round(Number(score))
  return '★'.repeat(given > 0 ? Math.min(given, BEST_SCORE) : BEST_SCORE)
}
