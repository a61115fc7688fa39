import type { EcProduct } from '@/core/records/ec/products'

const SALE_WEIGHT = 3

/** How much a product is recommended: what was bought counts more than what was looked at. */
export const hotScore = ({ salesCount, viewCount }: EcProduct): number =>
  (Number(salesCount) || 0) * SALE_WEIGHT + (Number(viewCount) || 0)
