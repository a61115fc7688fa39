import { listIn } from '@/core/lib/listIn'
import type { EcProduct, EcSku } from '@/core/records/ec/products'
import { MOST_AT_ONCE } from '@/visitor/shared/cart'
import { isOnSale } from '@/visitor/shared/products/isOnSale'

/** The SKU that a product opens with; of one that is sold out, the first. */
export const firstChoice = (skus: EcSku[]): EcSku | undefined => skus.find(isOnSale) ?? skus[0]

/** How many of a SKU can be bought at once. */
export const quantityBound = (sku: EcSku | undefined): number =>
  Math.min(MOST_AT_ONCE, Math.max(1, Math.floor(sku?.stock ?? 1)))

export function picturesOf({ imagesJson, coverImage }: EcProduct): string[] {
  const pictures = listIn<unknown>(imagesJson).filter((one) => typeof one === 'string')
  if (pictures.length) return pictures
  return coverImage ? [coverImage] : []
}

/** The description comes with markup, which is never drawn. "<5℃" is none. */
export const plainText = (content: string | undefined): string =>
  (content ?? '').replace(/<\/?[a-z!][^>]*>/gi, '').trim()
