import { allow, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { named } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { answer, reviews } from '../reviewBook'
import { shopOf, shopWith } from './merchantBook'
import { reviewsOf } from './merchantReviews'

/** A merchant answers what was written about its own shop and products, the office whatever there is. */
function reply(call: Call): void {
  const review = named(reviews, call)
  if (call.may('ec:merchant:manage')) return answer(call, review, '景区客服')
  const shop = shopWith(call, 'comment')
  if (!reviewsOf(call.scope, shop.merchantId).includes(review)) refuse('评价不存在')
  answer(call, review, shop.merchantName)
}

export const merchantArea: Area = {
  'GET /api/v1/ec/merchant/me': signedIn((call) => ({ merchantName: shopOf(call).merchantName })),
  'POST /api/v1/ec/merchant/ops/comment/reply': allow(['MERCHANT', 'ec:merchant:manage'], reply),
}
