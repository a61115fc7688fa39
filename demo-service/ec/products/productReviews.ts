/*
 * Lets the office read, answer and show or hide product reviews, and count them by category. The
 * review store also holds reviews of other kinds, so the list and the counts first narrow it to
 * products. A review is pending as long as it has no reply text.
 */
import type { ReviewCount } from '../../../src/core/records/ec/reviews'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { oneOf } from '../../core/input'
import { changeIn, recordFrom, pageOf } from '../../core/lists'
import { replyTo, reviewForStaff, reviews, type Review } from '../reviewBook'
import { categories, products } from './productBook'

const isOfProduct = ({ bizType }: Review) => bizType === 'PRODUCT'

function counts({ scope }: Call): ReviewCount[] {
  const ofProducts = reviews(scope).where(isOfProduct)
  return categories(scope)
    .all()
    .map(({ categoryCode }) => {
      // A review knows only its product's id, so the category is looked up through the product.
      // Reviews of a deleted product match no category and aren't counted.
      const categoryReviews = ofProducts.filter(
        ({ bizId }) => products(scope).find(bizId)?.categoryCode === categoryCode,
      )
      return {
        categoryCode,
        total: categoryReviews.length,
        pending: categoryReviews.filter((one) => !one.replyContent).length,
      }
    })
    .filter(({ total }) => total > 0)
}

export const productReviewArea: Area = allow('ec:product:admin', {
  'GET /api/v1/ec/admin/product/comments': pageOf(reviews, {
    // Query values arrive as text, hence the comparison with 'true'; any other value lists
    // answered reviews as well.
    only: (review, { query }) =>
      isOfProduct(review) && !(query.onlyPending === 'true' && review.replyContent),
    view: (review, { scope }) => reviewForStaff(scope, review),
  }),
  'GET /api/v1/ec/admin/product/comments/overview': counts,
  'POST /api/v1/ec/admin/product/comments/reply': (call) =>
    replyTo(call, recordFrom(reviews, call), '景区客服'),
  'PUT /api/v1/ec/admin/product/comments/status': changeIn(reviews, { status: oneOf([1, 2]) }),
})
