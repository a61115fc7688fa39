import { ecProductApi } from '@/core/api/ec/products'
import { findRow } from '@/core/lib/paging'
import type { CatalogueProduct } from '@/core/records/ec/products'

/** Loads the current record. Searches all products only if the product was renamed meanwhile. */
export async function loadCurrentProduct({
  productId,
  productName,
}: CatalogueProduct): Promise<CatalogueProduct | undefined> {
  const search = (keyword?: string) =>
    findRow(
      (page) => ecProductApi.managePage({ keyword, page, size: 100 }),
      (one) => one.productId === productId,
    )
  return (await search(productName)) ?? search()
}
