import { listIn } from '@/core/lib/listIn'
import type { EcProduct, EcSku } from '@/core/records/ec/products'
import { MAX_QUANTITY } from '@/visitor/shared/cart'
import { isOnSale } from '@/visitor/shared/products/isOnSale'

/** The SKU that is selected at first: the first one on sale, or simply the first. */
export const initialSku = (skus: EcSku[]): EcSku | undefined => skus.find(isOnSale) ?? skus[0]

/** The largest quantity of a SKU in one order. */
export const maxQuantityOf = (sku: EcSku | undefined): number =>
  Math.min(MAX_QUANTITY, Math.max(1, Math.floor(sku?.stock ?? 1)))

export function picturesOf({ imagesJson, coverImage }: EcProduct): string[] {
  const pictures = listIn<unknown>(imagesJson).filter((one) => typeof one === 'string')
  if (pictures.length) return pictures
  return coverImage ? [coverImage] : []
}

/** Removes the markup from a description. Text such as "<5℃" is no markup, and stays. */
export const plainText = (content: string | undefined): string =>
  (content ?? '').replace(/<\/?[a-z!][^>]*>/gi, '').trim()
