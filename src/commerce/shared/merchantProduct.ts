import { ecMerchantOpsApi } from '@/core/api/ec/merchants'
import { ecProductApi } from '@/core/api/ec/products'
import { formatYuan } from '@/core/lib/money'
import type { Id } from '@/core/records/common'
import { PRODUCT_PRICE_MAX, type MerchantOpsProduct } from '@/core/records/ec/merchants'
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { priceRange } from './priceRange'
import { OFF_SALE, ON_SALE } from './saleStatus'

export const isOnSale = ({ status }: MerchantOpsProduct): boolean => status === ON_SALE

export const hasSeveralPrices = ({ minPrice, maxPrice }: MerchantOpsProduct): boolean =>
  maxPrice !== undefined && maxPrice !== minPrice

/** Sets the same price for all SKUs of a product. The result is truthy when it was saved. */
export async function changePrice(
  id: Id,
  { productName, minPrice }: MerchantOpsProduct,
  price: number | null | undefined,
) {
  if (!price || price <= 0) {
    message.warning('售价必须大于 0')
    return
  }
  if (price > PRODUCT_PRICE_MAX) {
    message.warning(`售价不能超过 ${PRODUCT_PRICE_MAX} 元`)
    return
  }
  // The platform may have added a SKU or changed a price since the list was loaded.
  const skus = await attempt(() => ecProductApi.skus(id), '改价失败')
  if (!skus) return
  const prices = skus.reply.map(({ priceYuan }) => Number(priceYuan))
  const areAll = (expected: number) => prices.every((one) => one === expected)
  // After a lost response, all SKUs may already have the new price.
  const isExpected = areAll(Number(minPrice)) || areAll(price)
  if (!isExpected && !(await mayReplacePrices(productName, prices, price))) return
  const done = await attempt(() => ecMerchantOpsApi.updatePrice(id, null, price), '改价失败')
  if (done) message.success(`已改为 ${formatYuan(price)}`)
  return done
}

/** Asks before different prices become the same, or a price that was changed meanwhile is overwritten. */
function mayReplacePrices(productName: string, prices: number[], newPrice: number): Promise<boolean> {
  const [lowest, highest] = [Math.min(...prices), Math.max(...prices)]
  if (lowest < highest) {
    const question = `「${productName}」各规格的售价不同（${priceRange(lowest, highest)}）。改价后，所有规格都卖 ${formatYuan(newPrice)}。`
    return confirmed(question, { title: '统一售价', autofocus: false })
  }
  const question = `「${productName}」的售价刚被改为 ${formatYuan(lowest)}。仍要改为 ${formatYuan(newPrice)} 吗？`
  return confirmed(question, { title: '售价有变动', autofocus: false })
}

/** Puts a product on sale, or takes it off. */
export async function toggleOnSale(id: Id, product: MerchantOpsProduct) {
  const nextStatus = isOnSale(product) ? OFF_SALE : ON_SALE
  const done = await attempt(() => ecMerchantOpsApi.toggleOnline(id, nextStatus), '操作失败')
  if (done) message.success(nextStatus === ON_SALE ? '已上架' : '已下架')
  return done
}
