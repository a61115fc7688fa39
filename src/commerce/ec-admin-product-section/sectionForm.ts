import type { Figure } from '@/core/lib/money'
import type { SectionProduct } from '@/core/records/ec/products'

const textOf = (value: Figure) => String(value ?? '')

/** What the dialog edits of a product. */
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
export type SectionForm = ReturnType<typeof formOf>

/** The merchant's number, or nothing for the park itself. */
export const MERCHANT_PATTERN = /^\s*\d*\s*$/
