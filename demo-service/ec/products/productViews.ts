import type { EcSku } from '../../../src/core/records/ec/products'
import type { Scope } from '../../core/world'
import { skusOf, type Product, type Sku } from './productBook'

const yuan = (cents: number) => cents / 100

export const skuView = (sku: Sku): EcSku => ({
  skuId: sku.skuId,
  skuName: sku.skuName,
  priceYuan: yuan(sku.priceCent),
  originalPriceYuan: sku.originalCent ? yuan(sku.originalCent) : null,
  stock: sku.stock,
  status: sku.status,
})

/** The same for administrators. */
export const skuWithCost = (sku: Sku): EcSku => ({
  ...skuView(sku),
  costPriceYuan: sku.costCent ? yuan(sku.costCent) : null,
})

/** From what price to what price a product is sold, under the names of all its readers; a new one may have none. */
export function pricesOf(scope: Scope, product: Product) {
  const cents = skusOf(scope, product).map(({ priceCent }) => priceCent)
  if (!cents.length && product.priceCent !== undefined) cents.push(product.priceCent)
  if (!cents.length) return {}
  const [minPrice, maxPrice] = [yuan(Math.min(...cents)), yuan(Math.max(...cents))]
  return { minPrice, maxPrice, minPriceYuan: minPrice, maxPriceYuan: maxPrice }
}
