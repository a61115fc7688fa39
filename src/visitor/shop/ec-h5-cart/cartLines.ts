import { ecProductApi } from '@/core/api/ec/products'
import { isRefusal } from '@/core/http'
import type { EcSku } from '@/core/records/ec/products'
import { MOST_AT_ONCE, readVisitorCart, type VisitorCartLine } from '@/visitor/shared/cart'
import { isOnSale } from '@/visitor/shared/products/isOnSale'

/** A line of the cart while its screen is open. */
export interface OpenLine extends VisitorCartLine {
  checked: boolean
  /** How many there are today; unknown until the service has said it. */
  stock?: number
}

export const openLines = (): OpenLine[] =>
  readVisitorCart().map((line) => ({
    ...line,
    quantity: Number(line.quantity) || 1,
    checked: true,
    stock: undefined,
  }))

export const canBeBought = ({ stock }: OpenLine): boolean => stock !== 0

/** How many of a line can be ordered. */
export const boundOf = ({ stock }: OpenLine): number => Math.min(MOST_AT_ONCE, stock || MOST_AT_ONCE)

/** What is wrong with a line, in a few words. */
export function noteOf({ stock, quantity }: OpenLine): string | undefined {
  if (stock === 0) return '已售罄或下架'
  return stock && quantity > stock ? `仅剩 ${stock} 件` : undefined
}

/** Gives the lines today's prices and stock. One that can't be bought any more is no longer chosen. */
export async function readAfresh(lines: OpenLine[]): Promise<void> {
  const asked = new Map<string, Promise<EcSku[] | undefined>>()
  const skusOf = (productId: string) => {
    const skus = asked.get(productId) ?? ecProductApi.skus(productId).catch(whatIsLeft)
    asked.set(productId, skus)
    return skus
  }
  await Promise.all(
    lines.map(async (line) => {
      const skus = await skusOf(String(line.productId))
      if (!skus) return
      const sku = skus.find(({ skuId }) => String(skuId) === String(line.skuId))
      line.price = sku?.priceYuan ?? line.price
      line.stock = sku && isOnSale(sku) ? sku.stock : 0
      if (!line.stock) line.checked = false
    }),
  )
}

/** A product that the service no longer has is gone; one that couldn't be asked for stays as it was. */
const whatIsLeft = (error: unknown): EcSku[] | undefined => (isRefusal(error) ? [] : undefined)
