import { ecBookingApi } from '@/core/api/ec/bookings'
import type { Id } from '@/core/records/common'
import type { VisitorComment, CommentedKind } from '@/core/records/ec/bookings'
import { useOnce } from '@/core/use/once'
import { useLoad } from '@/visitor/ui'

const BEST_SCORE = 5

/** Loads the reviews of a product, show or transit line, and publishes new ones. */
export function useReviews(kind: CommentedKind, id: Id) {
  const load = () => ecBookingApi.comments({ bizType: kind, bizId: id })
  // The screen shows no `failure`, because it is useful without its reviews.
  const { data: reviews, reload } = useLoad<VisitorComment[]>(load, { initial: [] })
  const { create, isResultUnknown } = useOnce()

  function publish(content: string, userName: string) {
    const review = { bizType: kind, bizId: String(id), content, score: BEST_SCORE, userName }
    return create({
      request: review,
      send: () => ecBookingApi.addComment(review),
      findSimilar: async () => (await load()).filter((one) => one.content === content),
      reload,
      successMessage: '评价已发布',
      failed: '发表失败',
    })
  }

  return { reviews, reload, publish, isResultUnknown }
}

export function starsOf({ score }: VisitorComment): string {
  const stars = Math.round(Number(score))
  return '★'.repeat(stars > 0 ? Math.min(stars, BEST_SCORE) : BEST_SCORE)
}
