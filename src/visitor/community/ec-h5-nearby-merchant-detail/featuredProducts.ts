import { entriesIn } from '@/core/lib/typed'
import type { NearbyStore } from '@/core/records/ec/nearby'

/** Its items, also where only the text came that somebody typed. */
export const featuredProductsOf = ({ featuredProductList, featuredProducts }: NearbyStore): string[] =>
  featuredProductList?.length ? featuredProductList : entriesIn(featuredProducts)
