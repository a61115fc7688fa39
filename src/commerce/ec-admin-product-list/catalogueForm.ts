/*
 * Builds the values of the product form, and turns them back into what is written when the form is
 * saved.
 */
import type { CatalogueProduct, CatalogueProductWrite } from '@/core/records/ec/products'

/** Without a product, returns the empty form. */
export const formOf = (product?: CatalogueProduct) => ({
  productName: product?.productName ?? '',
  subtitle: product?.subtitle ?? '',
  categoryCode: product?.categoryCode ?? '',
  price: product?.minPriceYuan ?? undefined,
  coverImage: product?.coverImage ?? '',
  sortOrder: product?.sortOrder ?? 0,
  status: product?.status ?? 0,
})

/**
 * A blank subtitle or cover becomes undefined and a missing price null, while a price of 0 is
 * kept. A blank name is written as ''.
 */
export const writeOf = (form: ReturnType<typeof formOf>): CatalogueProductWrite => ({
  ...form,
  productName: form.productName.trim(),
  subtitle: form.subtitle.trim() || undefined,
  price: form.price ?? null,
  coverImage: form.coverImage.trim() || undefined,
})
