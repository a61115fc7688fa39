import type { Scope } from '../../core/world'
import { products } from '../products/productBook'
import { reviews, type Review } from '../reviewBook'

/** Reviews of a merchant and of its products. */
export const reviewsOf = (scope: Scope, merchantId: number): Review[] =>
  reviews(scope).where(({ bizType, bizId }) =>
    bizType === 'MERCHANT'
      ? bizId === String(merchantId)
      : bizType === 'PRODUCT' && products(scope).find(bizId)?.merchantId === merchantId,
  )

/** The average of up to five stars, with one decimal; undefined without reviews. */
export function scoreOf(scope: Scope, merchantId: number): number | undefined {
  const scores = reviewsOf(scope, merchantId).flatMap(({ score }) => score ?? [])
  if (!scores.length) return undefined
  return Math.round((scores.reduce((sum, score) => sum + score, 0) / scores.length) * 10) / 10
}
