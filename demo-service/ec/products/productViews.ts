import type { EcSku } from '../../../src/core/records/ec/products'
import type { Scope } from '../../core/world'
import { soldOf } from '../orders/shopSales'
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

/** A SKU with its cost price, which only administrators see. */
export const skuWithCost = (sku: Sku): EcSku => ({
  ...skuView(sku),
  costPriceYuan: sku.costCent ? yuan(sku.costCent) : null,
})

/** Quantity sold and price range, with the field names of all screens. A new product may have no price yet. */
export function salesOf(scope: Scope, product: Product) {
  const salesCount = soldOf(scope, product)
  const cents = skusOf(scope, product).map(({ priceCent }) => priceCent)
  if (!cents.length && product.priceCent !== undefined) cents.push(product.priceCent)
  if (!cents.length) return { salesCount }
  const minPrice = yuan(Math.min(...cents))
  const maxPrice = yuan(Math.max(...cents))
  return { salesCount, minPrice, maxPrice, minPriceYuan: minPrice, maxPriceYuan: maxPrice }
}
