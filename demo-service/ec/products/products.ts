/*
 * Serves the shop's catalogue to visitors: categories, product lists, a product's details and its
 * SKUs. Lists and details build the same view from the stored product, its SKUs, its sales and its
 * merchant. Cost prices appear only in the SKU route, and only for callers with the product
 * administration right.
 */
import type { EcProduct } from '../../../src/core/records/ec/products'
import { guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { by, listOf, recordFrom, pageOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { merchants, phoneOf } from '../merchants/merchantBook'
import { scoreOf } from '../merchants/merchantReviews'
import { categories, isListed, isOffered, products, skusOf, type Product } from './productBook'
import { salesOf, skuView, skuWithCost } from './productViews'

/** A product as visitors see it. */
function productView(scope: Scope, product: Product): EcProduct & { id: number } {
  const skuList = skusOf(scope, product).map(skuView)
  // A product with neither SKUs nor a price of its own gets no prices from salesOf, so the 0
  // remains as its minimum.
  const sales = { minPriceYuan: 0, ...salesOf(scope, product) }
  // Exact comparison of decimals works here because both sides divide the same cents by 100.
  // Nothing matches when the minimum is the product's own price, and the original price is then
  // left undefined.
  const cheapest = skuList.find(({ priceYuan }) => priceYuan === sales.minPriceYuan)
  const { productId, productName, subtitle, coverImage, categoryCode, refundRule, viewCount } = product
  // The park's own products have no merchant; name and card are then undefined. The card is built
  // field by field so that account data in the merchant's record stays out of the reply.
  const merchant = merchants(scope).find(product.merchantId)
  return {
    id: productId,
    productId,
    productName,
    subtitle,
    coverImage,
    categoryCode,
    refundRule,
    viewCount,
    ...sales,
    imagesJson: JSON.stringify(product.images),
    categoryDesc: categories(scope).find(categoryCode)?.categoryName,
    originalMinPriceYuan: cheapest?.originalPriceYuan,
    merchantId: product.merchantId,
    merchantName: merchant?.merchantName,
    merchantCard: merchant && {
      merchantName: merchant.merchantName,
      score: scoreOf(scope, merchant.merchantId),
      openTime: merchant.openTime,
      address: merchant.address,
      ...phoneOf(merchant),
      longitude: merchant.longitude ?? undefined,
      latitude: merchant.latitude ?? undefined,
    },
    detailContent: product.detailContent,
    skuList,
  }
}

const onSale = (view: (product: Product, call: Call) => unknown) =>
  pageOf(products, {
    search: ['productName', 'subtitle'],
    filterBy: ['categoryCode', 'merchantId'],
    // Stricter than the check in detail: a real-name ticket is missing from the lists, yet its own
    // page still opens.
    only: (product, { scope }) => isListed(scope, product),
    order: by('sortOrder'),
    view,
  })

/**
 * The refusal comes before the count, so failed requests add no views. The increase is written to
 * the stored product, and the reply already includes this visit.
 */
function detail(call: Call) {
  const product = recordFrom(products, call)
  if (!isOffered(call.scope, product)) refuse('商品不存在或已下架')
  product.viewCount += 1
  return productView(call.scope, product)
}

export const productArea: Area = guests({
  'GET /api/v1/ec/product/category/list': listOf(categories, { order: by('sortOrder') }),
  'GET /api/v1/ec/product/list': onSale((product, { scope }) => productView(scope, product)),
  'GET /api/v1/ec/product/with-merchant': onSale((product, { scope }) => {
    // The same merchant data goes out under two names, merchant and merchantCard.
    const view = productView(scope, product)
    return { ...view, merchant: view.merchantCard }
  }),
  'GET /api/v1/ec/product/{productId}': detail,
  'GET /api/v1/ec/product/{productId}/sku': (call) =>
    skusOf(call.scope, recordFrom(products, call)).map(
      call.hasRight('ec:product:admin') ? skuWithCost : skuView,
    ),
})
