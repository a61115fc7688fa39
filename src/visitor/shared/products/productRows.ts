import type { EcProduct } from '@/core/records/ec/products'

/** The products of a page, which come under either name. */
export const productRows = (
  reply: { items?: EcProduct[]; list?: EcProduct[] } | null | undefined,
): EcProduct[] => reply?.items ?? reply?.list ?? []

/** The line under a product's name. */
export const productLine = ({ subtitle, categoryDesc }: EcProduct): string => subtitle || categoryDesc || '—'
