import { ecProductApi } from '@/core/api/ec/products'
import { isRefusal } from '@/core/http'
import type { EcSku } from '@/core/records/ec/products'
import { MAX_QUANTITY, readVisitorCart, type VisitorCartLine } from '@/visitor/shared/cart'
import { isOnSale } from '@/visitor/shared/products/isOnSale'

/** A line on the cart page: a stored line with its selection and stock. */
export interface CartPageLine extends VisitorCartLine {
  checked: boolean
  /** Current stock. Undefined until it has loaded. */
  stock?: number
}

/** Reads the stored cart. All lines are selected at first. */
export const readCartPageLines = (): CartPageLine[] =>
  readVisitorCart().map((line) => ({
    ...line,
    quantity: Number(line.quantity) || 1,
    checked: true,
    stock: undefined,
  }))

export const canBeBought = ({ stock }: CartPageLine): boolean => stock !== 0

/** The largest quantity of a line that can be ordered. */
export const maxQuantityOf = ({ stock }: CartPageLine): number =>
  Math.min(MAX_QUANTITY, stock || MAX_QUANTITY)

/** A warning about the stock of a line. */
export function stockWarningOf({ stock, quantity }: CartPageLine): string | undefined {
  if (stock === 0) return '已售罄或下架'
  return stock && quantity > stock ? `仅剩 ${stock} 件` : undefined
}

/** Updates price and stock of the lines. Lines that can't be bought any more are deselected. */
export async function updatePrices(lines: CartPageLine[]): Promise<void> {
  const requests = new Map<string, Promise<EcSku[] | undefined>>()
  const skusOf = (productId: string) => {
    const skus = requests.get(productId) ?? ecProductApi.skus(productId).catch(noSkusIfDeleted)
    requests.set(productId, skus)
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

/** A refusal means that the product no longer exists. After any other error, its lines stay unchanged. */
const noSkusIfDeleted = (error: unknown): EcSku[] | undefined => (isRefusal(error) ? [] : undefined)
