/*
 * Defines the merchant's endpoints for its own name and for replies to reviews. A reply from the
 * office is signed as customer service, one from a merchant with the name of its shop.
 */
import { allow, signedIn, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { recordFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { replyTo, reviews } from '../reviewBook'
import { shopOf, shopWithAccess } from './merchantBook'
import { reviewsOf } from './merchantReviews'

/** Merchants reply to reviews of their own shop and products, the office to all. */
function reply(call: Call): void {
  const review = recordFrom(reviews, call)
  if (call.hasRight('ec:merchant:manage')) return replyTo(call, review, '景区客服')
  const shop = shopWithAccess(call, 'comment')
  // `includes` compares objects, not ids, so both lookups must return the same record from the
  // review table.
  if (!reviewsOf(call.scope, shop.merchantId).includes(review)) refuse('评价不存在')
  replyTo(call, review, shop.merchantName)
}

export const merchantArea: Area = {
  'GET /api/v1/ec/merchant/me': signedIn((call) => ({ merchantName: shopOf(call).merchantName })),
  'POST /api/v1/ec/merchant/ops/comment/reply': allow(['MERCHANT', 'ec:merchant:manage'], reply),
}
