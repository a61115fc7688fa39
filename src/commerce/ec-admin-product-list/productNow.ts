import { ecProductApi } from '@/core/api/ec/products'
import { findRow } from '@/core/lib/paging'
import type { CatalogueProduct } from '@/core/records/ec/products'

/** The record as it is now. Only one that was given another name meanwhile is looked for among all of them. */
export async function productNow({
  productId,
  productName,
}: CatalogueProduct): Promise<CatalogueProduct | undefined> {
  const among = (keyword?: string) =>
    findRow(
      (page) => ecProductApi.managePage({ keyword, page, size: 100 }),
      (one) => one.productId === productId,
    )
  return (await among(productName)) ?? among()
}
