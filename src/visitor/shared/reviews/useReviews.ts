import { ecBookingApi } from '@/core/api/ec/bookings'
import type { Id } from '@/core/records/common'
import type { Comment, CommentedKind } from '@/core/records/ec/bookings'
import { useOnce } from '@/core/use/once'
import { useLoad } from '@/visitor/ui'

const BEST_SCORE = 5

/** What visitors say of one thing, and how to add to it. */
export function useReviews(kind: CommentedKind, id: Id) {
  const load = () => ecBookingApi.comments({ bizType: kind, bizId: id })
  /** Without reviews the thing itself is still worth showing, so a failure isn't mentioned. */
  const { data: reviews, reload } = useLoad<Comment[]>(load, { initial: [] })
  const { create, unsure } = useOnce()

  function publish(content: string, userName: string) {
    const review = { bizType: kind, bizId: String(id), content, score: BEST_SCORE, userName }
    return create({
      request: review,
      send: () => ecBookingApi.addComment(review),
      alike: async () => (await load()).filter((one) => one.content === content),
      reload,
      said: '评价已发布',
      failed: '发表失败',
    })
  }

  return { reviews, reload, publish, unsure }
}

export function starsOf({ score }: Comment): string {
  const given = Math.round(Number(score))
  return '★'.repeat(given > 0 ? Math.min(given, BEST_SCORE) : BEST_SCORE)
}
