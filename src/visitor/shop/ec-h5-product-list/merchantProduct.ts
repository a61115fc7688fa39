import type { EcProduct } from '@/core/records/ec/products'

const SALE_WEIGHT = 3

/** Popularity of a product. A sale counts as much as three views. */
export const hotScoreOf = ({ salesCount, viewCount }: EcProduct): number =>
  (Number(salesCount) || 0) * SALE_WEIGHT + (Number(viewCount) || 0)
