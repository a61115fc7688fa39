/*
 * Turns a product record into the values of an editable form, with a default for each missing
 * field. Saving needs numbers again, so the text fields have to be checked first.
 */
import type { NumberLike } from '@/core/lib/money'
import type { SectionProduct } from '@/core/records/ec/products'

/**
 * Only null and undefined become empty. A coordinate of 0 stays "0".
 */
const textOf = (value: NumberLike) => String(value ?? '')

/** Form values of a product. */
export const formOf = (product: Partial<SectionProduct>) => ({
  categoryCode: product.categoryCode ?? '',
  productName: product.productName ?? '',
  subtitle: product.subtitle ?? '',
  brief: product.brief ?? '',
  notice: product.notice ?? '',
  coverImage: product.coverImage ?? '',
  detailContent: product.detailContent ?? '',
  address: product.address ?? '',
  longitude: textOf(product.lng),
  latitude: textOf(product.lat),
  contactPhone: product.contactPhone ?? '',
  merchantId: textOf(product.merchantId),
  sortOrder: product.sortOrder ?? 0,
  status: product.status ?? 0,
})
/**
 * Follows `formOf`, so a new field is added only there.
 */
export type SectionForm = ReturnType<typeof formOf>

/** Merchant ID, or empty for products of the park itself. */
export const MERCHANT_PATTERN = /^\s*\d*\s*$/
