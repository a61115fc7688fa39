import { ecMerchantOpsApi } from '@/core/api/ec/merchants'
import { ecProductApi } from '@/core/api/ec/products'
import { formatYuan } from '@/core/lib/money'
import type { Id } from '@/core/records/common'
import { PRODUCT_PRICE_MAX, type MerchantOpsProduct } from '@/core/records/ec/merchants'
import { attempt, confirmed } from '@/core/ui/actions'
import { message } from '@/core/ui/message'
import { priceRange } from './priceRange'

export const isOnShelf = ({ status }: MerchantOpsProduct): boolean => status === 1

export const hasSeveralPrices = ({ minPrice, maxPrice }: MerchantOpsProduct): boolean =>
  maxPrice !== undefined && maxPrice !== minPrice

/** Gives all sizes of a product one price. Truthy once it is done. */
export async function changePrice(
  id: Id,
  { productName, minPrice }: MerchantOpsProduct,
  price: number | null | undefined,
) {
  if (!price || price <= 0) return void message.warning('售价必须大于 0')
  if (price > PRODUCT_PRICE_MAX) return void message.warning(`售价不能超过 ${PRODUCT_PRICE_MAX} 元`)
  // Since the list was loaded, the office may have added a size or set another price.
  const sizes = await attempt(() => ecProductApi.skus(id), '改价失败')
  if (!sizes) return
  const prices = sizes.reply.map(({ priceYuan }) => Number(priceYuan))
  const [lowest, highest] = [Math.min(...prices), Math.max(...prices)]
  const [title, question] =
    lowest < highest
      ? [
          '统一售价',
          `「${productName}」各规格的售价不同（${priceRange(lowest, highest)}）。改价后，所有规格都卖 ${formatYuan(price)}。`,
        ]
      : [
          '售价有变动',
          `「${productName}」的售价刚被改为 ${formatYuan(lowest)}。仍要改为 ${formatYuan(price)} 吗？`,
        ]
  // It can also be the one that was just sent, and got no answer.
  const isKnown = [Number(minPrice), price].some((known) => prices.every((one) => one === known))
  if (!isKnown && !(await confirmed(question, { title, autofocus: false }))) return
  const done = await attempt(() => ecMerchantOpsApi.updatePrice(id, null, price), '改价失败')
  if (done) message.success(`已改为 ${formatYuan(price)}`)
  return done
}

/** Puts it on the shelf, or takes it off. */
export async function moveOnShelf(id: Id, product: MerchantOpsProduct) {
  const status = isOnShelf(product) ? 2 : 1
  const done = await attempt(() => ecMerchantOpsApi.toggleOnline(id, status), '操作失败')
  if (done) message.success(status === 1 ? '已上架' : '已下架')
  return done
}
