import { ecProductApi } from '@/core/api/ec/products'
import { findRow } from '@/core/lib/paging'
import type { CatalogueProduct } from '@/core/records/ec/products'

/** The record as it is now. It is looked for among all of them, for it may have been given another name. */
export const productNow = ({ productId }: CatalogueProduct): Promise<CatalogueProduct | undefined> =>
  findRow(
    (page) => ecProductApi.managePage({ page, size: 100 }),
    (one) => one.productId === productId,
  )
