import { splitList } from '@/core/lib/typed'
import type { NearbyStore } from '@/core/records/ec/nearby'

/** Some services send no list, but only the typed text. It is split here. */
export const featuredProductsOf = ({ featuredProductList, featuredProducts }: NearbyStore): string[] =>
  featuredProductList?.length ? featuredProductList : splitList(featuredProducts)
